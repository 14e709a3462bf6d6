#include <gmock/gmock.h>

#include <set>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/tags/tag_parts.h"
#include "game/scene/tags/tagged_locator.h"
#include "object/log.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
TAG_SET(TestTags, A, B, C);

SceneObject& Put(std::string name, std::vector<Tag> tags, Vec3 position = {}) {
  SceneObject& object = SceneObject::Create(std::move(name));
  object.SetPosition(position);
  SceneObjectTags& component = object.AddComponent<SceneObjectTags>();
  for (const Tag& tag : tags) component.Add(tag);
  return object;
}

std::string NamesOf(const std::vector<Ref<SceneObject>>& objects) {
  std::string names;
  for (const Ref<SceneObject>& object : objects) names += object->Name();
  return names;
}
}  // namespace

TEST(Tag, IsKnownByItsNameWhereverItComesFrom) {
  GameRun game;
  EXPECT_EQ(Tag("Prop"), TheatreTags::Prop);
  EXPECT_EQ(Tag::FromText("sCENERY"), TheatreTags::Scenery);
  EXPECT_EQ(Tag::FromText(""), Tag::None);
  EXPECT_NE(Tag("prop"), TheatreTags::Prop);  // by code a name is taken as it is
  EXPECT_EQ(Tag::FromText("prop"), TheatreTags::Prop);
  EXPECT_FALSE(Tag::TryGetValue("NoSuchTag"));
  EXPECT_EQ(Tag::TryGetByType<TheatreTags>("prop"), TheatreTags::Prop);
  EXPECT_FALSE(Tag::TryGetByType<TheatreTags>("Fridge"));
  EXPECT_FALSE(Tag::TryGetCastedValue<TheatreTags>("prop"));
  EXPECT_EQ(Tag::CastedImplicitOperator<TheatreTags>("Prop"), TheatreTags::Prop);
  EXPECT_THROW(Tag::CastedImplicitOperator<TheatreTags>("prop"), InvalidCastError);
  try {
    Tag::FromText("NoSuchTag");
    FAIL();
  } catch (const InvalidCastError& error) {
    EXPECT_STREQ(error.what(), "Value: NoSuchTag");
  }
}

TEST(Tag, SetsDeclareAllTheirNames) {
  const std::vector<Tag>& all = TagsOf(PropTags());
  EXPECT_EQ(all.size(), 323);
  EXPECT_EQ(std::set<Tag>(all.begin(), all.end()).size(), 323);
  for (const Tag& tag : all) EXPECT_EQ(Tag::FromText(tag.Value()), tag);  // none differs from another in case only
  EXPECT_EQ(Tag(PropTags::Vegan).Value(), "Vegan");                       // the last one
}

TEST(TagComparison, AnswersInItsFourModes) {
  const struct {
    std::vector<Tag> Required, Compared;
    const char* Modes;  // Not, And, Or, NotAll
  } cases[] = {
      {{TestTags::A, TestTags::B}, {TestTags::A}, "__oN"},
      {{TestTags::A, TestTags::B}, {}, "n__N"},
      {{TestTags::A, TestTags::B}, {TestTags::A, TestTags::B, TestTags::C}, "_ao_"},
      {{TestTags::A, TestTags::B}, {TestTags::C}, "n__N"},
      {{}, {TestTags::A}, "naoN"},
      {{}, {}, "naoN"},
  };
  for (const auto& [required, compared, modes] : cases)
    for (int mode = 0; mode < 4; ++mode)
      EXPECT_EQ(TagComparison(TagComparisonMode(mode), required).AreTagsMatching(compared), modes[mode] != '_')
          << modes << " in mode " << mode;
  EXPECT_EQ(TagsComparer::GetMatchingTagCount(std::vector<Tag>{TestTags::A, TestTags::A, TestTags::B},
                                              std::vector<Tag>{TestTags::A}),
            2);
}

TEST(SceneObjectTags, AreFoundWhileSwitchedOn) {
  GameRun game;
  std::string heard;
  SceneObject& first = Put("1", {TestTags::A, TestTags::B});
  SceneObject& second = Put("2", {TestTags::A});
  SceneObjectTags& tags = *first.GetComponent<SceneObjectTags>();
  tags.TagAdded.Add(&tags, [&](Ref<SceneObjectTags>, const Tag& tag) { heard += "+" + tag.Value(); });
  tags.TagRemoved.Add(&tags, [&](Ref<SceneObjectTags>, const Tag& tag) { heard += "-" + tag.Value(); });
  const Tag a = TestTags::A;

  tags.Add(TestTags::A);
  EXPECT_EQ(heard, "");
  EXPECT_EQ(NamesOf(a.GetElements<SceneObject>()), "12");
  first.SetActive(false);
  EXPECT_EQ(NamesOf(a.GetElements<SceneObject>()), "2");
  first.SetActive(true);
  EXPECT_EQ(NamesOf(a.GetElements<SceneObject>()), "21");

  a.ForEach<SceneObject>([&](Ref<SceneObject>) { tags.Clear(); });  // the walk goes on over the list as it stood
  EXPECT_EQ(heard, "-A-B");
  EXPECT_EQ(a.Count(), 1);
  DestroyNow(second);
  EXPECT_EQ(a.Count(), 0);
}

TEST(SceneObjectTags, KeepNamesThatThisBuildLacks) {
  GameRun game;
  std::vector<std::string> errors;
  SceneObjectTags& tags = *Put("Mug", {TestTags::C}).GetComponent<SceneObjectTags>();
  Log::Written.Add(&tags, [&](const LogLine& line) { errors.push_back(line.Text); });
  tags.FromStrings({"Prop", "", "FromTheFuture", "scenery"});
  EXPECT_THAT(tags.ToStrings(), ElementsAre("Prop", "FromTheFuture", "Scenery"));
  EXPECT_THAT(errors, ElementsAre(HasSubstr("FromTheFuture")));
}

TEST(SceneObjectTags, AreCheckedWhereDataNamesThem) {
  GameRun game;
  SceneObject& mug = PutObject("Mug", R"({ "components": { "SceneObjectTags": { "Tags": ["drinkingVessel"] } } })");
  EXPECT_TRUE(mug.GetComponent<SceneObjectTags>()->Contains(PropTags::DrinkingVessel));
  EXPECT_THAT(MistakesIn("Mug", R"({ "components": { "SceneObjectTags": { "Tags": ["DrinkingVesel"] } } })"),
              ElementsAre(HasSubstr("the name of a tag")));
}

TEST(TaggedLocator, SearchesByDistanceInOrderOfArrival) {
  GameRun game;
  Put("0", {TestTags::A});
  Put("1", {TestTags::A}, {0, 2, 0});
  SceneObject& twin = Put("2", {TestTags::A}, {0, -2, 0});
  SceneObject& far = Put("3", {TestTags::A}, {1e6f, 0, 0});
  Put("x", {TestTags::B});
  TaggedSceneObjectLocator locator;
  const auto inRange = [&](Vec3 origin, float radius) {
    return NamesOf(locator.GetAllInRange(TestTags::A, origin, radius));
  };
  EXPECT_EQ(inRange({}, 2), "012");
  EXPECT_EQ(inRange({}, 0), "0");
  EXPECT_EQ(inRange({}, 1.9f), "0");
  EXPECT_EQ(inRange({}, std::numeric_limits<float>::max()), "0123");
  EXPECT_THROW(inRange({}, -1), RangeError);
  EXPECT_EQ(locator.GetNearest(TestTags::A, {5, 0, 0})->Name(), "0");
  EXPECT_FALSE(locator.GetNearestInRange(TestTags::A, {5, 0, 0}, 4));
  EXPECT_FALSE(locator.GetNearest(TestTags::C, {}));

  locator.AddExclusion(*locator.GetNearest(TestTags::A, {}));
  EXPECT_EQ(locator.GetNearest(TestTags::A, {})->Name(), "1");  // as far as the other, but there first
  EXPECT_EQ(inRange({}, 2), "12");

  const Scene other = Scenes::Create("Other");
  Scenes::MoveTo(other, far);
  EXPECT_EQ(NamesOf(locator.GetAllInRange(TestTags::A, {}, 1e7f, other)), "3");

  TaggedComponentLocator<SceneObjectTags> components;
  EXPECT_FALSE(components.GetNearest(TestTags::A, {}));  // objects are registered, not their components
  Tag(TestTags::C).Add(twin.GetComponent<SceneObjectTags>());
  EXPECT_EQ(components.GetNearestInRange(TestTags::C, {}, 2)->OwnObject().Name(), "2");
}

TEST(TagParts, AnnounceAndChoose) {
  GameRun game;
  std::string heard;
  Object listener;
  GameEventDispatcher::AddEventHandler<ComponentTagGameEvent>(&listener, [&](const ComponentTagGameEvent& event) {
    heard += (event.Type == ComponentTagGameEvent::Added ? "+" : "-") + event.Tag.Value();
  });
  SceneObject& spoon = PutObject("Spoon", R"({
    "components": {
      "ComponentTag": { "Component": "TaggedTransformGetter", "Tag": "Knife" },
      "TaggedTransformGetter": { "TaggedTransforms": [
        { "TagComparison": { "Tags": ["Bowl", "Tin"], "Mode": "Or" }, "Transform": "Tip" },
        { "TagComparison": { "Tags": ["Bowl"], "Mode": "And" }, "Transform": "Handle" } ] } },
    "children": { "Tip": {}, "Handle": {} } })");
  EXPECT_TRUE(Tag(PropTags::Knife).Contains(*spoon.GetComponent<TaggedTransformGetter>()));
  spoon.SetActive(false);
  EXPECT_EQ(heard, "+Knife-Knife");
  EXPECT_EQ(Tag(PropTags::Knife).Count(), 0);

  const auto chosen = [&](std::vector<Tag> tags) {
    return spoon.GetComponent<TaggedTransformGetter>()->Get(tags)->Name();
  };
  EXPECT_EQ(chosen({PropTags::Bowl}), "Tip");
  EXPECT_EQ(chosen({PropTags::Oven}), "Spoon");
  EXPECT_EQ(chosen({}), "Spoon");
}
