#include <gmock/gmock.h>

#include <cmath>

#include "assets/asset_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/serialization/json/json_file.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"

using ::testing::ElementsAre;

namespace {
enum class Shade { Dark = 0, Dim = 5, Light = 9 };

std::string Again(std::string_view json) {  // decoded and encoded, or where it failed
  const Value value = VantorJson::JSONDecode(json);
  if (!VantorJson::LastDecodeSuccessful()) return "at " + std::to_string(VantorJson::GetLastErrorIndex());
  return VantorJson::JSONEncode(value).value_or("no form");
}
}  // namespace

TYPE(Shade, "Test.Shade") {
  type.Member("Light", Shade::Light);
  type.Member("Dark", Shade::Dark);
  type.Member("Dim", Shade::Dim);
}

TEST(VantorJson, ReadsWhatItForgivesAndSaysWhereItStopped) {
  const std::pair<const char*, const char*> cases[] = {
      {"", "at 0"},
      {R"(  {"a" : [1, 2.5, "x", true, null]})", R"({"a":[1, 2.5, "x", true, null]})"},
      {R"({"a":1,,"b":2,})", R"({"a":1, "b":2})"},
      {R"({,"a":1 "b":2} and more)", R"({"a":1, "b":2})"},
      {R"({"a":1,"b":2,"a":3})", R"({"a":3, "b":2})"},
      {R"({"a" 1})", "at 6"},
      {R"({"a":1)", "at 6"},
      {"[1, [2, tru]]", "at 8"},
      {"[1, 2", "at 5"},
      {R"("broken)", "at 7"},
      {R"("\u00g9")", "at 5"},
      {R"("\u00E9\ud83d\ude00 \ud83d")", R"("\u00e9\ud83d\ude00 \ufffd")"},
      {R"("x\qy\/")", R"("xy/")"},
      {R"("x\éy")", R"("xy")"},
      {R"({"a" true})", "at 9"},
      {"[1.000.000]", "at 10"},
      {"truex", "true"},
      {"[1-, 1E3, -0.5]", "[-1, 1000, -0.5]"},
      {"[1.2.3]", "at 6"},
      {"[NaN, Infinity, -Infinity]", "[NaN, Infinity, -Infinity]"},
      {"[0.1, 1.0, 1e15, 1e-5, 123.456]", "[0.1, 1, 1E+15, 1E-05, 123.456]"},
      {"\"a/b\x01\n\"", R"("a/b\u0001\n")"},
  };
  for (const auto& [json, expected] : cases) EXPECT_EQ(Again(json), expected) << json;
  EXPECT_FALSE(VantorJson::JSONEncode(DateTime{1}));
  EXPECT_EQ(VantorJson::JSONEncode(Bytes{1, 2}), "[1, 2]");
  EXPECT_EQ(Again(std::string(100000, '[')), "at 128") << "too deep";
  VantorJson::JSONDecode("{\"first\":1, \"second\" 2, \"third\":3, \"fourth\":4}");
  EXPECT_EQ(VantorJson::GetLastErrorSnippet(), "nd\" 2, \"third\":3, \"fo");
}

TEST(VantorJson, FormatsAndSorts) {
  const Value value = VantorJson::JSONDecode(R"({"b":[1, "x \", {"], "a":{}})");
  EXPECT_EQ(VantorJson::JSONEncode(value, true, true), R"({
    "a": {
        
    },
    "b": [
        1,
        "x \", {"
    ]
})");
  EXPECT_EQ(VantorJson::JSONFormat("}"), "\n}");
}

TEST(TypedReads, ConvertWhatMakesSenseAndElseGiveTheDefault) {
  const ValueMap table = VantorJson::HashtableFromJson(
      R"({"n":2.5, "m":3.5, "big":1e10, "t":" 12 ", "f":"12.5", "yes":" TRUE ", "no":"yes", "null":null, "zero":0,
          "one":1, "five":"5", "seven":"7", "dim":"Dim", "lower":"dim", "many":"Dim, Light", "out":3, "group":"1,500.5",
          "wide":"4294967301"})");
  EXPECT_EQ(GetValue(table, "n", 0), 2);
  EXPECT_EQ(GetValue(table, "m", 0), 4);
  EXPECT_EQ(GetValue(table, "big", -1), -1);
  EXPECT_EQ(GetValue(table, "t", 0), 12);
  EXPECT_EQ(GetValue(table, "f", -1), -1);
  EXPECT_EQ(GetValue(table, "f", 0.0f), 12.5f);
  EXPECT_EQ(GetValue(table, "group", 0.0), 1500.5);
  EXPECT_TRUE(GetValue(table, "yes", false));
  EXPECT_TRUE(GetValue(table, "no", true));
  EXPECT_FALSE(GetValue(table, "zero", true));
  EXPECT_EQ(GetValue(table, "null", "x"), "");
  EXPECT_EQ(GetValue(table, "none", "x"), "x");
  EXPECT_EQ(GetValue(table, "n", "x"), "2.5");
  EXPECT_EQ(GetValue<ValueList>(table, "n", {1}).size(), 1u);
  const std::tuple<const char*, Shade> shades[] = {
      {"one", Shade::Dim},     {"five", Shade::Dim},   {"seven", Shade(7)},   {"dim", Shade::Dim},
      {"lower", Shade::Light}, {"many", Shade(5 | 9)}, {"out", Shade::Light}, {"wide", Shade::Light}};
  for (const auto& [key, shade] : shades) EXPECT_EQ(int(GetValue(table, key, Shade::Light)), int(shade)) << key;
}

TEST(JsonFile, KeepsItsValuesUntilATextReplacesThem) {
  GameRun game;
  JsonFile file;
  EXPECT_EQ(file.ToJson(), "");
  file.ParseFromString(
      R"({"a":"caf&#233; &#x41;&#abc &#55357;&#56832;", "n":-2.9, "big":3e9, "null":null, ":hash":"h", "b":true})");
  EXPECT_EQ(file.GetStringValue("a"), "café A&#abc 😀");
  EXPECT_EQ(file.GetIntValue("n"), -2);
  EXPECT_EQ(file.GetIntValue("big", 7), 7);
  EXPECT_EQ(file.GetIntValue("a", 7), 7);
  EXPECT_EQ(file.GetStringValue("null", "x"), "");
  EXPECT_EQ(file.GetStringValue("n", "x"), "x");
  EXPECT_EQ(file.GetHash(), "h");
  EXPECT_TRUE(file.GetBoolValue("b"));
  file.ParseFromString("");
  file.Initialize("/nowhere/Telemetry_GooglePlay.json");
  EXPECT_EQ(file.FileKey(), "Telemetry");
  EXPECT_TRUE(file.ContainsKey("a"));
  file.ParseFromString("[1]");
  EXPECT_TRUE(file.GetAllKeys().empty());
}

TEST(JsonFile, OfThisStoreComesFirstAndADamagedOneLeavesDefaults) {
  AssetFixture assets;
  GameRun game;
  assets.AddData("Configs/Lamp", R"({"Power": 25})");
  assets.AddData("Configs/Lamp_GooglePlay", R"({"Power": 40})");
  assets.AddData("Configs/Cut", R"({"Power": 60, "Col)");
  assets.AddData("Configs/Quoted", R"({"Power": 60, "Name": "a&#34;b"})");
  assets.AddData("Configs/Empty", "");
  const std::tuple<const char*, bool, int> cases[] = {
      {"Lamp", true, 40}, {"Lamp", false, 25}, {"Cut", true, -1}, {"Quoted", true, -1}, {"Empty", true, -1}};
  assets.Use();
  for (const auto& [key, appendPlatform, power] : cases) {
    JsonFile file;
    file.ParseFromString(R"({"Power": 1})");
    file.Initialize(JsonFile::DefaultPathWithKey(key, appendPlatform).value());
    EXPECT_EQ(file.FileKey(), key);
    EXPECT_EQ(file.GetIntValue("Power", -1), power) << key;
  }
  EXPECT_FALSE(JsonFile::DefaultPathWithKey("Nothing", true));
}
