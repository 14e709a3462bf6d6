#include <malloc.h>

#include <chrono>

#include "data/files.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/character_instance.h"
#include "game/characters/characters_service.h"
#include "game/core/services/core_services.h"
#include "tests/screens/packed_game.h"
#include "tools/bench/bench.h"

namespace {
struct DollRounds {
  DollRounds() { Game.Frames(60); }

  Ref<ICharacterHandle> Build() {
    const std::string id = "Boltessa";
    return Characters->BuildCharacter(
        id, {.Address = CoreServices::Get<ICharacterCustomizationService>()->GetCurrentOutfit(id)});
  }
  // Until the doll is there; `Longest` takes part in what its frames last.
  int FramesUntilReady() {
    const Ref<ICharacterHandle> doll = Build();
    double longest = 0;
    int frames = 0;
    for (bool isReady = false; !isReady && frames < 100; ++frames) {
      const auto begin = std::chrono::steady_clock::now();
      Game.Frames(1);
      longest = std::max(longest,
                         std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
      isReady = doll->CharacterInstance() && doll->CharacterInstance()->Root();
    }
    Longest = std::min(Longest, longest);
    Characters->DisposeCharacter(doll);
    Game.Frames(1);
    return frames;
  }
  static double Memory() {
    const struct mallinfo2 heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd);
  }

  PackedGame Game{{.StartScene = "MainFloor"}};
  Ref<ICharactersService> Characters = CoreServices::Get<ICharactersService>();
  double Longest = 1e9;
};
}  // namespace

BENCH("from asking for a dressed doll until it is there") {
  DollRounds rounds;
  rounds.Build();  // keeps the files warm: in these runs a frame waits for them
  int frames = 0;
  for (int i = 0; i < (bench.IsOnce() ? 1 : 20); ++i) frames = rounds.FramesUntilReady();
  bench.Amount(8, "frames", frames);
  bench.Amount(10, "ms, the longest frame", rounds.Longest);
}

BENCH("a dressed doll beside what all share") {
  DollRounds rounds;
  rounds.Build();  // what is loaded for it serves the others too
  rounds.Game.Frames(20);
  const double before = DollRounds::Memory();
  std::vector<Ref<ICharacterHandle>> dolls;
  for (int i = 0; i < 8; ++i) dolls.push_back(rounds.Build());
  rounds.Game.Frames(20);
  bench.Amount(1000, "KB", (DollRounds::Memory() - before) / 8 / 1000);
  for (const Ref<ICharacterHandle>& doll : dolls) rounds.Characters->DisposeCharacter(doll);
  rounds.Game.Frames(20);
}

BENCH("what 100 dolls leave behind") {
  DollRounds rounds;
  for (int i = 0; i < 10; ++i) rounds.FramesUntilReady();
  const double before = DollRounds::Memory();
  for (int i = 0; i < (bench.IsOnce() ? 1 : 100); ++i) rounds.FramesUntilReady();
  bench.Amount(100, "KB", (DollRounds::Memory() - before) / 1000);
}
