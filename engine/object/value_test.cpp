#include "object/value.h"

#include <gtest/gtest.h>

#include "object/guid.h"

TEST(Value, HoldsExactlyOneKind) {
  const Value five = int16_t(5);
  EXPECT_TRUE(five.Get<int16_t>());
  EXPECT_FALSE(five.Get<int32_t>());
  EXPECT_NE(five, Value(5));
  EXPECT_EQ(*Value("a").Get<std::string>(), "a");
  EXPECT_TRUE(Value().IsNone());
}

// Long maps are searched through an index, short ones are not: both must behave alike.
TEST(ValueMap, KeepsOrderThroughChangesAtAnyLength) {
  for (int count : {3, 12, 13, 500}) {
    ValueMap map;
    for (int i = 0; i < count; ++i) map.Set(std::to_string(i), i);
    map.Set("1", "new");
    map.Set(7, "a number is another key");
    EXPECT_TRUE(map.Remove("0"));
    EXPECT_FALSE(map.Remove("0"));
    const ValueMap copy = map;
    ASSERT_EQ(copy.size(), size_t(count));
    EXPECT_EQ(copy.begin()->first, Value("1"));
    EXPECT_EQ(copy.begin()->second, Value("new"));
    for (int i = 2; i < count; ++i) EXPECT_EQ(*copy.Find(std::to_string(i)), Value(i));
    EXPECT_EQ((copy.end() - 1)->first, Value(7));
    EXPECT_EQ(bool(copy.Find("7")), count > 7);
  }
}

TEST(Guid, SpellingsBytesAndHashes) {
  const Guid guid = *Guid::Parse("{01234567-89AB-cdef-0123-456789abcdef}");
  EXPECT_EQ(guid.Text(), "01234567-89ab-cdef-0123-456789abcdef");
  EXPECT_EQ(guid.Digits(), "0123456789abcdef0123456789abcdef");
  EXPECT_EQ(Guid::Parse(guid.Digits()), guid);
  EXPECT_EQ(guid.Hash32(), 0x44444444u);
  EXPECT_EQ(guid.Bytes()[0], 0x67);
  EXPECT_EQ(guid.Bytes()[15], 0xef);
  EXPECT_FALSE(Guid());
  EXPECT_NE(Guid::Make(), Guid::Make());
  for (const char* wrong : {"", "0", "0123456789abcdef0123456789abcdeg", "0123456-789ab-cdef-0123-456789abcdef",
                            "{0123456789abcdef0123456789abcdef}"})
    EXPECT_FALSE(Guid::Parse(wrong)) << wrong;
}
