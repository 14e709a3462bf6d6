#include <gmock/gmock.h>

#include <map>
#include <set>

#include "authored/field_reader.h"
#include "authored/node_text.h"
#include "game/core/game_run_fixture.h"
#include "game/core/values/collection_assets.h"
#include "game/core/values/colors.h"
#include "game/core/values/dictionaries.h"
#include "game/core/values/keyed_collection.h"
#include "game/core/values/lists.h"
#include "game/core/values/min_max.h"
#include "game/core/values/shuffle_bag.h"
#include "game/core/values/type_safe_enum.h"
#include "object/log.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Pair;

namespace {
// Reads a value as the game reads authored data.
class TextReader : public FieldReader {
 public:
  template <class T>
  static T Get(std::string_view text) {
    Mistakes mistakes;
    const std::optional<Node> node = ParseAuthored(text, "test", mistakes);
    T value;
    TextReader().Read(node.value(), KindOf<T>(), &value);
    return value;
  }

 private:
  Object* FindAsset(const Node&, const ReferenceKind&) override { return nullptr; }
  std::string AssetKey(const Node&, const AssetReferenceKind&) override { return {}; }
};

void ExpectNear(const Color& color, const Color& expected, const std::string& what) {
  for (const auto channel : {&Color::R, &Color::G, &Color::B, &Color::A})
    EXPECT_NEAR(color.*channel, expected.*channel, 1e-3) << what;
}
}  // namespace

TEST(ShuffleBag, CompletesEachRoundAndNeverRepeatsAcrossItsSeam) {
  GameRun game;
  ShuffleBag<int> bag({0, 1, 2, 3});
  int last = -1;
  for (int round = 0; round < 2500; ++round) {
    std::set<int> drawn;
    for (int i = 0; i < 4; ++i) {
      const int next = bag.GetNext();
      ASSERT_NE(next, last);
      drawn.insert(last = next);
    }
    ASSERT_EQ(drawn.size(), 4u);
  }

  bag.GetNext();
  bag.Add(9);
  EXPECT_EQ(bag.Remaining().back(), 9);
  bag.Dispose();
  bag.GetNext();
  EXPECT_EQ(bag.Count(), 3);
  EXPECT_FALSE(bag.Contains(9)) << "only for the round that it was added to";

  bag.Dispose();
  bag.Source = {7};
  EXPECT_EQ(bag.GetNext(), 7);
  EXPECT_EQ(bag.GetNext(), 7);
  bag.Source.clear();
  EXPECT_EQ(bag.GetNext(), 0);
}

TEST(Lists, ShuffleIsFairAndDrawsNothingFromTheGamesSequence) {
  GameRun game;
  const Random::State before = Random::GetState();
  std::map<std::vector<int>, int> orders;
  for (int i = 0; i < 6000; ++i) {
    std::vector<int> list{1, 2, 3};
    Shuffle(list);
    ++orders[list];
  }
  EXPECT_EQ(orders.size(), 6u);
  for (const auto& [order, count] : orders) EXPECT_NEAR(count, 1000, 150);
  EXPECT_EQ(Random::GetState(), before);
  EXPECT_EQ(GetRandom(std::vector<int>()), 0);
  EXPECT_EQ(Random::GetState(), before);
}

TEST(Lists, AreSearchedUpToTheEndOfARange) {
  const std::vector<int> list{0, 1, 2, 3, 4};
  EXPECT_TRUE(ContainsInRange(list, 3, 1, 4));
  EXPECT_FALSE(ContainsInRange(list, 4, 1, 4));
  EXPECT_THROW(ContainsInRange(list, 0, 3, 1), ArgumentError);
  EXPECT_THROW(ContainsInRange(list, 0, 0, 5), RangeError);
  EXPECT_FALSE(ContainsWithin(list, 0, 0, 5));
}

TEST(TypeSafeEnums, AreFoundByNameInOneClassOrInAll) {
  struct Season : TypeSafeEnum {
    using TypeSafeEnum::TypeSafeEnum;
  };
  struct Metal : TypeSafeEnum {
    using TypeSafeEnum::TypeSafeEnum;
  };
  const Season unnamed, spring("Spring"), later;
  const Metal coil("Spring");
  EXPECT_EQ(&TypeSafeEnum::CastedImplicitOperator<Season>("Spring"), &spring);
  EXPECT_EQ(&TypeSafeEnum::ImplicitOperator("Spring"), &coil);
  EXPECT_THROW(TypeSafeEnum::ImplicitOperator("spring"), InvalidCastError);
  EXPECT_THAT(spring.Values(), ElementsAre(&spring, &later));
}

TEST(KeyedCollection, KeepsOrderAndKeysThroughRemovals) {
  GenericKeyedCollection<char, std::string> names([](const std::string& name) { return name.at(0); });
  for (const char* name : {"Ann", "Bob", "Cem", "Dora"}) names.Add(name);
  EXPECT_THROW(names.Add("Bea"), ArgumentError);
  EXPECT_TRUE(names.RemoveKey('B'));
  names.Add("Bea");
  EXPECT_THAT(names.Items(), ElementsAre("Ann", "Cem", "Dora", "Bea"));
  EXPECT_EQ(names.Get('D'), "Dora");
  EXPECT_EQ(names.Get('B'), "Bea");
  EXPECT_THROW(names.Get('X'), KeyNotFoundError);
}

TEST(EditableDictionaries, KeepTheOrderOfDataAndStringKeysLoseNoRow) {
  using Numbers = EditableSerializableDictionary<std::string, int>;
  EXPECT_THAT(TextReader::Get<Numbers>(R"({ "B": 2, "A": 1 })").Rows(), ElementsAre(Pair("B", 2), Pair("A", 1)));
  EXPECT_THAT(TextReader::Get<Numbers>(R"([["A", 1], ["B", 2], ["A", 3]])").Rows(),
              ElementsAre(Pair("A", 1), Pair("B", 2)));
  // The number is appended until the key is free.
  const auto rows = TextReader::Get<StringDictionary<int>>(R"([["A", 1], ["A2", 2], ["A", 3], ["", 4], ["", 5]])");
  EXPECT_THAT(rows.Rows(), ElementsAre(Pair("A", 1), Pair("A2", 2), Pair("A22", 3), Pair("3", 4), Pair("4", 5)));
}

TEST(MinMax, IsWrittenAsAPairAndDrawnWithItsBounds) {
  GameRun game;
  const auto range = TextReader::Get<MinMaxFloat>("[2, 4]");
  EXPECT_EQ(range.Lerp(0.5f), 3);
  EXPECT_EQ(range.Lerp(-1), 2);
  EXPECT_EQ(range.Lerp(3), 4);
  const auto whole = TextReader::Get<MinMaxInt>(R"({ "Min": 1, "Max": 3 })");
  EXPECT_EQ(whole.Lerp(0.25f), 1.5f);
  std::set<int> drawn;
  for (int i = 0; i < 100; ++i) drawn.insert(whole.GetRandomValue());
  EXPECT_THAT(drawn, ElementsAre(1, 2));
}

TEST(Colors, ChangeInHueSaturationAndLightness) {
  const Color red{1, 0, 0, 0.5f}, sea{0.2f, 0.4f, 0.6f};
  const HSLColor hsl(sea);
  EXPECT_NEAR(hsl.H(), 210, 1e-3);
  EXPECT_NEAR(hsl.S(), 0.5, 1e-5);
  EXPECT_NEAR(hsl.L(), 0.4, 1e-5);
  const struct {
    const char* What;
    Color Got, Expected;
  } cases[] = {{"there and back", HSLColor(sea), sea},
               {"lighter", Lighten(red, 0.5f), {1, 0.5f, 0.5f, 0.5f}},
               {"no lighter", Lighten(sea, 0), sea},
               {"black", Darken(red, 1), {0, 0, 0, 0.5f}},
               {"grey", Desaturate(red, 1), {0.5f, 0.5f, 0.5f, 0.5f}},
               {"full", Saturate(sea, 1), {0, 0.4f, 0.8f}},
               {"as bright", ToLuminosity(red), {0.21f, 0.21f, 0.21f, 0.5f}},
               {"averaged", AverageColor(std::array{red, Color{0, 1, 0, 0.5f}}), {1, 1, 0, 0.5f}},
               {"inverted", Invert(red, true), {0, 1, 1, 0.5f}},
               {"read", ParseColor("RGBA(1.000, 0.500, 0.000, 1.000)"), {1, 0.5f, 0}},
               {"read from hex", ColorFromHex("fF8000", 0.5f), {1, 0.502f, 0, 0.5f}},
               {"not hexadecimal", ColorFromHex("GG8000"), {0, 0, 0, 0}}};
  for (const auto& one : cases) ExpectNear(one.Got, one.Expected, one.What);
  EXPECT_EQ(Darken(Color32{255, 255, 255}, 0.5f), (Color32{128, 128, 128}));
  EXPECT_EQ(Darken(Color32{253, 253, 253}, 0.5f), (Color32{126, 126, 126}));
  EXPECT_EQ(Invert(Color32{10, 20, 30, 40}), (Color32{245, 235, 225, 40}));
  EXPECT_EQ(ToHex(Color{1, 0.502f, 0.02f}), "FF8005");

  const auto hue = [](float h) { return HSLColor(h, 1, 0.5f); };
  EXPECT_NEAR(std::fmod(Average(hue(350), hue(10), 0.5f).H(), 360), 0, 1e-3);
  EXPECT_NEAR(std::fmod(Average(hue(10), hue(350), 0.25f).H(), 360), 5, 1e-3);
  EXPECT_NEAR(Average(hue(10), hue(50), 0.5f).H(), 30, 1e-3);
  const HSLColor reds[] = {hue(350), hue(10)};
  EXPECT_NEAR(std::remainder(Average(reds).H(), 360), 0, 1e-3);
}

TEST(Colors, TextsThatAreNoneGiveWhiteAndAWarning) {
  GameRun game;
  std::vector<std::string> warnings;
  std::unique_ptr<Object> owner = std::make_unique<Object>();
  Log::Written.Add(owner.get(), [&](const LogLine& line) { warnings.push_back(line.Text); });
  const std::string_view wrong[] = {"", "(", "RGBA(1, 2, 3)", "RGBA(1, 2, 3, 4, 5)", "RGBA(1, 2, x, 4)", "1, 2, 3, 4"};
  for (const std::string_view text : wrong) EXPECT_EQ(ParseColor(text), Color()) << text;
  EXPECT_EQ(warnings.size(), std::size(wrong));
  EXPECT_EQ(warnings[2], "Invalid color from parsing: RGBA(1, 2, 3) returning white instead.");
}

TEST(SetAssetTest, KeepsTheOrderOfAddingAndSomeChangesWhileReadOnly) {
  struct SameLength {
    bool operator()(const std::string& a, const std::string& b) const { return a.size() == b.size(); }
  };
  struct Words : SetAsset<std::string, SameLength> {
    using CollectionAsset::_isReadOnly;
  };
  const auto set = [](std::vector<std::string> items) {
    auto words = MakeAsset<Words>();
    words->UnionWith(items);
    return words;
  };
  using List = std::vector<std::string>;
  const auto words = set({"three", "a", "seven", "to"});
  EXPECT_THAT(words->Items(), ElementsAre("three", "a", "to"));
  EXPECT_FALSE(words->Add("b"));
  words->_isReadOnly = true;
  EXPECT_TRUE(words->Add("four"));
  EXPECT_THROW(words->AddItem("sixsix"), NotSupportedError);
  EXPECT_THROW(words->Remove("a"), NotSupportedError);
  EXPECT_THROW(words->Clear(), NotSupportedError);
  words->SymmetricExceptWith(List{"x", "xxx", "yyy"});
  EXPECT_THAT(words->Items(), ElementsAre("three", "to", "four", "xxx"));
  words->ExceptWith(List{"12345"});
  words->IntersectWith(List{"12", "123", "1234567"});
  EXPECT_THAT(words->Items(), ElementsAre("to", "xxx"));

  struct {
    List Other;
    bool IsSubset, IsSuperset, IsProperSubset, IsProperSuperset, Overlaps, IsEqual;
  } const cases[] = {
      {{}, false, true, false, true, false, false},
      {{"12", "123"}, true, true, false, false, true, true},
      {{"12", "123", "1"}, true, false, true, false, true, false},
      {{"12"}, false, true, false, true, true, false},
      {{"1"}, false, false, false, false, false, false},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Other.size());
    EXPECT_EQ(words->IsSubsetOf(c.Other), c.IsSubset);
    EXPECT_EQ(words->IsSupersetOf(c.Other), c.IsSuperset);
    EXPECT_EQ(words->IsProperSubsetOf(c.Other), c.IsProperSubset);
    EXPECT_EQ(words->IsProperSupersetOf(c.Other), c.IsProperSuperset);
    EXPECT_EQ(words->Overlaps(c.Other), c.Overlaps);
    EXPECT_EQ(words->SetEquals(c.Other), c.IsEqual);
  }
}
