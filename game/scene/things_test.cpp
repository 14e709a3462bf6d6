// What is said of things, and done with them: a tray, what lies on it, and a rail with hooks.
#include "game/scene/things.h"

#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"

using ::testing::ElementsAre;

namespace {
// Each test gets its own game run. Put builds a thing that can both hang on an anchor and be told
// apart by its single tag.
struct ThingsTest : testing::Test {
  GameRun Game;

  static SceneObject& Put(const std::string& name, const std::string& tag, Vec3 place = {}) {
    SceneObject& thing = PutObject(name, R"({ "components": { "CompositeObject": {}, "Attachment": {},
        "SceneObjectTags": { "Tags": [")" + tag +
                                             R"("] } } })");
    // PutThingOnto measures from this position when no wanted point is given.
    thing.SetPosition(place);
    return thing;
  }
};
}  // namespace

TEST_F(ThingsTest, AThingGoesToTheNearestPlaceMadeForItElseToWhereAllThingsLie) {
  // The container lists only the two hooks, which take towels. The shelf is missing from that
  // list, so it is reached only through the search over all anchors; it takes anything but heavy
  // things.
  SceneObject& rail = PutObject("Rail", R"({
      "components": { "CompositeObject": {}, "AnchoringContainer": { "Anchors": ["Left", "Right"] } },
      "children": {
        "Shelf": { "components": { "Anchor": { "MaxAttachmentCount": 9, "AttachingHandler": { "type": "AnchoringHandler",
                   "AnchorTags": ["Heavy"], "TagMode": "Not" } } } },
        "Left": { "position": [-1, 0, 0], "components": { "Anchor": { "AttachingHandler": {
                  "type": "AnchoringHandler", "AnchorTags": ["Towel"], "TagMode": "Or" } } } },
        "Right": { "position": [1, 0, 0], "components": { "Anchor": { "AttachingHandler": {
                   "type": "AnchoringHandler", "AnchorTags": ["Towel"], "TagMode": "Or" } } } } } })");
  // The cases build on each other, so their order matters. From 0.2 the right hook is 0.8 away and
  // the left 1.2: the first towel takes the right, the second the left, and the third finds both
  // full and lands on the shelf. The apple starts exactly at the right hook but is no towel. The
  // anvil fits nowhere, which the empty place stands for.
  struct {
    const char *Name, *Tag;
    Vec3 From;
    const char* Place;
  } cases[] = {{"first", "Towel", {0.2f, 0, 0}, "Right"},
               {"second", "Towel", {0.2f, 0, 0}, "Left"},
               {"third", "Towel", {0.2f, 0, 0}, "Shelf"},
               {"apple", "Food", {1, 0, 0}, "Shelf"},
               {"anvil", "Heavy", {}, ""}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.Name);
    SceneObject& thing = Put(one.Name, one.Tag, one.From);
    EXPECT_EQ(PutThingOnto(thing, rail), *one.Place != 0);
    const Ref<IAnchor> holder = HolderOf(thing);
    EXPECT_EQ(holder ? holder->ID() : "", one.Place);
    EXPECT_EQ(SupportOf(thing), *one.Place ? Ref<SceneObject>(rail) : nullptr);
  }
  std::vector<std::string> names;
  for (const Ref<SceneObject>& lying : UnloadThing(rail)) {
    names.push_back(lying->Name());
    EXPECT_FALSE(HolderOf(*lying));
  }
  // The shelf is unloaded first, its later arrival ahead of the earlier one, then the left hook
  // and the right.
  EXPECT_THAT(names, ElementsAre("apple", "third", "second", "first"));
}

TEST_F(ThingsTest, WhatLacksTagsOrAnAttachmentIsNothingInParticular) {
  // The doll has no container, so her hand is found by the search over all anchors. Its handler
  // names no tags and accepts the cup.
  SceneObject& doll = PutObject("Doll", R"({ "components": { "CompositeObject": {}, "SceneObjectTags": { "Tags":
      ["Character"] } }, "children": { "Hand": { "components": { "Anchor": { "AttachingHandler": {
      "type": "AnchoringHandler" } } } } } })");
  SceneObject &cup = Put("Cup", "Food"), &stone = PutObject("Stone", "{}");
  EXPECT_TRUE(PutThingOnto(cup, doll));
  EXPECT_TRUE(IsHeldByDoll(cup));
  TakeOffThing(cup);
  EXPECT_FALSE(IsHeldByDoll(cup));
  EXPECT_TRUE(HasTag(cup, PropTags::Food));
  EXPECT_FALSE(HasTag(cup, CharacterTags::Character) || HasTag(stone, PropTags::Food));
  // Three separate refusals: the stone has no attachment, it offers no anchor to the cup, and
  // nothing holds it.
  EXPECT_FALSE(PutThingOnto(stone, doll) || PutThingOnto(cup, stone) || IsHeldByDoll(stone));
  // Must simply do nothing for a thing without an attachment.
  TakeOffThing(stone);
}
