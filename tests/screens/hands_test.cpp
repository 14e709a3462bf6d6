/*
 * Plays packed game scenes by feeding raw finger events and checks where things come to rest. The
 * tests start a PackedGame on a named scene, let frames pass so that it settles, pick a screen
 * point on a thing, and then move it through Carry or with events of their own. Input and physics
 * advance as frames run, so a check made without frames in between would still see the old state.
 * What comes out is judged by positions, parents and poses, by the text of FaultOf, which is empty
 * when a thing lies well, or by the order of events that Reporter writes down.
 */
#include <gmock/gmock.h>

#include <map>
#include <random>
#include <set>

#include "animation/camera_rig.h"
#include "canvas/canvas_raycaster.h"
#include "canvas/canvas_rect.h"
#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/containers/container.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/scene/things.h"
#include "game/touch/pointer_trigger.h"
#include "input/event_system.h"
#include "input/input.h"
#include "loop/frame_loop.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/screen.h"
#include "scene/scenes.h"
#include "tests/screens/lying.h"
#include "tests/screens/packed_game.h"

using ::testing::Contains;
using ::testing::Gt;
using ::testing::IsEmpty;
using ::testing::Lt;
using ::testing::SizeIs;
using ::testing::StartsWith;

namespace {
// The name is that of the direct parent, the placeholder, while the object returned is the child
// that carries the collider. With several matches the first one found wins. A missing name throws,
// so callers can use the result without a check, but the content has to be loaded at that moment.
SceneObject& Content(std::string_view name) {
  for (const Ref<Collider>& collider : Scenes::FindAll<Collider>())
    if (const Ref<SceneObject> placeholder = collider->OwnObject().Parent(); placeholder && placeholder->Name() == name)
      return collider->OwnObject();
  throw ArgumentError("name", "There is no " + std::string(name));
}

// The way of one finger: From and To are screen points. Held turns false when the thing is
// destroyed on the way, so it has to be tested again after Carry. Aim is filled in by Carry and
// later handed to FaultOf.
struct Carried {
  Ref<Thing> Held;
  Vec2 From, To;
  float Aim = 0;  // where the finger points when it lifts, along the floor
};

// All fingers lift in the same frame.
void Carry(std::vector<Carried>& all, DeviceEvent::Kind end = DeviceEvent::TouchEnded) {
  // LongestFall comes on top of the fixed 60 frames after the lift, so the wait is at most 180.
  // Running out of it is no failure here; the caller's checks have to notice a thing that still
  // falls.
  constexpr int Steps = 20, LongestFall = 120;  // frames; paper takes its time
  // The events of all fingers go in before the one frame runs, which makes them simultaneous. A
  // share of 0 is From and 1 is To: between x 100 and x 500, a share of 0.25 gives 200. Finger
  // numbers start at 1.
  const auto feed = [&](DeviceEvent::Kind kind, float share) {
    for (size_t i = 0; i < all.size(); ++i)
      Input::Feed({.Is = kind, .Position = glm::mix(all[i].From, all[i].To, share), .Finger = int(i) + 1});
    PackedGame::Frames(1);
  };
  feed(DeviceEvent::TouchBegan, 0);
  // Step 1 gives a share of 0.05 and step 20 exactly 1, so the fingers already rest on To when
  // they lift there and the lift itself adds no movement.
  for (int step = 1; step <= Steps; ++step) feed(DeviceEvent::TouchMoved, float(step) / Steps);
  PackedGame::Frames(10);
  for (Carried& one : all) {
    if (!one.Held) continue;  // eaten out of the hand
    EXPECT_TRUE(one.Held->IsDragging()) << GetRelativePath(one.Held->OwnObject());
    // Read while the thing is still held, for once it is let go its own place no longer tells
    // where the finger wanted it. The ray meets the floor or a wall, and its x is the aim unless
    // the thing hangs at a negative z; then its own x counts.
    one.Aim = Physics::Raycast(Camera::Main()->ScreenRay(one.To), {.Layers = Terrain | Walls}).Point.x;
    const Vec3 place = one.Held->OwnObject().Position();
    if (place.z < 0) one.Aim = place.x;  // before a post, and may come down on either side
  }
  feed(end, 1);
  // The fixed frames come first, because a wait on IsDropping alone would end at once if the fall
  // had not begun. The loop after them ends as soon as nothing falls, and a destroyed thing counts
  // as not falling.
  PackedGame::Frames(60);
  const auto isFalling = [](const Carried& one) { return one.Held && one.Held->IsDropping(); };
  for (int frame = 0; frame < LongestFall && std::ranges::any_of(all, isFalling); ++frame) PackedGame::Frames(1);
}

// What finds no room goes back.
bool IsBack(const Thing& thing) {
  // The tolerance takes up rounding. A thing let go just where it was taken up counts as back,
  // too.
  return glm::distance(thing.OwnObject().Position(), thing.PositionBeforeDrag()) < 0.001f;
}

// One on the other, as in a full room. The lowest is the first.
std::vector<Ref<Thing>> PileUp(Vec3 place) {
  // The order of the result is relied on by the tests: 0 is the books, 1 the apple, 2 the pear.
  std::vector<Ref<Thing>> pile;
  for (const char* thing : {"props/books/book_pile", "props/fruit/apple", "props/fruit/pear"}) {
    pile.push_back(PackedGame::Put(thing, place).GetComponent<Thing>());
    // Settling and the 30 frames have to come before the top is read, since the next thing is put
    // at that height. If the books end at y 0.2, the apple is put at 0.2, and the pear at the top
    // of the apple's box.
    pile.back()->Settle();
    PackedGame::Frames(30);
    EXPECT_LT(glm::distance(pile.back()->OwnObject().Position(), place), 0.01f) << "it lies on the pile";
    place.y = pile.back()->Shape()->WorldBounds().Max().y;
  }
  return pile;
}

// Takes hold at the middle of the box as the camera sees it, without asking FindGrip, so the
// middle must be in view and not covered. Carry runs at least 92 frames (1 + 20 + 10 + 1 + 60),
// which is time for the rest of a pile to react.
void PullAway(const Ref<Thing>& thing) {
  std::vector<Carried> all{{thing, Camera::Main()->WorldToScreen(thing->Shape()->WorldBounds().Center), {900, 40}}};
  Carry(all);
}
}  // namespace

TEST(RandomHands, WhateverIsLetGoAnywhereLiesWellAndCanBeTakenUpAgain) {
  // Each seed gets a fresh game, so a failure can be played again from its seed alone, without the
  // seeds before it. The choices repeat with the same standard library; std::shuffle may differ
  // between libraries.
  for (unsigned seed = 1; seed <= 10; ++seed) {
    PackedGame game({.StartScene = "MainFloor"});
    game.Frames(60);
    std::set<int32_t> gone;  // thrown away, eaten or used
    Object listener;
    // A disappearance is excused if a bin took the thing or if it is food or drink. Anything else
    // that vanishes stays out of the set and is reported as lost below. Ids are kept, because the
    // objects themselves do not outlive this.
    CoreServices::Get<IDestructionService>()->ObjectDestroyed.Add(
        &listener, [&](Ref<SceneObject> thing, Ref<IDestructionZone> bin) {
          if (bin || HasTag(*thing, PropTags::Food) || HasTag(*thing, PropTags::Drink))
            gone.insert(thing->InstanceId());
        });
    Content("Elevator").SetActive(false);  // it would ride away with a doll
    std::mt19937 chance(seed);
    const auto below = [&](int limit) { return float(chance() % unsigned(limit)); };
    for (int drop = 0; drop < 15; ++drop) {
      std::vector<Ref<Thing>> things = Scenes::FindAll<Thing>();
      // What offers no grip is dropped here, so the grip can be dereferenced further down. No
      // frame runs between the two calls, so the answer still holds.
      std::erase_if(things, [](const Ref<Thing>& thing) { return !FindGrip(*thing); });
      // With more than two left, the resize below can only shorten the list and never adds empty
      // references.
      ASSERT_THAT(things, SizeIs(Gt(2u)));
      std::shuffle(things.begin(), things.end(), chance);
      // Drops 0, 3, 6, 9 and 12 use two fingers at once, the other ten use one.
      things.resize(drop % 3 == 0 ? 2 : 1);
      std::vector<Carried> all;
      // Written down before the carry, since a thing that is gone afterwards can no longer be
      // asked for its path or id.
      std::vector<std::pair<int32_t, std::string>> names;
      for (const Ref<Thing>& thing : things) {
        // The remainder gives whole numbers from 0 to limit - 1, so the fingers lift at x 100 to
        // 1179 and y 30 to 689.
        all.push_back({thing, *FindGrip(*thing), {100 + below(1080), 30 + below(660)}});
        names.push_back({thing->OwnObject().InstanceId(), GetRelativePath(thing->OwnObject())});
      }
      Carry(all);
      for (size_t i = 0; i < all.size(); ++i)
        EXPECT_TRUE(all[i].Held || gone.contains(names[i].first))
            << names[i].second << " is lost, seed " << seed << ", drop " << drop;
      for (const Carried& one : all) {
        if (!one.Held || IsBack(*one.Held)) continue;  // thrown away, or without room
        const Vec3 place = one.Held->Shape()->WorldBounds().Center;
        EXPECT_EQ(FaultOf(*one.Held, one.Aim), "")
            << GetRelativePath(one.Held->OwnObject()) << " at " << place.x << " " << place.y << " " << place.z
            << ", aimed at " << one.Aim << ", seed " << seed << ", drop " << drop;
      }
    }
    EXPECT_THAT(game.Errors, IsEmpty());
  }
}

// Things, dolls, and what hangs or sits, behind doors and in drawers, too: whoever only holds one has it back where it
// was.
TEST(Hands, WhatIsOnlyHeldComesDownWhereItWas) {
  // The finger rests for HeldFor frames without moving, so here it is the holding that has to
  // start the drag, not the way travelled.
  constexpr int HeldFor = 42, LongestFall = 60;  // frames; balloons take their time
  for (const char* floor : {"MainFloor", "DormRoom"}) {
    PackedGame game({.StartScene = floor});
    game.Frames(60);
    std::set<std::string> held;
    std::map<std::string, std::string> all;  // by identity: what is far away sleeps, and comes again as another object
    TrackedDolly& view = *Scenes::FindAll<TrackedDolly>()[0];
    // Runs twice at each stop of the view, with doors shut and with doors open. Things held before
    // are skipped, while those without a grip stay noted in all and get another chance from the
    // next stop or behind an open door.
    const auto holdAll = [&] {
      for (const Ref<Thing>& thing : Scenes::FindAll<Thing>()) {
        const SceneObject& object = thing->OwnObject();
        const Ref<SceneObject> below = SupportOf(object);
        const bool isStirredIn = below && (HasTag(*below, PropTags::BarSalad) || HasTag(*below, PropTags::PotStew));
        if (isStirredIn) continue;  // only its pieces are seen, and ladles take them
        const std::string identity = thing->GetAbove<ObjectProxy>()->ID().Value();
        all[identity] = GetRelativePath(object);
        // Whatever has been held is not probed again; an empty grip leads to the same skip as a
        // thing out of reach.
        const std::optional<Vec2> grip = held.contains(identity) ? std::nullopt : FindGrip(*thing);
        if (!grip) continue;
        held.insert(identity);
        // Parent and place are both kept, because a thing could come down on the right spot and
        // yet belong to something else.
        const Ref<SceneObject> parent = object.Parent();
        const Vec3 before = object.Position();
        Input::Feed({.Is = DeviceEvent::TouchBegan, .Position = *grip, .Finger = 1});
        game.Frames(HeldFor);
        EXPECT_TRUE(thing->IsDragging()) << GetRelativePath(object);
        EXPECT_GT(object.Position().y, before.y) << GetRelativePath(object);
        // The lift is off by 3 and 2, about 3.6 in screen units, and the thing must still return
        // to within 0.02 of its place.
        Input::Feed({.Is = DeviceEvent::TouchEnded, .Position = *grip + Vec2(3, -2), .Finger = 1});  // it trembles
        game.Frames(1);
        for (int frame = 1; frame < LongestFall && thing && thing->IsDropping(); ++frame) game.Frames(1);
        // Guards the use of object below, which refers into the thing. Inside the lambda a failed
        // ASSERT leaves just the lambda, so the test goes on with the next stop.
        ASSERT_TRUE(thing);
        EXPECT_LT(glm::distance(object.Position(), before), 0.02f) << GetRelativePath(object);
        EXPECT_EQ(object.Parent(), parent) << GetRelativePath(object);
      }
    };
    // The view goes along its path in whole steps: a length of 9.5 would give ten stops, 0 to 9.
    // The 60 frames at each stop let things near it wake before they are looked for.
    for (view.Position = 0; view.Position <= view.Path->Length(); view.Position += 1) {
      game.Frames(60);
      holdAll();
      for (const Ref<Container>& door : Scenes::FindAll<Container>()) door->Open();
      game.Frames(30);
      holdAll();
      // Shut again before the view moves on, so that the first pass at the next stop does not find
      // these doors open.
      for (const Ref<Container>& door : Scenes::FindAll<Container>()) door->Shut();
    }
    // What remains was seen but gave no grip at any stop.
    for (const std::string& identity : held) all.erase(identity);
    EXPECT_THAT(all, SizeIs(Lt(4u))) << "only what is wrapped, or quite behind something else, is out of reach";
    EXPECT_THAT(held, SizeIs(Gt(100u))) << floor;
    EXPECT_THAT(game.Errors, IsEmpty());
  }
}

// Broad screens show the garden past the ends of the house.
TEST(Hands, NothingIsLeftInTheGarden) {
  PackedGame game({.StartScene = "MainFloor", .Size = {1600, 720}});
  game.Frames(30);
  Scenes::FindAll<TrackedDolly>()[0]->Position = 0;
  game.Frames(60);
  // The points lie 30 to 45 from the left edge of a screen 1600 wide, where the garden shows while
  // the view stands at 0.
  const std::pair<const char*, Vec2> cases[] = {{"Cupcake", {45, 430}}, {"Mug", {45, 110}}, {"DiningTable", {30, 70}}};
  for (const auto& [name, garden] : cases) {
    Thing& thing = *Content(name).GetComponent<Thing>();
    std::vector<Carried> all{{&thing, *FindGrip(thing), garden}};
    Carry(all);
    EXPECT_GT(thing.OwnObject().Position().x, -6) << name;
  }
}

// Whatever is moved, the table or the lowest plate: each thing stays exactly where it stands on the one below.
TEST(Hands, AStackKeepsItsShape) {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(30);
  Scenes::FindAll<TrackedDolly>()[0]->Position = 0;
  game.Frames(60);
  // The side is a share of the half size of the box, from its middle: 0.9 with a half width of 0.5
  // grips 0.45 beside it, -1 in z is the face at the lowest z, and {} is the middle itself.
  const auto carry = [](const char* name, Vec3 side, Vec2 to) {
    Thing& thing = *Content(name).GetComponent<Thing>();
    const Bounds box = thing.Shape()->WorldBounds();
    std::vector<Carried> all{{&thing, Camera::Main()->WorldToScreen(box.Center + box.Extents * side), to}};
    Carry(all);
  };
  const auto poseOn = [](const char* name) {  // of its placeholder, and of it within that
    const SceneObject& thing = Content(name);
    return std::pair(thing.Parent()->LocalPose(), thing.LocalPose());
  };
  carry("Cupcake", {}, Camera::Main()->WorldToScreen(Content("Plate2").GetComponent<Collider>()->WorldBounds().Center));
  // The rest of the test needs the cupcake on the upper plate; the poses to compare with are taken
  // only after it has come down there.
  ASSERT_TRUE(Content("Cupcake").IsBelow(Content("Plate2")));
  const auto cupcake = poseOn("Cupcake"), upper = poseOn("Plate2"), lower = poseOn("Plate");
  const Vec3 before = Content("Cupcake").Position();
  carry("DiningTable", {0.9f, 0.8f, -1}, {640, 110});
  // The lower plate is compared now, as long as just the table has moved. The next carry moves
  // that plate itself, so afterwards only the two things above it are compared.
  EXPECT_EQ(poseOn("Plate"), lower);
  carry("Plate", {0, 0, -0.99f}, {900, 90});
  // Shows that the stack really travelled. Had the plate stayed, the equal poses below would prove
  // nothing.
  EXPECT_GT(glm::distance(Content("Cupcake").Position(), before), 1);
  EXPECT_EQ(poseOn("Plate2"), upper);
  EXPECT_EQ(poseOn("Cupcake"), cupcake);
}

// Where a room is full, things lie on one another.
TEST(Hands, WhatLiesOnAPileComesDownWhenThatIsGone) {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(60);
  const std::pair<const char*, std::function<void(Thing&)>> cases[] = {
      {"pulled away", [](Thing& book) { PullAway(&book); }},
      {"thrown away", [](Thing& book) {
         CoreServices::Get<IDestructionService>()->HandleStackDestruction(book.OwnObject());
         PackedGame::Frames(60);
       }}};
  for (const auto& [name, remove] : cases) {
    const std::vector<Ref<Thing>> pile = PileUp({0, 0, 0.3f});
    const float before = pile[1]->OwnObject().Position().y;
    // The things above must sink by more than 0.05, so the apple has to start high enough for
    // that.
    ASSERT_GT(before, 0.1f);
    remove(*pile[0]);
    game.Frames(60);
    // Both are measured against the apple's old height: if it lay at 0.2, apple and pear must each
    // end below 0.15. The pear started higher still, so it cannot pass by staying on an apple that
    // did not move.
    for (const size_t upper : {1, 2}) {
      EXPECT_LT(pile[upper]->OwnObject().Position().y, before - 0.05f) << name;
      EXPECT_EQ(FaultOf(*pile[upper], 0), "") << name;
      CoreServices::Get<IDestructionService>()->HandleStackDestruction(pile[upper]->OwnObject());
    }
    // The spot has to be empty before the next case piles up there. The books may already be gone,
    // hence the check.
    if (pile[0]) CoreServices::Get<IDestructionService>()->HandleStackDestruction(pile[0]->OwnObject());
    game.Frames(5);
  }
}

TEST(Hands, APileComesDownWhileAnotherFingerHoldsItsTopStill) {
  // Carry numbers its fingers from 1, so 9 keeps the holding finger apart from the one that pulls
  // the books away.
  constexpr int Finger = 9, HeldFor = 42;  // frames
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(60);
  const std::vector<Ref<Thing>> pile = PileUp({0, 0, 0.3f});
  const float before = pile[1]->OwnObject().Position().y;
  Input::Feed({.Is = DeviceEvent::TouchBegan, .Position = FindGrip(*pile[2]).value(), .Finger = Finger});
  game.Frames(HeldFor);
  // Still over the place it was taken from, so the pile loses its lowest while its top is held
  // right above it.
  ASSERT_TRUE(pile[2]->IsOverItsPlace());
  PullAway(pile[0]);
  EXPECT_TRUE(pile[2]->IsDragging());
  EXPECT_LT(pile[1]->OwnObject().Position().y, before - 0.05f);
}

// The lowest may fall asleep first, and wake last.
TEST(Hands, APileStaysWhileTheViewIsElsewhere) {
  constexpr float Near = 3, Far = 9.6f, Step = 0.02f;  // there the pile wakes, and there it is put away
  PackedGame game({.StartScene = "DormRoom"});
  // A reference into the dolly, so each assignment below moves the view itself.
  float& view = Scenes::FindAll<TrackedDolly>()[0]->Position;
  view = 0;
  game.Frames(60);
  std::vector<std::pair<Ref<ObjectProxy>, Vec3>> things;
  for (const Vec3& place : {Vec3(-8.45f, 0, 0.17f), Vec3(-7.63f, 0, 0.255f)})
    for (const Ref<Thing>& thing : PileUp(place)) {
      // The proxies are kept, not the things, since the things are unloaded on the way and the
      // proxy can still tell the pose.
      things.emplace_back(thing->GetAbove<ObjectProxy>(), thing->OwnObject().Position());
      CoreServices::Get<ITheatreService>()->TryGetLayerByID("Props")->Add(*things.back().first);
    }
  // At 0.02 a frame, the way from 3 to 9.6 takes about 330 frames. Going slowly lets the things of
  // a pile fall asleep and wake in different frames.
  for (view = Near; view < Far; view += Step) game.Frames(1);
  // Without this the view might not have gone far enough, and the places would match because
  // nothing had been put away.
  for (const auto& [thing, place] : things) EXPECT_FALSE(thing->IsLoaded());
  for (; view > Near; view -= Step) game.Frames(1);
  view = 0;
  game.Frames(60);
  for (const auto& [thing, place] : things)
    EXPECT_LT(glm::distance(thing->GetPose().Position, place), 0.01f) << thing->Name();
}

TEST(Hands, APileKnowsAfterAVisitElsewhereWhatItLiesOn) {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(60);
  const std::vector<Ref<Thing>> pile = PileUp({0, 0, 0.3f});
  // The pile is switched off and on again from the lowest up, with frames after each round.
  // Pulling the books away then shows whether the upper two still react to losing what they lie
  // on.
  for (const bool isActive : {false, true}) {
    for (const Ref<Thing>& thing : pile) thing->OwnObject().SetActive(isActive);
    game.Frames(10);
  }
  PullAway(pile[0]);
  game.Frames(60);
  for (const size_t upper : {1, 2}) EXPECT_EQ(FaultOf(*pile[upper], 0), "");
}

// The box around a thing that stands askew reaches into its neighbour.
TEST(Hands, WhatLiesOnAPileCloseToAnotherThingStaysWhenTheRoomOpens) {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(60);
  const auto put = [](const char* name, Vec3 place, float turn) {
    SceneObject& thing = PackedGame::Put(name, place);
    thing.SetRotation(glm::angleAxis(glm::radians(turn), Vec3(0, 1, 0)));
    return thing.GetComponent<Thing>();
  };
  const Ref<Thing> books = put("props/books/book_pile", {0, 0, 0.3f}, 0);
  const float top = books->Shape()->WorldBounds().Max().y;
  const Ref<Thing> robot = put("props/toys/toy_robot", {0.21f, 0, 0.51f}, 45);
  const Ref<Thing> duck = put("props/toys/pull_duck", {0, top, 0.3f}, 45);
  game.Frames(5);
  // The two premises of the case: the shapes need no separation, yet the duck's box, made 0.01
  // smaller on each side, still meets the robot. A square turned by 45 degrees has a box about
  // 1.41 times as wide. Settling by that box would push the duck off its books.
  ASSERT_FALSE(Separation(*duck->Shape(), *robot->Shape()));
  const Bounds box = duck->Shape()->WorldBounds();
  std::array<Ref<Collider>, 16> met;
  ASSERT_THAT(Physics::OverlapBox({box.Center, box.Extents - 0.01f, {}}, met, {.Layers = Touchable}),
              Contains(robot->Shape()));
  const Vec3 before = duck->OwnObject().Position();
  duck->Settle();
  EXPECT_LT(glm::distance(duck->OwnObject().Position(), before), 0.01f);
}

TEST(Hands, ADollIsHeldBeforeWhatHangsFromTheCeiling) {
  constexpr int Steps = 20;
  PackedGame game({.StartScene = "DormRoom"});
  game.Frames(60);
  const Thing& doll = *Content("Osiria").GetComponent<Thing>();
  const Bounds ball = Content("MirrorBall").GetComponent<Collider>()->WorldBounds();
  // The finger ends on a point 0.5 below the middle of the ball, so the doll is drawn across what
  // hangs there. It is not let go, as the check is about the held doll.
  const Vec2 from = FindGrip(doll).value(), to = Camera::Main()->WorldToScreen(ball.Center - Vec3(0, 0.5f, 0));
  Input::Feed({.Is = DeviceEvent::TouchBegan, .Position = from, .Finger = 1});
  for (int step = 1; step <= Steps; ++step) {
    Input::Feed({.Is = DeviceEvent::TouchMoved, .Position = glm::mix(from, to, float(step) / Steps), .Finger = 1});
    game.Frames(1);
  }
  game.Frames(Steps);
  EXPECT_TRUE(doll.IsDragging());
  // The camera looks from lower z, so the farthest point of the doll must lie nearer than the
  // nearest point of the ball.
  EXPECT_LT(doll.Shape()->WorldBounds().Max().z, ball.Min().z);
}

TEST(Hands, FoodOverAnOpenPresentGoesInAlsoBeforeADoll) {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(60);
  const SceneObject& doll = Content("Stonar");
  // A lower z is nearer to the camera, so the present stands in front of the doll, and a finger
  // over it points at the doll as well.
  SceneObject& present = PackedGame::Put("props/household/present", doll.Position() - Vec3(0, 0, 0.45f));
  const auto lid = present.GetComponent<PointerTrigger>();
  lid->Clicked(lid, nullptr);
  game.Frames(60);
  const Vec3 catching = present.Find("Spring/Catch")->GetComponent<Collider>()->WorldBounds().Center;
  const Ref<Thing> apple =
      PackedGame::Put("props/fruit/apple", doll.Position() + Vec3(0.6f, 0, -0.4f)).GetComponent<Thing>();
  std::vector<Carried> all{{apple, FindGrip(*apple).value(), Camera::Main()->WorldToScreen(catching)}};
  Carry(all);
  // A doll may eat food out of the hand, which would leave this empty.
  ASSERT_TRUE(apple);
  // IsBelow asks about the hierarchy, not about height: the apple must have become part of the
  // present.
  EXPECT_TRUE(apple->OwnObject().IsBelow(present)) << GetRelativePath(apple->OwnObject());
}

// The picture comes a little early or late; a finger that moves evenly moves the thing in each of them.
TEST(Hands, AHeldThingNeverStutters) {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(60);
  SceneObject& duck = Content("PullDuck");
  for (const Ref<Thing>& thing : Scenes::FindAll<Thing>())  // it would go around them
    if (&thing->OwnObject() != &duck) thing->OwnObject().SetActive(false);
  PackedGame::Frames(1);
  const Vec2 grip = *FindGrip(*duck.GetComponent<Thing>());
  std::mt19937 chance(1);
  const auto next = [&](DeviceEvent::Kind kind, float way) {
    Input::Feed({.Is = kind, .Position = grip + Vec2(way, 0), .Finger = 1});
    // The frame lasts 15.667 to 17.667 milliseconds, given in seconds: a remainder of 500 makes
    // 16.667 + 0.5 - 1 = 16.167. The loop is run directly because the length of the frame is what
    // varies here.
    FrameLoop::RunFrame((16.667f + float(chance() % 2001) / 1000 - 1) / 1000);
  };
  next(DeviceEvent::TouchBegan, 0);
  constexpr int Caught = 30;  // by then it has made up for the way that might have been a tap
  for (int frame = 1; frame < Caught; ++frame) next(DeviceEvent::TouchMoved, float(frame) * 4);
  for (int frame = Caught; frame < Caught + 30; ++frame) {
    const float before = duck.Position().x;
    next(DeviceEvent::TouchMoved, float(frame) * 4);
    // The finger moves 4 a frame. The range of 0.0075 to 0.0275 allows for uneven frames but
    // catches a frame in which the duck stands still, or one with a double step of 0.035.
    EXPECT_NEAR(duck.Position().x - before, 0.0175f, 0.01f) << "in frame " << frame;
  }
}

namespace {
// What is told of a thing, on the bus and by its own events.
struct Reporter : Object {
  // One word and a space for each piece of news: lower case from the thing and its attachment,
  // capitalised from the bus. The order of the words is the order in which the handlers were
  // called.
  std::string Told;
  explicit Reporter(Thing& thing) : _thing(thing.OwnObject()) {
    GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &Reporter::OnBus);
    // Generic, because the events differ in type. The text is kept as a pointer, so it has to be a
    // literal or live as long.
    const auto listen = [this](auto& event, const char* news) { event.Add(this, [=, this] { Told += news; }); };
    listen(thing.DragStarted, "drag ");
    listen(thing.DragEnded, "end ");
    listen(thing.DropStarted, "drop ");
    listen(thing.DropEnded, "rest ");
    const auto attachment = thing.GetComponent<IAttachment>();
    listen(attachment->Detached, "off ");
    listen(attachment->Attached, "on ");
  }
  ~Reporter() override { GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this, &Reporter::OnBus); }
  void OnBus(const DragAndDropGameEvent& event) {
    // Indexed by the number of the status, so the order must match the enumeration, and a new
    // status needs its name here.
    static constexpr const char* Names[] = {"?", "DragStart", "DragEnd", "DropStart", "DropEnd", "Tapped"};
    if (event.SceneObjectDragged == _thing) Told += std::string(Names[int(event.Status)]) + " ";
  }
  Ref<SceneObject> _thing;
};
}  // namespace

TEST(Hands, TheStepsOfADragKeepTheirOrder) {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(30);
  Scenes::FindAll<TrackedDolly>()[0]->Position = 0;
  game.Frames(60);
  const auto middle = [&](const char* path) {
    return Vec2(Camera::Main()->WorldToScreen(Content(path).GetComponent<Collider>()->WorldBounds().Center));
  };
  // The rows share one game, so their order counts. The banana is attached until "placed" takes it
  // off, which is why the cancelled rows after it tell no "off". The binned row comes last for the
  // banana, as it ends without "rest". An empty To means a tap.
  struct {
    const char *Case, *Thing;
    Vec2 To;
    const char* Told;
  } const cases[] = {
      {"tapped", "Banana", {}, "Tapped "},
      {"placed", "Banana", {560, 90}, "off drag DragStart end DragEnd drop DropStart rest DropEnd "},
      {"hung", "GreenTowel", middle("TowelRail") + Vec2(0, 15),
       "off drag DragStart on end DragEnd drop DropStart rest DropEnd "},
      {"cancelled", "Banana", {560, 120}, "drag DragStart end DragEnd drop DropStart rest DropEnd "},
      {"cancelled over a bin", "Banana", middle("KitchenBin"),
       "drag DragStart end DragEnd drop DropStart rest DropEnd "},
      {"binned", "Banana", middle("KitchenBin"), "drag DragStart end DragEnd drop DropStart "},
  };
  for (const auto& one : cases) {
    Thing& thing = *Content(one.Thing).GetComponent<Thing>();
    Reporter reporter(thing);
    const Vec2 grip = *FindGrip(thing);
    if (one.To == Vec2()) {
      Input::Feed({.Is = DeviceEvent::TouchBegan, .Position = grip, .Finger = 1});
      game.Frames(2);
      // Two frames after the touch and on the same point, too short and too still for a drag.
      Input::Feed({.Is = DeviceEvent::TouchEnded, .Position = grip, .Finger = 1});
      game.Frames(10);
    } else {
      std::vector<Carried> all{{&thing, grip, one.To}};
      const bool isCancelled = std::string_view(one.Case).starts_with("cancelled");
      Carry(all, isCancelled ? DeviceEvent::TouchCanceled : DeviceEvent::TouchEnded);
    }
    EXPECT_EQ(reporter.Told, one.Told) << one.Case;
  }
}

// Out of a tray by a finger, then by a tap.
TEST(Hands, WhatComesFromATrayIsToldInTheSameOrder) {
  PackedGame game({.StartScene = "MainFloor"});
  game.Frames(30);
  game.Tap("Props tray");
  game.Frames(60);
  const CanvasRect& tile = *game.Find("Props/Tray/Window/TileRow")->Child(0).GetComponent<CanvasRect>();
  const Vec2 grip = PackedGame::PlaceOf(tile).Center();
  for (const bool isTapped : {false, true}) {
    std::string told;
    std::unique_ptr<Reporter> reporter;
    Object listener;
    // The thing does not exist before the drag begins, so the reporter is made at the first news
    // of it on the bus. That first event is noted as "new" or "old" instead of by its status, so
    // no DragStart appears in the expected text.
    GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(&listener, [&](const DragAndDropGameEvent& event) {
      Thing& thing = *event.SceneObjectDragged->GetComponent<Thing>();
      if (!reporter) {
        told = event.CreatedFromTray ? "new " : "old ";
        reporter = std::make_unique<Reporter>(thing);
        thing.DroppedFromTray.Add(reporter.get(), [&] { reporter->Told += "new "; });
      }
    });
    const auto feed = [&](DeviceEvent::Kind kind, float height) {
      Input::Feed({.Is = kind, .Position = grip + Vec2(0, height), .Finger = 1});
      PackedGame::Frames(isTapped ? 2 : 10);
    };
    feed(DeviceEvent::TouchBegan, 0);
    // Eight steps of 40 end at 320, where the finger lifts. A tap skips them and lifts where it
    // began.
    for (int step = 1; step <= 8 && !isTapped; ++step) feed(DeviceEvent::TouchMoved, 40 * float(step));
    feed(DeviceEvent::TouchEnded, isTapped ? 0 : 320);
    PackedGame::Frames(60);
    ASSERT_TRUE(reporter);
    // The second "new" comes from DroppedFromTray and has to fall between the thing's own "rest"
    // and the DropEnd on the bus. Whatever is told after that is left open.
    EXPECT_THAT(told + reporter->Told, StartsWith("new end DragEnd drop DropStart rest new DropEnd ")) << isTapped;
    // Column 1 of the matrix is the thing's own upward axis. Without scaling, 0.9999 allows a tilt
    // of about 0.8 degrees.
    EXPECT_GT(reporter->_thing->ToWorld()[1].y, 0.9999f) << "it stands upright";
  }
}
