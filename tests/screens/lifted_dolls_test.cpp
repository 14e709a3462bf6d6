// Wherever a doll rests, a finger lifts it by head, belly and feet, and puts it back. One doll for each kind of place;
// with EVERYTHING=1 all eight, and with PICTURES=folder a picture of each there.
#include <gmock/gmock.h>

#include "animation/camera_rig.h"
#include "data/files.h"
#include "data/picture.h"
#include "game/core/services/core_services.h"
#include "game/scene/destruction/destruction_service.h"
#include "input/input.h"
#include "render/renderer.h"
#include "scene/scenes.h"
#include "tests/screens/lying.h"
#include "tests/screens/packed_game.h"

using ::testing::IsEmpty;

namespace {
// Floor is the scene to start and View where the dolly is put. Spot is looked for only inside the
// furniture, so Bed and Nest can both have a Berth.
struct DollsPlace {
  const char *Name, *Floor, *Furniture;
  float View;
  const char *Spot, *Guest;  // the part of it that takes dolls, and who comes
};

// Gives the collider's own object, not the parent that bears the name; empty if there is none, so
// the caller has to check.
Ref<SceneObject> Furniture(const DollsPlace& place) {
  for (const Ref<Collider>& collider : Scenes::FindAll<Collider>())
    if (const Ref<SceneObject> holder = collider->OwnObject().Parent(); holder && holder->Name() == place.Furniture)
      return collider->OwnObject();
  return {};
}

Ref<SceneObject> Part(const SceneObject& doll, const std::string& name) {
  for (const Ref<SceneObject>& child : doll.Children()) {
    if (child->Name() == name) return child;
    if (const Ref<SceneObject> part = Part(*child, name)) return part;
  }
  return {};
}

// One frame for each event, so the game meets them one by one; the same finger number makes them
// one gesture.
void Feed(DeviceEvent::Kind kind, Vec2 place) {
  Input::Feed({.Is = kind, .Position = place, .Finger = 1});
  PackedGame::Frames(1);
}
// Starts at step 1 because the finger is already at `from`, and ends exactly at `to`, as 15 / 15
// is 1. A way of 50 takes about 3.3 a frame. The finger then rests, still down, for 12 frames.
void Move(Vec2 from, Vec2 to, int steps = 15) {
  for (int step = 1; step <= steps; ++step)
    Feed(DeviceEvent::TouchMoved, glm::mix(from, to, float(step) / float(steps)));
  PackedGame::Frames(12);
}

// Where a child sees that part of it; none: another toy stands before it.
std::optional<Vec2> FindTouch(const Thing& doll, const SceneObject& part) {
  constexpr float Aside = 0.06f;
  const Ref<Collider> shape = part.GetComponent<Collider>();
  const Vec3 middle = shape ? shape->WorldBounds().Center : part.Position();
  for (const Vec3& way : {Vec3(), Vec3(-Aside, 0, 0), Vec3(Aside, 0, 0), Vec3(0, Aside, 0), Vec3(0, -Aside, 0)}) {
    const Vec2 place = Camera::Main()->WorldToScreen(middle + way);
    const RayHit hit = Physics::Raycast(Camera::Main()->ScreenRay(place), {Touchable, Triggers::Skip});
    const Ref<Thing> met = hit ? hit.Hit->GetAbove<Thing>() : nullptr;
    // Only another thing in front rules a point out; a ray that meets nothing, or something that
    // belongs to no thing, is accepted.
    if (!met || met.Get() == &doll) return place;
  }
  return {};
}

struct LiftedDolls : testing::TestWithParam<DollsPlace> {
  void Portray(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    if (!folder) return;
    Camera& eye = *Camera::Main();
    const auto before = eye.Target();
    eye.SetTarget(RenderTexture::Make({.Width = 1280, .Height = 720, .DepthBits = 24, .Samples = 4}));
    eye.Render();
    Files::Write(std::string(folder) + '/' + name + ".png", EncodePicture(eye.Target()->Pixels(), PictureFormat::Png));
    // Without this the camera would go on drawing into the picture's target.
    eye.SetTarget(before);
  }
};
}  // namespace

TEST_P(LiftedDolls, ComeAlongByHeadBellyAndFeet) {
  const DollsPlace& place = GetParam();
  PackedGame game({.StartScene = place.Floor});
  game.Frames(30);
  // Comes before any touch is worked out, as places on the screen depend on where the camera
  // stands.
  Scenes::FindAll<TrackedDolly>()[0]->Position = place.View;
  game.Frames(30);
  // Dolls that are already on this floor could take the spot or stand before it.
  for (const Ref<Thing>& thing : Scenes::FindAll<Thing>())
    if (HasTag(thing->OwnObject(), CharacterTags::Character))
      CoreServices::Get<IDestructionService>()->HandleDestruction(thing->OwnObject(), true);
  game.Frames(5);
  const Ref<SceneObject> furniture = Furniture(place);
  ASSERT_TRUE(furniture);
  const Ref<SceneObject> spot = Part(*furniture, place.Spot);
  ASSERT_TRUE(spot);
  const std::vector<std::string> all = {"velvetine", "boltessa", "howlina", "tidelle",
                                        "osiria",    "glacia",   "stonar",  "fangor"};
  // What counts is whether the variable is set, not its value: EVERYTHING=0 also brings all eight.
  for (const std::string& name : std::getenv("EVERYTHING") ? all : std::vector{std::string(place.Guest)}) {
    SceneObject& doll = PackedGame::Put("dolls/" + name + "/" + name, {furniture->Position().x + 0.1f, 0, 0.2f});
    doll.Parent()->SetRotation(FromAngles({0, 180, 0}));
    game.Frames(30);
    Thing& thing = *doll.GetComponent<Thing>();
    // Being held is not enough: the anchor must belong to this furniture, or a doll on another
    // seat would pass.
    const auto isThere = [&] {
      const Ref<IAnchor> holder = HolderOf(doll);
      return holder && holder->Root()->IsBelow(*furniture);
    };
    const auto support = [&] {
      const Ref<SceneObject> below = SupportOf(doll);
      return below ? below->Name() : "the floor";
    };
    // Drags the doll from a point where a finger can take it to 0.3 above the middle of the spot,
    // lets go and waits before judging. Without a grip it fails and touches nothing.
    const auto sit = [&] {
      const std::optional<Vec2> grip = FindGrip(thing);
      if (!grip) return false;
      const Vec2 to =
          Camera::Main()->WorldToScreen(spot->GetComponent<Collider>()->WorldBounds().Center + Vec3(0, 0.3f, 0));
      Feed(DeviceEvent::TouchBegan, *grip);
      Move(*grip, to);
      Feed(DeviceEvent::TouchEnded, to);
      game.Frames(60);
      return isThere();
    };
    EXPECT_TRUE(sit()) << name << " is on " << support();
    Portray(std::string(place.Name) + '_' + name);
    int lifts = 0;
    for (const char* part : {"HeadTouch", "Spine_02_skn", "Foot_L_skn", "Foot_R_skn"}) {
      // A doll that came down elsewhere after the last part is first set back, so that one failure
      // does not spoil the parts that follow.
      if (!isThere() && !sit()) {
        ADD_FAILURE() << name << " cannot go there again";
        break;
      }
      const Ref<SceneObject> bone = Part(doll, part);
      ASSERT_TRUE(bone) << part;
      const std::optional<Vec2> seen = FindTouch(thing, *bone);
      if (!seen) continue;
      ++lifts;
      const Vec2 touch = *seen;
      Feed(DeviceEvent::TouchBegan, touch);
      Move(touch, touch + Vec2(0, 50));
      EXPECT_TRUE(thing.IsDragging()) << name << " by " << part << " at " << touch.x << ' ' << touch.y;
      Move(touch + Vec2(0, 50), touch);
      Feed(DeviceEvent::TouchEnded, touch);
      game.Frames(60);
      EXPECT_TRUE(isThere()) << name << " by " << part << " comes down on " << support();
    }
    // Parts hidden by other toys were passed over and not counted. One of the four may be hidden:
    // three lifts pass, two fail.
    EXPECT_GE(lifts, 3) << name;
    // Makes the spot free for the next guest; `doll` and `thing` must not be used after this.
    CoreServices::Get<IDestructionService>()->HandleDestruction(doll, true);
    game.Frames(5);
  }
  EXPECT_THAT(game.Errors, IsEmpty());
}

// The function at the end turns each Name into the suffix of its test, so names have to be unique
// and without spaces.
INSTANTIATE_TEST_SUITE_P(Places, LiftedDolls,
                         testing::Values(DollsPlace{"Bed", "DormRoom", "HeartBed", 3.6f, "Berth", "howlina"},
                                         DollsPlace{"Nest", "DormRoom", "NestBed", 0, "Berth", "velvetine"},
                                         DollsPlace{"Catwalk", "DormRoom", "Catwalk", 7.6f, "Top", "osiria"},
                                         DollsPlace{"Sofa", "MainFloor", "Sofa", 7.2f, "LeftSeat", "boltessa"},
                                         DollsPlace{"Fridge", "MainFloor", "Fridge", 0, "Seat", "stonar"},
                                         DollsPlace{"Table", "MainFloor", "DiningTable", 0, "Top", "tidelle"}),
                         [](const auto& place) { return std::string(place.param.Name); });
