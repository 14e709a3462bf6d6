// Who holds whom: what fits, what gives way, who hears of it.
#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachment.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "physics/collider.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
// The Top takes two things at most and lies 0.1 up. The Loop, 0.5 up, matters only to the towel
// test.
constexpr const char* Dish = R"({
  "components": { "CompositeObject": {}, "SceneObjectTags": { "Tags": ["Prop"] }, "Body": {}, "Attachment": {} },
  "children": { "Loop": { "position": [0, 0.5, 0] },
                "Top": { "position": [0, 0.1, 0], "components": { "Anchor": { "Rigidbody": "..", "MaxAttachmentCount": 2,
                         "AttachingHandler": { "type": "AnchoringHandler" } } } } }
})";

// Told gathers what each dish hears, in the order of the calls, so one string checks both who is
// told and when.
struct AttachmentsTest : testing::Test {
  GameRun Game;
  std::string Told;

  Attachment& Put(const std::string& name) {
    Attachment& dish = *PutObject(name, Dish).GetComponent<Attachment>();
    Anchor& top = TopOf(dish);
    // The lambdas copy the name, because they are called long after the parameter of Put is gone.
    dish.Attached.Add(&top, [=, this] { Told += name + " attached; "; });
    dish.Detached.Add(&top, [=, this] { Told += name + " detached; "; });
    dish.ParentAttached.Add(&top, [=, this] { Told += name + " rises; "; });
    top.AttachmentAdded.Add(&top, [=, this] { Told += name + " holds; "; });
    top.AttachmentRemoved.Add(&top, [=, this] { Told += name + " lets go; "; });
    top.ChildAdded.Add(&top, [=, this] { Told += name + " carries; "; });
    return dish;
  }
  static Anchor& TopOf(const Attachment& dish) { return *dish.OwnObject().Find("Top")->GetComponent<Anchor>(); }
  static std::string Names(const std::vector<Ref<IAttachment>>& attachments) {
    std::string names;
    for (const Ref<IAttachment>& one : attachments) names += one->ID();
    return names;
  }
};
}  // namespace

TEST_F(AttachmentsTest, AStackKnowsWhatStandsOnWhat) {
  // Two halves are built first, B on A and D on C, so that the last step moves a thing that
  // already carries something.
  Attachment &a = Put("A"), &b = Put("B"), &c = Put("C"), &d = Put("D");
  TopOf(a).AddAttachment(b);
  TopOf(c).AddAttachment(d);
  // Drops what was told while the halves were built; only the joining counts.
  Told.clear();
  TopOf(b).AddAttachment(c);
  // The order is part of the promise: first the thing that moved, then what stands on it, then the
  // anchor that took it, and last the one further down. D only rises, for its own anchor has not
  // changed.
  EXPECT_EQ(Told, "C attached; D rises; B holds; A carries; ");
  EXPECT_EQ(Names(AttachmentsExtensions::GetChildren(a, true)), "BCD");
  EXPECT_EQ(Names(AttachmentsExtensions::GetEndNodes(a)), "D");
  // One Top each for A, B, C and D: the anchor of the thing asked is counted, too.
  EXPECT_EQ(AttachmentsExtensions::GetAllChildren(a).size(), 4u);
  EXPECT_EQ(AttachmentsExtensions::GetParent(TopOf(c)), Ref<IAnchor>(TopOf(b)));
  EXPECT_FALSE(AttachmentsExtensions::GetParent(TopOf(a)));
  // Holding also shows in the scene: D's object lies below A's, through C and B.
  EXPECT_TRUE(d.OwnObject().IsBelow(a.OwnObject()));

  Attachment& e = Put("E");
  TopOf(a).AddAttachment(e);
  // E came onto A after B, so it goes first. B then brings C and D directly behind it, although
  // they are not on A's own anchor.
  EXPECT_EQ(Names(AttachmentsExtensions::GetChildren(a, true)), "EBCD");  // the newest first

  Told.clear();
  c.Detach();
  // D goes along with C and hears nothing, and neither does A: leaving is told only to the thing
  // and to the anchor that it leaves.
  EXPECT_EQ(Told, "C detached; B lets go; ");
  EXPECT_FALSE(c.OwnObject().Parent());
  EXPECT_EQ(c.OwnObject().LocalScale(), Vec3(1, 1, 1));
}

// The pot has no Attachment of its own, so the lid is what GetSelfAttachment finds for the pot's
// anchors. Without the comparison of the two things in GetParent, the pot would seem to be held by
// its own rim.
TEST_F(AttachmentsTest, ALidOnItsOwnPotIsHeldByNothingElse) {
  SceneObject& pot = PutObject("Pot", R"({ "components": { "CompositeObject": {} }, "children": {
      "Rim": { "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } },
      "Hook": { "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } },
      "Lid": { "components": { "Body": {}, "Attachment": {} } } } })");
  Attachment& lid = *pot.Find("Lid")->GetComponent<Attachment>();
  for (const char* place : {"Rim", "Hook"}) {
    Anchor& anchor = *pot.Find(place)->GetComponent<Anchor>();
    anchor.AddAttachment(lid);
    EXPECT_EQ(lid.CurrentAnchor(), Ref<IAnchor>(anchor));
    // The Rim is asked in both rounds, also while the lid hangs on the Hook: what counts is the
    // thing, not the single anchor.
    EXPECT_FALSE(AttachmentsExtensions::GetParent(*pot.Find("Rim")->GetComponent<Anchor>()));
    lid.Detach();
    // Detach leaves the lid without a parent, so it is put back into the pot and the next round
    // starts like the first.
    lid.OwnObject().SetParent(pot, Keep::World);
  }
}

TEST_F(AttachmentsTest, AFullAnchorRefusesOrGivesWay) {
  Attachment& table = Put("Table");
  Anchor& top = TopOf(table);
  Attachment &a = Put("A"), &b = Put("B"), &c = Put("C");
  top.AddAttachment(a);
  // Adding what is already there changes nothing: A takes up one of the two places, not both.
  top.AddAttachment(a);
  top.AddAttachment(b);
  EXPECT_EQ(Names(top.Attachments()), "AB");
  EXPECT_FALSE(top.IsAttachable(c));
  // A thing that is destroyed without being detached must give its place free: B alone is left,
  // one of two.
  DestroyNow(a.OwnObject());  // blocks nothing
  EXPECT_TRUE(top.IsAttachable(c));
  // There is still room for C here, so the refusal comes from the anchor being switched off.
  top.SetEnabled(false);
  EXPECT_FALSE(top.IsAttachable(c));

  // This seat gives way where the table refused: the second thing takes the place of the first,
  // which is not destroyed. The handler asks for the tag Prop, which each Dish has.
  SceneObject& seat = PutObject("Seat", R"({ "components": { "Anchor": { "IDTags": ["Scenery"], "CanReplace": true,
      "DestroyReplacedAttachment": false, "AttachingHandler":
      { "type": "AnchoringHandler", "AnchorTags": ["Prop"], "TagMode": "And" } } } })");
  Anchor& anchor = *seat.GetComponent<Anchor>();
  std::vector<Tag> seen;
  // The tags are read while Attached is being told, when CurrentAnchor already gives the new
  // place.
  c.Attached.Add(&c, [&] { seen = AttachmentsExtensions::GetTags(*c.CurrentAnchor()); });
  std::string replaced;
  anchor.AttachmentReplaced.Add(
      &anchor, [&](Ref<IAnchor>, Ref<IAttachment> old, Ref<IAttachment> now) { replaced = old->ID() + now->ID(); });
  b.Detach();
  anchor.AddAttachment(b);
  anchor.AddAttachment(c);
  EXPECT_EQ(replaced, "BC");
  EXPECT_EQ(Names(anchor.Attachments()), "C");
  // Neither call asks for ID tags. They appear during Attached because the anchor then shows them,
  // and are hidden again once AddAttachment has returned.
  EXPECT_THAT(seen, ElementsAre(TheatreTags::Scenery));
  EXPECT_THAT(AttachmentsExtensions::GetTags(anchor), IsEmpty());
}

TEST_F(AttachmentsTest, ARackTakesNoLadenPlateAndKeepsOneThatItHas) {
  SceneObject& rack = PutObject("Rack", R"({ "components": { "Anchor": { "AttachingHandler":
      { "type": "AnchoringHandler", "TakesLoads": false } } } })");
  Attachment &plate = Put("Plate"), &toast = Put("Toast");
  TopOf(plate).AddAttachment(toast);
  EXPECT_FALSE(rack.GetComponent<Anchor>()->IsAttachable(plate));
  // Only the parent is set, without AddAttachment, so the plate is in the rack without the rack
  // having been asked.
  plate.OwnObject().SetParent(rack, Keep::World);  // as its room was saved
  // The plate is as laden as before; being in the rack already is what makes the difference.
  EXPECT_TRUE(rack.GetComponent<Anchor>()->IsAttachable(plate));
}

TEST_F(AttachmentsTest, ATowelHangsByItsLoop) {
  // Turned and scaled on purpose: the towel has to come to the right place without taking on the
  // scale of its hook.
  SceneObject& hook = PutObject("Hook", R"({ "position": [1, 2, 3], "rotation": [0, 90, 0], "scale": [2, 2, 2],
      "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } })");
  Attachment& towel = Put("Towel");
  towel.SetAlignment("Hook", towel.OwnObject().Find("Loop"));
  hook.GetComponent<Anchor>()->AddAttachment(towel);
  const SceneObject& loop = *towel.OwnObject().Find("Loop");
  EXPECT_TRUE(Same(loop.Position(), {1, 2, 3}));
  // The loop is 0.5 above the towel's origin, so with the loop at a height of 2 the towel is at
  // 1.5. Had it taken on the scale of 2, the offset would be 1 and the height 1.
  EXPECT_TRUE(Same(towel.OwnObject().Position(), {1, 1.5f, 3}));
  EXPECT_TRUE(Same(towel.OwnObject().Scale(), {1, 1, 1}));
}

TEST_F(AttachmentsTest, WhatIsWiderThanABowlLiesOnItsRim) {
  const char* const bowl = R"({
    "components": { "CompositeObject": {}, "SceneObjectTags": { "Tags": ["Prop"] } },
    "children": {
      "Left": { "components": { "Anchor": { "AttachingHandler": { "type": "HollowHandler", "Width": 0.25, "Rim": 0.1 } } } },
      "Right": { "components": { "Anchor": { "AttachingHandler": { "type": "HollowHandler", "Width": 0.25, "Rim": 0.1 } } } }
    }
  })";
  const SceneObject& hollow = PutObject("Bowl", bowl);
  Anchor &left = *hollow.Find("Left")->GetComponent<Anchor>(), &right = *hollow.Find("Right")->GetComponent<Anchor>();
  Attachment &pizza = Put("Pizza"), &apple = Put("Apple"), &carrot = Put("Carrot");
  // Against a width of 0.25, the pizza is too wide on both sides (0.34 and 0.34), the carrot on
  // one only (0.34 and 0.1), and the apple on neither (0.16). The handler measures these boxes, so
  // they must be there before anything is asked.
  pizza.OwnObject().AddComponent<BoxCollider>().SetSize({0.34f, 0.04f, 0.34f});
  carrot.OwnObject().AddComponent<BoxCollider>().SetSize({0.34f, 0.1f, 0.1f});
  apple.OwnObject().AddComponent<BoxCollider>().SetSize({0.16f, 0.18f, 0.16f});

  ASSERT_TRUE(right.IsAttachable(apple));
  // The place offered already includes the rim of 0.1, so it agrees with where Attach puts the
  // pizza below.
  EXPECT_FLOAT_EQ(left.IsAttachable(pizza)->Position.y, 0.1f);
  left.AddAttachment(pizza);
  EXPECT_FLOAT_EQ(pizza.OwnObject().Position().y, 0.1f);
  // The right hollow is empty, but it belongs to the same bowl, and a pizza on the rim covers
  // both.
  EXPECT_FALSE(right.IsAttachable(apple));

  pizza.Detach();
  right.AddAttachment(apple);
  EXPECT_FLOAT_EQ(apple.OwnObject().Position().y, 0);
  // The same rule from the other side: what would cover the bowl may not come while something lies
  // in it.
  EXPECT_FALSE(left.IsAttachable(pizza));
  // Its longer side lifts it onto the rim, while its shorter one, 0.1, leaves room for the apple.
  EXPECT_FLOAT_EQ(left.IsAttachable(carrot)->Position.y, 0.1f);  // slim: beside others, too
}

TEST_F(AttachmentsTest, AStackTellsWhatComesOntoItUnlessSomethingSeparatesThem) {
  // What holds scenery is hot, and a character keeps the heat off.
  const auto put = [&](const std::string& name, const std::string& tag) -> Attachment& {
    // The wires turn Steam on and off, so whether it is active shows which of the two events came
    // last.
    return *PutObject(name, R"({
      "components": { "CompositeObject": {}, "SceneObjectTags": { "Tags": [")" +
                                tag + R"("] }, "Body": {}, "Attachment": {},
        "StackTaggedAttachmentEvents": { "StackTagComparison": { "Tags": ["Scenery"], "Mode": "Or" },
          "UseStackSeparator": true, "SeparatorComparison": { "Tags": ["Character"], "Mode": "Or" } } },
      "children": { "Steam": { "active": false },
        "Top": { "components": { "Anchor": { "Rigidbody": "..", "AttachingHandler": { "type": "AnchoringHandler" } } } } },
      "wire": [
        { "on": "StackTaggedAttachmentEvents.PlacedOnStack", "call": "Steam/SceneObject.SetActive", "with": true },
        { "on": "StackTaggedAttachmentEvents.RemovedFromStack", "call": "Steam/SceneObject.SetActive", "with": false } ]
    })")
                .GetComponent<Attachment>();
  };
  const auto steams = [](const Attachment& thing) { return thing.OwnObject().Find("Steam")->IsActive(); };
  Attachment &stove = put("Stove", "Scenery"), &tray = put("Tray", "Prop"), &cork = put("Cork", "Character"),
             &cup = put("Cup", "Prop");
  TopOf(tray).AddAttachment(cup);
  // Nothing below the cup is tagged Scenery yet, so coming onto the tray tells it nothing.
  EXPECT_FALSE(steams(cup));
  TopOf(stove).AddAttachment(tray);
  // Only the tray was moved. The cup steams because the tray passes the news on to what it
  // carries.
  EXPECT_TRUE(steams(tray) && steams(cup));
  tray.Detach();
  // The tray is told with the anchor that it left, so the stove is still found, and the cup on it
  // hears of the leaving as well.
  EXPECT_FALSE(steams(tray) || steams(cup));
  cup.Detach();

  TopOf(stove).AddAttachment(cork);
  TopOf(cork).AddAttachment(cup);
  // The cork's own tag does not count against itself: the search begins at the anchor below it,
  // which is the stove's.
  EXPECT_TRUE(steams(cork));
  // For the cup the search begins at the cork and ends there, before it comes to the stove.
  EXPECT_FALSE(steams(cup));
}

TEST_F(AttachmentsTest, OfSeveralAnswersTheFirstThatFitsIsGiven) {
  // The three answers are switched off so that they do not listen to the anchor themselves; the
  // list calls their events instead. Their order decides, and the last one, without a comparison,
  // takes whatever is left.
  constexpr const char* Cushion = R"({
    "components": {
      "Anchor": { "MaxAttachmentCount": 3, "AttachingHandler": { "type": "AnchoringHandler" } },
      "TaggedAnchorEvents:silent": { "enabled": false, "TagComparison": { "Tags": ["Scenery"], "Mode": "Or" } },
      "TaggedAnchorEvents:prop": { "enabled": false, "TagComparison": { "Tags": ["Prop"], "Mode": "Or" } },
      "TaggedAnchorEvents:any": { "enabled": false },
      "TaggedAnchorListEvents": { "TaggedEvents": ["TaggedAnchorEvents:silent", "TaggedAnchorEvents:prop", "TaggedAnchorEvents:any"] } },
    "children": { "Squeak": { "active": false }, "Sigh": { "active": false } },
    "wire": [ { "on": "TaggedAnchorEvents:prop.AttachmentAdded", "call": "Squeak/SceneObject.SetActive", "with": true },
              { "on": "TaggedAnchorEvents:prop.AttachmentRemoved", "call": "Squeak/SceneObject.SetActive", "with": false },
              { "on": "TaggedAnchorEvents:any.AttachmentAdded", "call": "Sigh/SceneObject.SetActive", "with": true } ] })";
  SceneObject& cushion = PutObject("Cushion", Cushion);
  Anchor& anchor = *cushion.GetComponent<Anchor>();
  const auto heard = [&] {
    return std::string(cushion.Find("Squeak")->IsActive() ? "squeak " : "") +
           (cushion.Find("Sigh")->IsActive() ? "sigh" : "");
  };
  const auto thing = [](const char* tag) -> Attachment& {
    return *PutObject("Thing", R"({ "components": { "Attachment": {}, "SceneObjectTags": { "Tags": [")" +
                                   std::string(tag) + R"("] } } })")
                .GetComponent<Attachment>();
  };
  anchor.AddAttachment(thing("Scenery"));
  // The silent answer fits first and has no wire. Were it missing, the last one would fit and
  // sigh.
  EXPECT_EQ(heard(), "");
  Attachment& toy = thing("Prop");
  anchor.AddAttachment(toy);
  // The toy fits the last answer, too, but the search stops at the first that fits.
  EXPECT_EQ(heard(), "squeak ");
  toy.Detach();
  anchor.AddAttachment(thing("Character"));
  // No squeak is left, so the toy's removal also went through the list to the answer that had
  // greeted it.
  EXPECT_EQ(heard(), "sigh");
}

TEST_F(AttachmentsTest, AJarBehindAPaneReachesThroughIt) {
  // The pane is 0.1 thick around -0.5, so it reaches from -0.55 to -0.45, well in front of the
  // jar's box, which ends at -0.1.
  SceneObject& cupboard = PutObject("Cupboard", R"({
    "components": { "AttachedColliderExtender": { "Collider": "Pane", "Anchors": ["Board/Anchor"] } },
    "children": { "Pane": { "position": [0, 0, -0.5], "components": { "BoxCollider": { "Size": [2, 2, 0.1] } } },
                  "Board": { "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } } } })");
  Attachment& jar = Put("Jar");
  BoxCollider& box = jar.OwnObject().AddComponent<BoxCollider>();
  box.SetSize({0.2f, 0.2f, 0.2f});
  jar.OwnObject().SetLocalAngles({0, 180, 0});
  Anchor& board = *cupboard.Find("Board")->GetComponent<Anchor>();
  board.AddAttachment(jar);
  GameRun::Frames(1);
  // The box now goes 0.01 beyond the outer face of the pane, while its back stays at 0.1 and its
  // width at 0.2: it grows in one direction only.
  EXPECT_NEAR(box.WorldBounds().Min().z, -0.56f, 0.001f);
  EXPECT_NEAR(box.WorldBounds().Max().z, 0.1f, 0.001f);
  EXPECT_NEAR(box.WorldBounds().Size().x, 0.2f, 0.001f);
  jar.Detach();
  // Size and centre are both back at once, with no frame in between.
  EXPECT_EQ(box.Size(), Vec3(0.2f));
  EXPECT_EQ(box.Center(), Vec3());
}
