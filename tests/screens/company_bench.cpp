/*
 * Measures what talking dolls cost in the packed game: the time that running talks add to a frame,
 * and what many talks leave behind. Both benches start the main floor and line up the same eight
 * dolls, the first by starting the talks itself and the second by letting enough time pass for
 * them to come about.
 */
#include <chrono>

#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/conversation.h"
#include "tests/screens/leftovers.h"

namespace {
std::vector<Ref<CharacterReactionHandler>> PutEightDolls() {
  float place = -1.6f;
  std::vector<Ref<CharacterReactionHandler>> dolls;
  for (const char* name : {"velvetine", "boltessa", "howlina", "tidelle", "osiria", "glacia", "stonar", "fangor"})
    dolls.push_back(PackedGame::Put("dolls/" + std::string(name) + '/' + name, {place += 0.4f, 0, 0.2f})
                        .GetBelow<CharacterReactionHandler>());
  PackedGame::Frames(120);
  return dolls;
}
double MicrosecondsOfAFrame() {
  std::vector<double> times(300);
  for (double& time : times) {
    const auto begin = std::chrono::steady_clock::now();
    PackedGame::Frames(1);
    time = std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - begin).count();
  }
  // The middle one of 300 sorted times, so a few slow frames don't shift the result.
  std::ranges::nth_element(times, times.begin() + 150);
  return times[150];
}
}  // namespace

BENCH("what four talks at once add to a frame") {
  const PackedGame game({.StartScene = "MainFloor"});
  const auto dolls = PutEightDolls();
  const double before = MicrosecondsOfAFrame();
  // Each doll is asked, but the state changes only where a talk begins. The count below makes sure
  // that all eight are in one.
  for (const Ref<CharacterReactionHandler>& doll : dolls)
    if (Conversation::Begin(*doll)) doll->Character().ChangeState("CharacterConversationState");
  PackedGame::Frames(30);
  if (std::ranges::count_if(dolls, [](const auto& doll) { return doll->Talk != nullptr; }) < 8)
    throw InvalidOperationError("Not all of them talk");
  bench.Amount(100, "us", MicrosecondsOfAFrame() - before);
}

// Eight dolls begin about one talk in ten seconds. Long frames bring them about sooner.
BENCH("what 200 talks leave behind") {
  const PackedGame game({.StartScene = "MainFloor"});
  PutEightDolls();
  // 800 frames of a twentieth second are 40 seconds, about four talks. Fifty rounds make the 200.
  const auto fourTalks = [] { PackedGame::Frames(40 * 20, 1 / 20.0f); };
  MeasureLeftovers(bench, 50, fourTalks, SoundSources);
}
