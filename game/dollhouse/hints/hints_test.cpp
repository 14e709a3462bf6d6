// Hints: which ones show while something is held.
#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/dollhouse/hints/hint.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/registry/registry_service.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// Shared by the hints of all tests, so the fixture clears it before each.
std::vector<std::string> s_shown;  // in the order in which they began
}  // namespace

// Fits whatever is not called as it is itself.
class NamedHint : public IHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override { return held.Name() != _name; }
  void DisplayHint() override { s_shown.push_back(_name); }
  void RefreshHint() override {}
  // Erases by name, so two things with one name could not be told apart.
  void StopHint() override { std::erase(s_shown, _name); }

 private:
  std::string _name;
};
TYPE(NamedHint, "Test.Hints.NamedHint") { type.Field("Name", &NamedHint::_name); }

namespace {
// A room with a camera, a service with default values and a ladle that is not held until Tell says
// so.
struct HintsTest : testing::Test {
  GameRun Game;
  SceneObject& Held = SceneObject::Create("Ladle");
  Ref<SceneObject> Service;

  HintsTest() {
    s_shown.clear();
    SceneObject& eye = SceneObject::Create("Eye");
    eye.AddComponent<Camera>();
    eye.SetPosition({0, 0, -10});
    CoreServices::Own<IRegistryService>(std::make_unique<RegistryService>()).Add("StageCamera", eye);
    Service = PutObject("Hints", R"({ "components": { "GlobalHintService": {} } })");
  }
  // The hint gets the name of its object, so the lists below read as the things in the room. The
  // tag is what the service searches by.
  static SceneObject& Put(const std::string& name, Vec3 place) {
    SceneObject& object = PutObject(name, R"({ "components": { "CompositeObject": {},
        "HintBehaviour": { "InnerHint": { "type": "NamedHint", "Name": ")" +
                                              name + R"(" } },
        "ComponentTag": { "Component": "HintBehaviour", "Tag": "GlobalHint" } } })");
    object.SetPosition(place);
    return object;
  }
  void Tell(DragAndDropStatus status) {
    GameEventDispatcher::DispatchEvent(DragAndDropGameEvent{.SceneObjectDragged = Held, .Status = status});
    // The event only notes what is held; signs are chosen in the late update of a frame.
    GameRun::Frames(1);
  }
};
}  // namespace

TEST_F(HintsTest, TheNearestFiveShowWhileAThingIsHeldAndNoDropIsShown) {
  // Put in mixed order, so that the result shows sorting by distance and not the order of
  // creation.
  for (const int x : {7, 1, 3, 5, 2, 6, 4}) Put(std::to_string(x), {1.2f * float(x), 0, 0});
  GameRun::Frames(2);
  EXPECT_THAT(s_shown, IsEmpty());
  Tell(DragAndDropStatus::DragStart);
  EXPECT_THAT(s_shown, ElementsAre("1", "2", "3", "4", "5"));
  Held.SetPosition({9, 0, 0});
  GameRun::Frames(1);
  // From 9 the nearest are 7, 6, 5, 4 and 3. Those shown before stay and new ones go to the end of
  // the list, so the order is left open.
  EXPECT_THAT(s_shown, testing::UnorderedElementsAre("3", "4", "5", "6", "7"));

  StageServices::SetHintsEnabled(false);
  // No frame has passed: disabling the service stops its signs at once.
  EXPECT_THAT(s_shown, IsEmpty());
  StageServices::SetHintsEnabled(true);
  // The ladle was noted as held before, so the signs return without another DragStart.
  GameRun::Frames(1);
  EXPECT_EQ(s_shown.size(), 5u);
  Tell(DragAndDropStatus::DragEnd);
  EXPECT_THAT(s_shown, IsEmpty());
}

TEST_F(HintsTest, TwoHandsShareWhatMayBeShownAtOnce) {
  // Otherwise the service of the fixture would show its five signs too.
  DestroyNow(*Service);
  PutObject("Hints", R"({ "components": { "GlobalHintService": { "MaxHintsAtOnce": 3 } } })");
  for (const int x : {1, 2, 3, 4, 5}) Put(std::to_string(x), {1.2f * float(x), 0, 0});
  SceneObject& cup = SceneObject::Create("Cup");
  cup.SetPosition({7, 0, 0});
  GameEventDispatcher::DispatchEvent(
      DragAndDropGameEvent{.SceneObjectDragged = cup, .Status = DragAndDropStatus::DragStart});
  GameRun::Frames(1);
  // One hand may have all three: (3 + 1 - 1) / 1. The cup at 7 is nearest to 6, 4.8 and 3.6.
  EXPECT_THAT(s_shown, ElementsAre("5", "4", "3"));
  Tell(DragAndDropStatus::DragStart);
  // The cup was taken first and now gets (3 + 2 - 1) / 2 = 2 signs; the one left goes to the
  // ladle, whose nearest is 1.
  EXPECT_THAT(s_shown, ElementsAre("5", "4", "1"));
  Tell(DragAndDropStatus::DragEnd);
  EXPECT_THAT(s_shown, ElementsAre("5", "4", "3"));
}

TEST_F(HintsTest, NoThingHintsAtItselfNorAtWhatNobodySees) {
  // A part of the held ladle, so HintBehaviour refuses it before its inner hint is asked.
  Put("Handle", {}).SetParent(Held, Keep::World);
  // Not a part of it, only of the same name, which NamedHint refuses.
  Put("Ladle", {1, 0, 0});
  // Beyond the default radius of 15.
  Put("FarAside", {90, 0, 0});
  Put("Hidden", {-1, 0, 0});
  SceneObject& door = SceneObject::Create("Door");
  // The line from the camera meets only this layer. It passes the door's depth at x = -0.9 on its
  // way to what is hidden.
  door.SetLayer(HouseLayers::Touchable);
  door.SetPosition({-1, 0, -1});
  door.AddComponent<BoxCollider>();
  Put("Bowl", {0, 2, 0});
  Tell(DragAndDropStatus::DragStart);
  EXPECT_THAT(s_shown, ElementsAre("Bowl"));
  DestroyNow(Ref<Object>(door));
  GameRun::Frames(1);
  // Hidden is nearer than the bowl but comes second, since the list keeps the order in which signs
  // began.
  EXPECT_THAT(s_shown, ElementsAre("Bowl", "Hidden"));
}

TEST_F(HintsTest, SignsCoverNoFaceNorEachOther) {
  Put("Near", {0.5f, 0, 0});
  // Farther from the ladle than Near, so Near is chosen first and takes the room.
  Put("Beside", {0.8f, 0, 0});
  Put("BehindDoll", {4, 0, 0});
  SceneObject& face = PutObject("Face", R"({ "components": { "BoxCollider": { "Size": [0.5, 0.5, 0.01] },
      "ComponentTag": { "Component": "BoxCollider", "Tag": "NoHints" } } })");
  // A sign reaches farther up from its place than down, so a face a little above is still covered.
  face.SetPosition({4, 0.6f, -1});
  Tell(DragAndDropStatus::DragStart);
  EXPECT_THAT(s_shown, ElementsAre("Near"));
  face.SetPosition({4, 3, -1});
  GameRun::Frames(1);
  // The face is now above the sign's reach. Beside stays away, since Near has not moved.
  EXPECT_THAT(s_shown, ElementsAre("Near", "BehindDoll"));
}

// A cake on a plate in a paw.
TEST_F(HintsTest, NothingPointsAtWhatAHandHolds) {
  // Each thing can be held and can hold another one on its Top.
  const auto put = [](const std::string& name, Vec3 place) -> SceneObject& {
    SceneObject& thing = PutObject(name, R"({ "components": { "CompositeObject": {}, "Attachment": {},
        "HintBehaviour": { "InnerHint": { "type": "NamedHint", "Name": ")" +
                                             name + R"(" } },
        "ComponentTag": { "Component": "HintBehaviour", "Tag": "GlobalHint" } },
        "children": { "Top": { "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } } } })");
    thing.SetPosition(place);
    return thing;
  };
  const auto attach = [](SceneObject& thing, SceneObject& place) {
    place.GetComponent<IAnchor>()->AddAttachment(*thing.GetComponent<IAttachment>());
  };
  // The two wires belong together: what the first switches off when a thing is taken, the second
  // switches on when it goes.
  SceneObject& hand = PutObject("Hand", R"({ "components": {
      "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } }, "AttachedHintsDisabler": {} },
      "wire": [ { "on": "Anchor.AttachmentAdded", "call": "AttachedHintsDisabler.SetAttachmentHintsDisabled" },
                { "on": "Anchor.AttachmentRemoved", "call": "AttachedHintsDisabler.SetAttachmentHintsEnabled" } ] })");
  SceneObject &plate = put("Plate", {2, 0, 0}), &cake = put("Cake", {-2, 0, 0});
  // The cake goes on first, so the hand hears only of the plate and must find the cake through it.
  attach(cake, *plate.Find("Top"));
  attach(plate, hand);
  Tell(DragAndDropStatus::DragStart);
  EXPECT_THAT(s_shown, IsEmpty());
  // The cake is still on the plate here, so both are switched on again. Had it been taken off
  // first, the hand's event would no longer reach it.
  hand.GetComponent<IAnchor>()->RemoveAttachment(*plate.GetComponent<IAttachment>());
  cake.GetComponent<IAttachment>()->CurrentAnchor()->RemoveAttachment(*cake.GetComponent<IAttachment>());
  // Sets the cake apart from the plate, as two signs in one spot have room for one only.
  cake.SetPosition({-2, 0, 0});
  GameRun::Frames(1);
  EXPECT_THAT(s_shown, testing::UnorderedElementsAre("Plate", "Cake"));
}
