#include <gtest/gtest.h>

#include "game/designer/steps/slot_cursor.h"

// Taps: letters dye, '-' erases, '!' drags a colour onto a slot of its own choice: the digit behind it.
TEST(SlotCursorTest, FillsFreePlacesThenTakesTheOthersInTurn) {
  const struct {
    int Count;
    const char *Taps, *Garment;
  } cases[] = {
      {4, "ABCDEF", "EFCD"},   {3, "ABCD", "DBC"},       {2, "AB---", ".."},
      {4, "ABCDEFG-", "EF.D"}, {4, "ABCDEFG-H", "EFHD"}, {4, "ABCDEFG-!2X-!1YZ", "EZXD"},
      {0, "A-", ""},           {3, "-A", "A.."},
  };
  for (const auto& [count, taps, expected] : cases) {
    SlotCursor cursor;
    std::string garment(size_t(count), '.');
    for (const char* tap = taps; *tap; ++tap) {
      if (*tap == '!') {
        garment[size_t(tap[1] - '0')] = tap[2];
        tap += 2;
        continue;
      }
      const int slot = cursor.Choose(count, *tap == '-', [&](int index) { return garment[size_t(index)] == '.'; });
      if (slot >= 0) garment[size_t(slot)] = *tap == '-' ? '.' : *tap;
    }
    EXPECT_EQ(garment, expected) << taps;
  }
}
