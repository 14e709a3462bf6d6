/*
 * Pins down the behaviour of the value helpers, above all at their edges: empty input, ties, NaN,
 * limits and the kind of error thrown. Small asset and component types defined here stand in for
 * real ones, and their descriptions let the tests find them and their fields through the type
 * system. Each test builds its own data, so none depends on another having run.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "data/xml.h"
#include "game/core/game_run_fixture.h"
#include "game/core/values/collection_assets.h"
#include "game/core/values/comparers.h"
#include "game/core/values/conversions.h"
#include "game/core/values/fixed_sized_queue.h"
#include "game/core/values/grid.h"
#include "game/core/values/letter_case.h"
#include "game/core/values/numbers.h"
#include "game/core/values/tables.h"
#include "game/core/values/texts.h"
#include "game/core/values/type_queries.h"
#include "game/core/values/vectors.h"
#include "game/core/values/versions.h"
#include "game/serialization/json/typed_reads.h"
#include "object/type.h"

using ::testing::ElementsAre;
using ::testing::EndsWith;

namespace {
class Mark : public Component {};
class NameList : public ListAsset<std::string> {};
class ShortNameList : public NameList {};
class NameSet : public SetAsset<std::string> {};
class Ages : public DictionaryAsset<std::string, int> {};

// Makes an asset and sets its read-only flag through the field's description, as the tests have no
// setter at hand.
template <class T>
Handle<T> ReadOnly() {
  const Handle<T> asset = MakeAsset<T>();
  // The edit hands over an untyped pointer, so the cast relies on the field being a bool.
  Types::Of<T>().FindField("IsReadOnly")->Edit(asset.Get(), [](void* flag) { *static_cast<bool*>(flag) = true; });
  return asset;
}
}  // namespace
TYPE(NameList, "Test.NameList") { NameList::Describe(type); }
// Naming the base here is what lets the type queries below count it as derived from NameList.
TYPE(ShortNameList, "Test.ShortNameList") { type.Base<NameList>(); }
TYPE(NameSet, "Test.NameSet") { NameSet::Describe(type); }
TYPE(Ages, "Test.Ages") { Ages::Describe(type); }

TEST(CollectionAssets, RefuseSomeChangesWhileTheyAreReadOnly) {
  GameRun game;
  const Handle<NameList> names = MakeAsset<NameList>();
  names->Add("Bob");
  names->Insert(0, "Ann");
  // An index equal to the size is allowed and appends; the 4 below lies beyond the three elements.
  names->Insert(2, "Cem");
  EXPECT_THROW(names->Insert(4, "Dora"), RangeError);
  EXPECT_THROW(names->RemoveAt(-1), RangeError);
  EXPECT_TRUE(names->Remove("Bob"));
  EXPECT_THAT(names->Items(), ElementsAre("Ann", "Cem"));
  EXPECT_THROW(ReadOnly<NameList>()->Add("Ann"), NotSupportedError);
  // Clearing passes on a read-only list and dictionary, but is refused by a read-only set. The
  // bare calls here and below would fail the test if they threw.
  ReadOnly<NameList>()->Clear();

  EXPECT_THROW(ReadOnly<NameSet>()->Clear(), NotSupportedError);
  ReadOnly<Ages>()->Clear();
  EXPECT_THROW(ReadOnly<Ages>()->Set("Ann", 3), NotSupportedError);
  const Handle<Ages> ages = MakeAsset<Ages>();
  ages->Add("Ann", 3);
  // Adding is strict about keys: the second "Ann" is an error and the first value stays.
  EXPECT_THROW(ages->Add("Ann", 4), ArgumentError);
  EXPECT_EQ(ages->Get("Ann"), 3);
}

TEST(TypeQueries, TellABaseFromItsSubclasses) {
  const TypeInfo *base = &Types::Of<NameList>(), *derived = &Types::Of<ShortNameList>();
  // The order is part of the check: "Test.NameList" sorts before "Test.ShortNameList".
  EXPECT_THAT(GetDerivedTypes<NameList>(), ElementsAre(base, derived));
  EXPECT_THAT(GetSubclassTypes<NameList>(), ElementsAre(derived));
}

TEST(Texts, AreSpelledAnew) {
  // The table below holds plain function pointers with one parameter, and a default argument is
  // lost through a pointer. Lambdas without captures convert to that type.
  const auto byHyphen = [](std::string_view text) { return ToTitleCaseInvariant(text, '-'); };
  const auto byBlank = [](std::string_view text) { return ToTitleCaseInvariant(text); };
  const struct {
    std::string (*Spell)(std::string_view);
    const char *Text, *Expected;
  } cases[] = {{ToConstantCaseInvariant, "my asset", "MY_ASSET"},
               {ToConstantCaseInvariant, "myAsset", "MYASSET"},
               {ToConstantCaseInvariant, "--a--b--", "A_B"},
               {ToKebabCaseInvariant, "MyAsset", "my-asset"},
               {ToKebabCaseInvariant, "my asset", "my-asset"},
               {ToKebabCaseInvariant, "ABC", "a-b-c"},
               {ToKebabCaseInvariant, "Version2Beta", "version2-beta"},
               {ToPascalCaseInvariant, "HELLO_WORLD", "HelloWorld"},
               {ToPascalCaseInvariant, "my   big day", "MyBigDay"},
               {byBlank, "hELLO wORLD", "Hello World"},
               {byBlank, "éCOLE iğde", "École Iğde"},
               {byBlank, "", ""},
               {byHyphen, "latn-xyz", "Latn-Xyz"},
               {EnumToAssetName, "MY_ASSET", "MyAsset"},
               {EnumToAssetName, "__A", "A"},
               {AssetNameToEnum, "myAsset", "MY_ASSET"},
               {AssetNameToEnum, "level2", "LEVEL_2"},
               {ConvertAnsiColorToRichText, "[91mError[0m", "<color=white>[91mError</color>"},
               {ConvertAnsiColorToRichText, "[91mError", "<color=red>Error</color>"},
               {ConvertAnsiColorToRichText, "[0m", ""}};
  // The input is printed on failure, since the loop would otherwise not tell which case broke.
  for (const auto& one : cases) EXPECT_EQ(one.Spell(one.Text), one.Expected) << one.Text;
  // The reset code comes first in the colour table, so it is removed before the blue one is looked
  // for. In the next line blue goes last and leaves the reset code standing.
  EXPECT_EQ(TrimEndAnsiColors("text[94m[0m"), "text");
  EXPECT_EQ(TrimEndAnsiColors("text[0m[94m"), "text[0m");
}

TEST(Texts, AreComparedAndCutByCharacters) {
  EXPECT_TRUE(EndsWithAny("file.PNG", {".jpg", ".png"}));
  // Ordinal order keeps ".PNG" and ".png" apart, which the default does not.
  EXPECT_FALSE(EndsWithAny("file.PNG", {".jpg", ".png"}, TextOrder::Ordinal));
  EXPECT_FALSE(StartsWithAny("file.PNG", {".jpg", ".png"}));
  EXPECT_TRUE(ContainsAny("file.PNG", {"x", "E.p"}));
  EXPECT_EQ(Truncate("qrstuvwx", 5, "..."), "qr...");
  EXPECT_EQ(Truncate("qrstuvwx", 8, "..."), "qrstuvwx");
  // Three characters including the ellipsis, though they take seven bytes in UTF-8.
  EXPECT_EQ(Truncate("éàüö", 3, "…"), "éà…");
  // The suffix alone has three characters and can't fit into two. The next line passes because its
  // text needs no cut.
  EXPECT_THROW(Truncate("qrstuvwx", 2, "..."), RangeError);
  EXPECT_EQ(Truncate("qr", 2, "..."), "qr");
  // One prefix is taken off, not every repetition.
  EXPECT_EQ(TrimPrefix("a.a.b", "a."), "a.b");
}

TEST(Numbers, GoToTheNearest) {
  // 7.5 / 5 is 1.5, which rounds to 2 and gives 10; the negative one goes to -2 and gives -10.
  EXPECT_EQ(ToNearestMultiple(7.5f, 5), 10);
  EXPECT_EQ(ToNearestMultiple(-7.5f, 5), -10);
  // The logarithm of 48 to base 2 is about 5.58, so the exponent becomes 6. By plain distance 32
  // and 64 would be equally near.
  EXPECT_EQ(ToNearestPower(48, 2), 64);
  EXPECT_EQ(ToNearestPower(24, 2), 32);
  EXPECT_EQ(ToNearestPower(1, 2), 1);
  EXPECT_THROW(ToNearestPower(0, 2), RangeError);
  // The logarithm of 1 is 0, so a base of 1 would mean a division by zero.
  EXPECT_THROW(ToNearestPower(1, 1), RangeError);
  EXPECT_EQ(ToNearestValue(5, std::array{3.0f, 7.0f, 4.5f}), 4.5f);
  // The distance to NaN is never less than the least so far. 4 and 6 are both 1 away, and the
  // first wins.
  EXPECT_EQ(ToNearestValue(5, std::array{NAN, 4.0f, 6.0f}), 4);
  EXPECT_EQ(ToNearestValue(5, {}), 5);
}

TEST(Vectors, ReadBackFromTheirTexts) {
  EXPECT_EQ(ToInvariantString(Vec3(1.5f, -2, 300)), "(1.5, -2, 300)");
  EXPECT_EQ(ParseVector3("(1.5, -2, 3e2)"), Vec3(1.5f, -2, 300));
  // A whole number may be written with a decimal point; 1.5 below may not.
  EXPECT_EQ(ParseVector2Int("(1.0, 2)"), Int2(1, 2));
  // Wrong texts give a default vector instead of an error: too few or too many parts, or an empty
  // one.
  for (const char* wrong : {"", "(1, 2)", "1, 2, 3, 4", "1, , 3", "1, 2, 3,"}) EXPECT_EQ(ParseVector3(wrong), Vec3());
  // A letter, a fraction, and a number above 2147483647, the largest 32-bit int.
  for (const char* wrong : {"(a, 2)", "(1.5, 2)", "(1, 3000000000)"}) EXPECT_EQ(ParseVector2Int(wrong), Int2());
  const std::vector<Vec3> corners = GetCubeVertices(2);
  EXPECT_EQ(corners.size(), 8u);
  // An edge of 2 puts the corners at 1 and -1. Callers that index them rely on this order: corner
  // 1 differs from the lowest corner in z, corner 2 in y.
  EXPECT_EQ(corners[1], Vec3(-1, -1, 1));
  EXPECT_EQ(corners[2], Vec3(-1, 1, -1));
  // A right angle still counts as the same direction; nearly opposite does not.
  EXPECT_TRUE(IsSameDirection({1, 0, 0}, {0, 1, 0}));
  EXPECT_FALSE(IsSameDirection({1, 0, 0}, {-1, 0.001f, 0}));
  EXPECT_FALSE(IsValid(Quat(0, 0, 0, 0)));
  EXPECT_FALSE(IsValid(Quat(1, NAN, 0, 0)));
  EXPECT_TRUE(IsDefault(Quat(0, 0, 0, 0)));
  EXPECT_FALSE(IsDefault(Quat(0.001f, 0, 0, 0)));
  // A NaN component is passed over in favour of the number.
  EXPECT_EQ(MaxComponent(Vec2(NAN, 3)), 3);
  // The second vector holds half the size: 2 * 3 * 4 = 24.
  EXPECT_EQ(GetVolume({{}, {1, 1.5f, 2}}), 24);
}

TEST(Tables, BecomeTyped) {
  std::map<std::string, int> all{{"a", 1}};
  AddRange(all, {{"a", 2}, {"b", 3}}, true);
  EXPECT_EQ(all, (std::map<std::string, int>{{"a", 2}, {"b", 3}}));
  try {
    // The map hands over "0" before "b", so "0" is already in when "b" fails. That makes three
    // entries, and "b" keeps its 3.
    AddRange(all, {{"0", 1}, {"b", 4}});
    FAIL();
  } catch (const ArgumentError& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("An item with the same key has already been added: b"));
  }
  EXPECT_EQ(all.size(), 3u) << "what came before is in";
  EXPECT_EQ(GetValue(all, "b", 9), 3);
  EXPECT_EQ(GetValue(all, "x", 9), 9);

  // An element without a value becomes an empty text, while the number in the next line is an
  // error.
  EXPECT_THAT(ToList<std::string>({"x", Value(), "y"}), ElementsAre("x", "", "y"));
  EXPECT_THROW(ToList<std::string>({"x", 1.0}), InvalidCastError);
  EXPECT_THAT(*GetArray<double>({{"a", ValueList{1.0, 2.0}}}, "a"), ElementsAre(1, 2));
  // A single number under the key is no list, so there is no result rather than an error.
  EXPECT_FALSE(GetArray<double>({{"a", 1.0}}, "a"));
  EXPECT_EQ(ToCommaSeparatedString({1.0, Value(), 3.5}), "1,,3.5");
  // The map's value type comes from convert(Value()), which is only looked at by the compiler and
  // not run. The unchecked dereference therefore meets nothing but the text "four", of length 4.
  const auto lengths =
      ToDictionary(ValueMap{{"x", "four"}}, [](const Value& v) { return v.Get<std::string>()->size(); });
  EXPECT_EQ(lengths.at("x"), 4u);
}

TEST(Grids, AreSortedByAnyLine) {
  Grid<int> grid(4, 2);
  // Four columns of two rows. The second number tells the columns apart after sorting.
  const int cells[4][2] = {{9, 0}, {3, 1}, {1, 2}, {2, 3}};
  for (int c = 0; c < 4; ++c)
    for (int r = 0; r < 2; ++r) grid.At(c, r) = cells[c][r];
  // Sorts by row 0 from column 1 to before 4. The 9 stays in place, and 3, 1, 2 become 1, 2, 3,
  // each bringing its second number along.
  const Grid<int> sorted = WithSortedColumns(grid, 0, 1, 4);
  EXPECT_EQ(sorted.At(0, 0), 9);
  EXPECT_EQ(sorted.At(1, 1), 2);
  EXPECT_EQ(sorted.At(3, 1), 1);
  // A start behind the end is no error and leaves the grid as it was.
  EXPECT_EQ(WithSortedColumns(grid, 0, 3, 1), grid);
  // By column 0 the rows 9 and 0 change places, so the last column now has its 3 on top.
  EXPECT_EQ(WithSortedRows(grid, 0, 0, 2).At(3, 0), 3);
  EXPECT_THROW(WithSortedRows(grid, 4, 0, 2), RangeError);
  EXPECT_THROW(grid.At(0, 2), RangeError) << "and not the next column's first";
}

TEST(Versions, GoUp) {
  const auto version = [](const char* text) { return *Version::Parse(text); };
  EXPECT_EQ(NextMajor(version("1.2.3")).Text(), "2.0.0");
  // Lower parts go back to 0, and a version of four parts keeps all four.
  EXPECT_EQ(NextMinor(version("1.2.3.4")).Text(), "1.3.0.0");
  // A missing build counts as 0 here and becomes 1. WithStep below takes the same version to 1.2.0
  // instead.
  EXPECT_EQ(NextBuild(version("1.2")).Text(), "1.2.1");
  EXPECT_EQ(NextBuild(version("1.2.3.4")).Text(), "1.2.4.0");
  EXPECT_EQ(NextRevision(version("1.2")).Text(), "1.2.0.1");
  EXPECT_EQ(WithStep(version("1.2"), 0, 0, 1).Text(), "1.2.0");
  // A revision can't be stepped while the build is missing; NextRevision fills in a 0 for it.
  EXPECT_THROW(WithStep(version("1.2"), 0, 0, 0, 1), RangeError);
}

TEST(Conversions, OfDurationsAddressesAndXml) {
  EXPECT_EQ(FromUnixTimeInSeconds(86400), DateTime::FromDate(1970, 1, 2));
  // Parts of a second are cut towards zero, so 1999 ms gives 1 and -500 ms gives 0, not -1.
  EXPECT_EQ(ToUnixTime(FromUnixTimeInMilliseconds(1999)), 1);
  EXPECT_EQ(ToUnixTime(FromUnixTimeInMilliseconds(-500)), 0);
  EXPECT_THROW(FromUnixTimeInSeconds(INT64_MAX), RangeError);
  // A month is a twelfth of 365.2425 days, or 30.436875. These two durations lie just below and
  // just above it.
  EXPECT_EQ(GetTotalMonths(30.436874 * 86400), 0);
  EXPECT_EQ(GetTotalMonths(30.4369 * 86400), 1);
  EXPECT_EQ(GetTotalYears(365.2425 * 86400), 1);
  // Each part is resolved against the result so far: "../d/" leaves "/b/", and its closing slash
  // keeps "d" when "e" is added.
  EXPECT_EQ(Combine(*Url::Parse("https://a.org/b/c"), {"../d/", "e?x=1"}).Text(), "https://a.org/d/e?x=1");
  const pugi::xml_document xml = LoadXml("<a x='1'>one<b>two</b>three</a>");
  const XmlElement element = ToXmlElement(xml.document_element());
  EXPECT_EQ(element.Attributes.at(0).second, "1");
  EXPECT_EQ(element.Children.at(0).Text, "two");
  // Of an element's own pieces of text the last one counts, so "one" is gone.
  EXPECT_EQ(element.Text, "three");
}

TEST(FixedSizedQueues, DropTheOldest) {
  FixedSizedQueue<char> queue(2);
  for (const char letter : {'A', 'B', 'C'}) queue.Enqueue(letter);
  EXPECT_THAT(queue.Items(), ElementsAre('B', 'C'));
  // A lower limit drops the older "B", so "C" is the next one out, and then the queue is empty.
  queue.SetLimit(1);
  EXPECT_EQ(queue.Dequeue(), 'C');
  EXPECT_THROW(queue.Dequeue(), InvalidOperationError);
}

TEST(Comparers, PutCriteriaInOrder) {
  std::vector<std::string> things{"blue small", "red small", "blue large", "red large"};
  const auto has = [](const char* word) {
    return [word](const std::string& text) { return text.find(word) != text.npos; };
  };
  // Earlier predicates outweigh later ones, and what fits comes first: "red small" stands before
  // "blue large".
  std::ranges::sort(things, PredicateComparer<std::string>{{has("red"), has("large")}});
  EXPECT_THAT(things, ElementsAre("red large", "red small", "blue large", "blue small"));

  GameRun game;
  SceneObject &far = SceneObject::Create("a"), &near = SceneObject::Create("B");
  far.SetPosition({3, 0, 0});
  std::vector<Ref<SceneObject>> objects{far, near, {}};
  std::ranges::sort(objects, ObjectNameComparer());
  // Empty references come first. "B" stands before "a" because capitals have lower codes, so case
  // is not ignored here.
  EXPECT_THAT(objects, ElementsAre(Ref<SceneObject>(), Ref<SceneObject>(near), Ref<SceneObject>(far)));
  const Ref<Component> first = far.AddComponent<Mark>(), second = near.AddComponent<Mark>();
  EXPECT_TRUE(ComponentDistanceComparer()(second, first));
  // Seen from x = 2 the object at x = 3 is only 1 away, which turns the order of the line above
  // round.
  EXPECT_TRUE((ComponentDistanceComparer{{2, 0, 0}}(first, second)));
}
