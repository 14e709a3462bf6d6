/*
 * Times a change of language on a screen of 300 labels, each with its own key out of 2,000. Each
 * run sets the other of two locales and then updates the canvases, with drawing switched off until
 * the end.
 */
#include "assets/asset_fixture.h"
#include "device/host.h"
#include "game/content/localization/localization_module.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/ui/text/vui_text.h"
#include "render/screen.h"
#include "tools/bench/bench.h"

// With the tables read anew, and every word standing in its place.
BENCH("another language: 2,000 keys, 300 labels") {
  AssetFixture files;
  files.AddData("Configs/Localization", R"({"DefaultLocale": "en", "SupportedLocales": ["en", "de"]})");
  for (const std::string locale : {"en", "de"}) {
    std::string table;
    // Gives {"0": "en words of button 0", "1": "en words of button 1" and so on; the closing brace
    // follows after the loop.
    for (int i = 0; i < 2000; ++i)
      table +=
          (i ? ", \"" : "{\"") + std::to_string(i) + "\": \"" + locale + " words of button " + std::to_string(i) + '"';
    files.AddData("Configs/Localization/" + locale + "/strings", table + "}");
  }
  files.Use();
  GameRun game;
  Screen::IsDrawn = false;
  // Starts from English whatever the machine speaks, so the first timed switch, to German, is a
  // real change.
  Host::Current().Device->Locale.Fix("en");
  auto& service =
      CoreServices::Own<ILocalizationService>(std::make_unique<LocalizationService>(std::vector<LocalizedFont>()));
  SceneObject& screen = SceneObject::Create("Screen");
  screen.AddComponent<Canvas>();
  for (int i = 0; i < 300; ++i) {
    VUIText& label = SceneObject::Create("Label", screen).AddComponent<VUIText>();
    label.Rectangle().SetSizeDelta({200, 40});
    label.SetLocalizationKey(std::to_string(i));
  }
  // The first layout of all labels is done here, outside the timing.
  Canvas::UpdateAll();
  const Locale locales[] = {Locale::Parse("de"), Locale::Parse("en")};
  int next = 0;
  bench.Microseconds(30000, [&] {
    service.SetLocale(locales[next++ % 2]);
    Canvas::UpdateAll();
  });
  Screen::IsDrawn = true;
}
