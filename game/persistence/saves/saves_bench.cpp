/*
 * Times how a signed save file of 2000 values, mixed from whole numbers, floats and texts, becomes
 * text; the filling happens before the timed part.
 */
#include "game/persistence/saves/signed_save_file.h"
#include "tools/bench/bench.h"

BENCH("signing and encoding 2000 secure values") {
  SignedSaveFile file("unwritten", {"0123456789abcdef", "0123456789abcdef", "0123456789abcdef"});
  for (int i = 0; i < 2000; ++i) {
    const std::string key = "Vantor.Setting." + std::to_string(i);
    if (i % 3 == 0)
      file.Save(key, i);
    else if (i % 3 == 1)
      file.Save(key, float(i) / 7);
    else
      file.Save(key, "some text of a setting");
  }
  bench.Microseconds(2000, [&] { KeepResult(file.ToText()); });
}
