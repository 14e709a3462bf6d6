// All eight dolls are in each room, as children have them, and one after the other is let go anywhere in the picture.
#include <random>

#include "tests/screens/dolls_in_room.h"
#include "tools/bench/bench.h"

BENCH("a doll is let go among eight, the longest frame") {
  const size_t rounds = bench.IsOnce() ? 1 : 5;
  std::vector<double> longest;
  for (const Room& where : Rooms) {
    DollsInRoom room(where);
    for (const char* name : {"velvetine", "boltessa", "howlina", "tidelle", "osiria", "glacia", "stonar", "fangor"})
      room.Bring(name);
    std::mt19937 chance(1);
    const auto within = [&](float low, float high) { return glm::mix(low, high, float(chance() % 1000) / 1000); };
    for (size_t round = 0; round < rounds; ++round)
      for (const Ref<Thing>& doll : room.Dolls)
        if (room.LetGo(*doll, Vec2(Screen::Size()) * Vec2(within(0.2f, 0.8f), within(0.15f, 0.9f))))
          longest.push_back(room.LongestFrame);
    if (bench.IsOnce()) break;
  }
  std::ranges::sort(longest);
  bench.Amount(16, "ms in nine of ten cases", longest[longest.size() * 9 / 10]);
  bench.Amount(33, "ms at worst", longest.back());
}
