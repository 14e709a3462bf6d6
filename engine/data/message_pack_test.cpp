#pragma GCC diagnostic ignored "-Wmismatched-new-delete"  // msgpack-cxx pairs them rightly, but far apart
#include "data/message_pack.h"

#include <gtest/gtest.h>

#include <cmath>
#include <msgpack.hpp>

#include "data/crypto.h"
#include "object/error.h"

namespace {
std::string Packed(void (*write)(PackWriter&)) {
  PackWriter out;
  write(out);
  return ToHex(out.Take());
}

// One value of every kind, nested, as records hold them.
Value Everything() {
  ValueMap map{{"none", Value()},
               {"yes", true},
               {"i8", int8_t(-5)},
               {"u8", uint8_t(5)},
               {"i16", int16_t(5)},
               {"u16", uint16_t(5)},
               {"i32", 5},
               {"u32", 5u},
               {"i64", int64_t(-5)},
               {"u64", UINT64_MAX},
               {"float", 0.1f},
               {"double", 0.1},
               {"text", "caf\u00e9"},
               {"bytes", Bytes{1, 2}},
               {"set", *DateTime::FromDate(2021, 7, 4)},
               {"list", ValueList{1, "x", ValueList{}}},
               {"map", ValueMap{{7, "seven"}}}};
  for (int i = 0; i < 20; ++i) map.Set("long " + std::string(size_t(i * i), 'x'), i);
  return map;
}
}  // namespace

TEST(MessagePack, WritesExactlyTheseBytes) {
  const struct {
    void (*Write)(PackWriter&);
    const char* Bytes;
  } cases[] = {
      {[](PackWriter& out) { out.Int(127); }, "7f"},
      {[](PackWriter& out) { out.Int(128); }, "cc80"},
      {[](PackWriter& out) { out.Int(300); }, "cd012c"},
      {[](PackWriter& out) { out.Int(65536); }, "ce00010000"},
      {[](PackWriter& out) { out.Int(1ll << 32); }, "cf0000000100000000"},
      {[](PackWriter& out) { out.Int(-32); }, "e0"},
      {[](PackWriter& out) { out.Int(-33); }, "d0df"},
      {[](PackWriter& out) { out.Int(-129); }, "d1ff7f"},
      {[](PackWriter& out) { out.Int(-32769); }, "d2ffff7fff"},
      {[](PackWriter& out) { out.Int(INT64_MIN); }, "d38000000000000000"},
      {[](PackWriter& out) { out.Float(1); }, "ca3f800000"},
      {[](PackWriter& out) { out.Float(-0.0f); }, "ca80000000"},
      {[](PackWriter& out) { out.Double(1); }, "cb3ff0000000000000"},
      {[](PackWriter& out) { out.Untyped(5); }, "d200000005"},
      {[](PackWriter& out) { out.Untyped(uint8_t(5)); }, "cc05"},
      {[](PackWriter& out) { out.Text("AssetGUID"); },
       "a94173736574475549"
       "44"},
      {[](PackWriter& out) { out.Map(14); }, "8e"},
      {[](PackWriter& out) { out.Map(17); }, "de0011"},
      {[](PackWriter& out) { out.Binary({}); }, "c400"},
      {[](PackWriter& out) { out.Time(DateTime::FromUnix(1)); }, "d6ff00000001"},
      {[](PackWriter& out) { out.Time(DateTime::FromUnix(1.5)); }, "d7ff7735940000000001"},
      {[](PackWriter& out) { out.Time({}); }, "c70cff00000000fffffff1886e0900"},
  };
  for (const auto& [write, bytes] : cases) EXPECT_EQ(Packed(write), bytes);
  PackWriter out;
  out.Text("CharacterCustomizationAssetGuids");
  EXPECT_EQ(ToHex(out.Take()).substr(0, 4), "d920");
}

TEST(MessagePack, UntypedValuesReturnWithTheirWidths) {
  const Value value = Everything();
  PackWriter out;
  out.Untyped(value);
  out.Int(1);
  const Bytes bytes = out.Take();
  PackReader in(bytes);
  EXPECT_EQ(in.Untyped(), value);
  EXPECT_EQ(in.Int(), 1) << "a read must stop right behind its value";
  EXPECT_TRUE(in.AtEnd());
}

TEST(MessagePack, AnotherDecoderReadsTheSame) {
  PackWriter out;
  out.Untyped(Everything());
  const Bytes bytes = out.Take();
  size_t used = 0;
  const auto handle = msgpack::unpack(reinterpret_cast<const char*>(bytes.data()), bytes.size(), used);
  EXPECT_EQ(used, bytes.size());
  const auto map = handle->as<std::map<std::string, msgpack::object>>();
  EXPECT_EQ(map.size(), 37u);
  EXPECT_EQ(map.at("i64").as<int64_t>(), -5);
  EXPECT_EQ(map.at("u64").as<uint64_t>(), UINT64_MAX);
  EXPECT_EQ(map.at("float").as<float>(), 0.1f);
  EXPECT_EQ(map.at("text").as<std::string>(), "caf\u00e9");
  using Numbered = std::map<int, std::string>;
  EXPECT_EQ(map.at("map").as<Numbered>().at(7), "seven");
}

TEST(MessagePack, EveryTruncationIsAnErrorAndNoValueIsMisread) {
  PackWriter out;
  out.Untyped(Everything());
  const Bytes bytes = out.Take();
  for (size_t length = 0; length < bytes.size(); ++length) {
    const Bytes cut(bytes.begin(), bytes.begin() + long(length));
    EXPECT_THROW(PackReader(cut).Untyped(), FormatError) << length;
    EXPECT_THROW(PackReader(cut).Skip(), FormatError) << length;
  }
}

TEST(MessagePack, TypedReadsTakeWhatFits) {
  PackWriter out;
  out.Untyped(int64_t(7));
  out.Double(0.5);
  out.Int(3);
  out.Nil();
  out.Int(int64_t(1) << 31);
  const Bytes bytes = out.Take();
  PackReader in(bytes);
  EXPECT_EQ(in.Int(), 7);
  EXPECT_EQ(in.Float(), 0.5f);
  EXPECT_FALSE(in.TryNil());
  EXPECT_EQ(in.Float(), 3.0f);
  EXPECT_TRUE(in.TryNil());
  EXPECT_THROW(in.Int(), FormatError);
}

TEST(MessagePack, FalseCountsAndDepthsEndBeforeMemoryDoes) {
  const Bytes many{0xDD, 0x7F, 0xFF, 0xFF, 0xFF, 0xC0};
  EXPECT_THROW(PackReader(many).Untyped(), FormatError);
  EXPECT_THROW(PackReader(many).Array(), FormatError);
  const Bytes deep(100'000, 0x91);
  EXPECT_THROW(PackReader(deep).Untyped(), FormatError);
  EXPECT_THROW(PackReader(deep).Skip(), FormatError);
  try {
    PackReader(Bytes{0x91, 0x01}).Text();
    FAIL();
  } catch (const FormatError& error) {
    EXPECT_TRUE(std::string(error.what()).starts_with("Unexpected msgpack code 145 (fixarray) encountered."));
  }
}
