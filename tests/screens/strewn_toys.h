#pragma once
// For tests in full rooms: toys that lie about on the floor and on whatever stands there, the same ones for each seed.
//
//   StrewToys({.Middle = -4, .Count = 40});
#include <random>

#include "tests/screens/lying.h"
#include "tests/screens/packed_game.h"

struct StrewnToys {
  float Middle;  // of the room
  int Count;
  unsigned Seed = 7;
  std::vector<std::string> More{};  // beside the usual kinds
  Rect Free{};                      // of the floor, from its middle: none comes there
};

inline void StrewToys(const StrewnToys& toys) {
  constexpr float Frame = 1 / 30.0f;
  std::vector<std::string> kinds{
      "toys/toy_car",    "toys/star_block", "mug/mug",     "toys/toy_robot",         "fruit/apple",
      "books/book_pile", "toys/drum",       "teddy/teddy", "cushions/heart_cushion", "pans/pot"};
  kinds.insert(kinds.end(), toys.More.begin(), toys.More.end());
  std::mt19937 chance(toys.Seed);
  const auto within = [&](float low, float high) { return glm::mix(low, high, float(chance() % 1000) / 1000); };
  for (int i = 0; i < toys.Count; ++i) {
    const float across = within(-1.7f, 1.7f), depth = within(0.15f, 1.65f);
    if (toys.Free.Contains({across, depth})) continue;
    PackedGame::Put("props/" + kinds[size_t(i) % kinds.size()], {toys.Middle + across, 0.02f, depth})
        .GetComponent<Thing>()
        ->Settle();
    PackedGame::Frames(2, Frame);
  }
  PackedGame::Frames(30, Frame);
}
