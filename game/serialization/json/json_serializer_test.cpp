/*
 * Checks what JsonSerializer reads from plain JSON, that it reads back what it wrote, how it
 * follows "$ref", and which texts end in FormatError. The two helpers carry texts to and from
 * bytes, so that each test can compare texts and records directly.
 */
#include <gtest/gtest.h>

#include "game/serialization/json/json_serializer.h"
#include "game/serialization/records.h"
#include "object/error.h"

namespace {
const JsonSerializer s_serializer;  // as configurations hold one

template <class T>
std::optional<T> Read(std::string_view json) {
  return s_serializer.FromBytes<T>(AsBytes(json));
}
template <class T>
std::string Write(const T& graph, const JsonSerializer& serializer = s_serializer) {
  return std::string(AsText(serializer.ToBytes(graph)));
}
}  // namespace

TEST(JsonSerializer, ReadsPlainConfigurations) {
  // The misspelt key matches no member, so Output stays unset, while an empty list sets it. The
  // words behind the object are ignored.
  const auto recipes = Read<ConfigurationSurrogate>(
      R"({"Combinations": [{"Input": ["Egg", null], "Ouput": ["misspelt"]}, {"Output": []}]} and more)");
  ASSERT_TRUE(recipes && recipes->Combinations);
  const auto& [first, second] = std::tie((*recipes->Combinations)[0], (*recipes->Combinations)[1]);
  EXPECT_EQ(first.Input, (std::vector<std::string>{"Egg", ""}));
  EXPECT_EQ(first.Output, std::nullopt);
  EXPECT_EQ(second.Output, std::vector<std::string>());

  // "$type" stands behind another key here and so stays in the map as an ordinary entry; null
  // leaves the new map empty.
  const auto items =
      Read<ItemDefinitionsConfigurationData>(R"({"Parameters": {"Mug": {"TrayOrder": 3, "$type": "x"}, "Hat": null}})");
  EXPECT_EQ(items->Parameters,
            (TextMap<ValueMap>{{"Mug", ValueMap{{"TrayOrder", 3.0}, {"$type", "x"}}}, {"Hat", ValueMap()}}));
  EXPECT_EQ(Read<CharacterItemData>("\xEF\xBB\xBF{\"Width\": \"1.5\", \"YOffset\": 2}")->Width, 1.5f);
  // The length is given because the UTF-16 text holds zero bytes, at which a plain literal would
  // end.
  EXPECT_EQ(Read<std::string>(std::string_view("\xFF\xFE\"\0\xE9\0\"\0", 8)), "é");
  EXPECT_FALSE(Read<ItemPack>("null"));
}

TEST(JsonSerializer, ReadsWhatItWrites) {
  ItemExchangesConfigurationData data;
  ItemExchange swap;
  swap.ID = "Swap";
  swap.Gain = TextMap<int32_t>{{"Mug", 2}};
  data.Exchanges = {swap};
  const std::string text = Write(data);
  EXPECT_TRUE(text.starts_with("{\n    \"$id\": \"1\",\n    \"$type\": \"Vantor.Inventory.Configurations.")) << text;
  const auto read = Read<ItemExchangesConfigurationData>(text);
  ASSERT_TRUE(read && read->Exchanges && read->Exchanges->size() == 1);
  EXPECT_EQ((*read->Exchanges)[0].Gain, swap.Gain);
  // The unset Loss is written as null, which resets the optional on the way back.
  EXPECT_EQ((*read->Exchanges)[0].Loss, std::nullopt);

  EXPECT_EQ(Write(swap, JsonSerializer({.HasTypeNames = false, .HasReferences = false, .IsIndented = false})),
            R"({"ID":"Swap", "Gain":{"Mug":2}, "Loss":null})");
}

TEST(JsonSerializer, FollowsReferencesToWhatStandsBefore) {
  // Input is complete, and known as "2", before Output is reached. The reference reads the
  // "$values" object again and so fills a list of its own.
  const auto recipe =
      Read<CombinationSurrogate>(R"({"$id": "1", "Input": {"$id": "2", "$values": ["Egg"]}, "Output": {"$ref": "2"}})");
  EXPECT_EQ(recipe->Output, recipe->Input);
  EXPECT_EQ(recipe->Output, std::vector<std::string>{"Egg"});
}

TEST(JsonSerializer, RefusesWhatDoesNotFit) {
  // Among these are a number beyond 32 bits, a reference to an id that nothing has, one to the
  // object still being read, the type of another record, and a text that breaks off inside a
  // string.
  const char* const cases[] = {
      R"({"Items": {"Mug": "two"}})",
      R"({"Items": {"Mug": 3000000000}})",
      R"({"Items": [1]})",
      R"({"Items": {"$ref": "7"}})",
      R"({"$id": "1", "Items": {"$ref": "1"}})",
      R"({"$type": "Vantor.Inventory.ItemExchange, Vantor.Inventory"})",
      R"({"ID": "Mug)",
  };
  for (const char* json : cases) EXPECT_THROW(Read<ItemPack>(json), FormatError) << json;
}

TEST(JsonSerializer, RefusesAShortTextThatStandsForVeryMuch) {
  std::string references = R"({"Parameters": {"First": {"$id": "1", "Long": ")" + std::string(10'000, 'x') + "\"}";
  std::string records = R"({"Exchanges": [)";
  for (int i = 0; i < 1000; ++i) {
    // The text comes to about 31,000 bytes, which allows about 2 million. A thousand references to
    // more than 10,000 bytes each ask for over 10 million.
    references += ",\"" + std::to_string(i) + R"(": {"$ref": "1"})";
    records += "{}";
  }
  EXPECT_THROW(Read<ItemDefinitionsConfigurationData>(references + "}}"), FormatError);
  EXPECT_THROW(Read<ItemExchangesConfigurationData>(records + "]}"), FormatError);
}
