// Who may stand where: what a surface takes, what a held thing is put behind, which way furniture turns, which places
// are taken already, and who is asked first.
#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/drag_targets.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/rotation/rotator.h"
#include "game/interaction/solvers/anchoring_solver.h"
#include "game/interaction/solvers/floor_placement.h"
#include "game/interaction/solvers/hover_solver.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/solvers/stacking_solver.h"
#include "game/interaction/surfaces/surface.h"
#include "object/type.h"
#include "physics/body.h"
#include "physics/collider.h"
#include "physics/physics_raycaster.h"
#include "render/camera.h"
#include "render/screen.h"

namespace {
struct Placing : testing::Test {
  GameRun Game;
  static SceneObject& PutAt(Vec3 place, const std::string& text) {
    SceneObject& object = PutObject("Thing", text);
    object.SetPosition(place);
    return object;
  }
};

class PotFiller : public HoverSolver {
  bool CanActOn(SceneObject& target) override { return bool(target.Find("Pot")); }
  bool Act(SceneObject&) override { return false; }
};
}  // namespace

TYPE(PotFiller, "Test.Placing.PotFiller") { type.Base<HoverSolver>(); }

TEST_F(Placing, OnASurfaceTheStricterOfItAndTheThingCounts) {
  constexpr const char *Box = R"("BoxCollider": { "Size": [0.4, 0.4, 0.4], "Center": [0, 0.2, 0] })",
                       *Ball = R"("SphereCollider": { "Radius": 0.2 })";
  const struct {
    const char *Case, *Shape;
    Vec3 Place;
    bool Fits[3];  // Center, AxisX, Corners
  } cases[] = {{"in the middle", Box, {}, {true, true, true}},
               {"over a side", Box, {0.4f, 0, 0}, {true, false, false}},
               {"over the front", Box, {0, 0, -0.4f}, {true, true, false}},
               {"beside it", Box, {0.6f, 0, 0}, {false, false, false}},
               {"without corners", Ball, {}, {true, false, false}}};
  for (const char* own : {"Center", "AxisX", "Corners"}) {
    const auto table = PutAt({}, R"({ "components": { "BoxCollider": { "IsTrigger": true, "Size": [1, 0.01, 1] },
                                 "Surface": { "ValidationMode": ")" +
                                     std::string(own) + R"(" } } })")
                           .GetComponent<ISurface>();
    const int strictness = own[0] == 'A' ? 1 : own[1] == 'o' ? 2 : 0;
    for (const auto& one : cases) {
      const SceneObject& thing = PutAt(one.Place, "{ \"components\": { " + std::string(one.Shape) + " } }");
      for (int asked = 0; asked < 3; ++asked)
        EXPECT_EQ(table->CanBePlaced(*thing.GetComponent<Collider>(), ValidationMode(asked)),
                  one.Fits[std::max(asked, strictness)])
            << one.Case << ", " << own << ", asked for " << asked;
    }
  }
  const auto roundTable = PutAt({}, R"({ "components": { "BoxCollider": { "IsTrigger": true, "Size": [1, 0.01, 1] },
                                                         "Surface": { "IsRound": true } } })")
                              .GetComponent<ISurface>();
  for (const float side : {0.3f, 0.4f}) {
    const SceneObject& cup = PutAt({side, 0, -side}, R"({ "components": { "BoxCollider": {} } })");
    EXPECT_EQ(roundTable->CanBePlaced(*cup.GetComponent<Collider>(), ValidationMode::Center), side < 0.35f);
  }
  SceneObject& chest = PutAt({}, R"({ "components": { "BoxCollider": { "Size": [1, 0.01, 1] },
                                                      "Surface": { "Headroom": 0.3 } } })");
  const auto drawer = chest.GetComponent<ISurface>();
  SceneObject& block =
      PutAt({0, 0.1f, 0}, R"({ "components": { "BoxCollider": { "Size": [1, 0.01, 1] }, "Surface": {} } })");
  block.SetParent(chest, Keep::World);
  for (const float height : {0.19f, 0.21f, 0.29f, 0.31f}) {
    SceneObject& jar = PutAt({}, R"({ "components": { "BoxCollider": {} } })");
    jar.GetComponent<BoxCollider>()->SetSize({0.1f, height, 0.1f});
    const Collider& shape = *jar.GetComponent<Collider>();
    EXPECT_EQ(drawer->CanBePlaced(shape, ValidationMode::Center), height < 0.3f);
    EXPECT_EQ(block.GetComponent<ISurface>()->CanBePlaced(shape, ValidationMode::Center), height < 0.2f);
  }
}

TEST_F(Placing, BehindADoorNothingReachesOverAnEdge) {
  PutAt({}, R"({ "layer": "Terrain", "components": { "BoxCollider": { "Size": [9, 0.1, 9] } } })");
  PutAt({0, 0.5f, 1}, R"({ "layer": "Surfaces", "components": {
      "BoxCollider": { "IsTrigger": true, "Size": [1, 0.01, 1] }, "Surface": { "IsShutIn": true, "Headroom": 0.5 } } })");
  PutAt({0.35f, 0.6f, 1}, R"({ "layer": "Touchable", "components": { "BoxCollider": { "Size": [0.2, 0.18, 0.9] } } })");
  const struct {
    const char* Case;
    Vec3 Asked, Size;
    std::optional<Vec2> Stands;  // x and z
  } cases[] = {{"in the middle", {-0.1f, 0, 1}, Vec3(0.2f), Vec2(-0.1f, 1)},
               {"over the front", {-0.1f, 0, 0.55f}, Vec3(0.2f), Vec2(-0.1f, 0.6f)},
               {"over a corner", {-0.49f, 0, 1.49f}, Vec3(0.2f), Vec2(-0.4f, 1.4f)},
               {"on a neighbour", {0.35f, 0, 1}, Vec3(0.2f, 0.4f, 0.2f), Vec2(0.12f, 1)},
               {"too deep", {-0.1f, 0, 1}, {0.2f, 0.2f, 1.1f}, {}},
               {"too tall", {-0.1f, 0, 1}, {0.2f, 0.6f, 0.2f}, {}}};
  for (const auto& one : cases) {
    SceneObject& thing = PutAt(one.Asked + Vec3(0, 1.2f, 0), R"({ "layer": "Touchable", "components": {
        "Body": { "IsKinematic": true }, "BoxCollider": {}, "DollhouseDragAndDroppable": { "SimulateStartTouch": false } } })");
    thing.GetComponent<BoxCollider>()->SetSize(one.Size);
    StackingSolver solver;
    solver.Initialize(thing, {});
    const SolverInput input{.Hit = Physics::Raycast({one.Asked + Vec3(0, 0.8f, 0), {0, -1, 0}}, {})};
    IPlacementSolver* const solvers[] = {&solver};
    const bool fits =
        (solver.IsCompatible(input) && solver.ValidateInteraction(input) && solver.ConfirmInteraction()) ||
        FloorPlacement().FindPlacement(thing, solvers);
    const auto target = thing.GetComponent<DollhouseDragAndDroppable>()->DropTargetPosition;
    const bool isInside = fits && target->y > 0.4f;
    EXPECT_EQ(isInside, one.Stands.has_value()) << one.Case;
    if (isInside) {
      EXPECT_NEAR(target->x, one.Stands->x, 0.031f) << one.Case;
      EXPECT_NEAR(target->z, one.Stands->y, 0.031f) << one.Case;
    }
    DestroyNow(thing);
  }
}

TEST_F(Placing, WhoeverAsksWhyNotThereIsTold) {
  PutAt({0, 0.5f, -5}, R"({ "components": { "Camera": { "IsMain": true } } })");
  const Ref<Collider> floor = PutAt({0, -0.5f, 0}, R"({ "layer": "Terrain", "components": { "BoxCollider": {
      "Size": [9, 1, 9] } } })")
                                  .GetComponent<Collider>();
  PutAt({1, 0.3f, 1}, R"({ "layer": "Touchable", "components": { "BoxCollider": { "Size": [0.6, 0.6, 0.2] } } })");
  SceneObject& filled = PutAt({0, 0.1f, 1.5f}, R"({ "layer": "Touchable", "components": {
      "BoxCollider": { "Size": [0.2, 0.2, 0.2] } }, "children": { "Pot": {} } })");
  PutAt({-1, 0, 1}, R"({ "layer": "PlacementBlockers", "components": {
      "BoxCollider": { "IsTrigger": true, "Size": [0.5, 0.1, 0.5] }, "PlacementBlocker": {} } })");
  SceneObject::Create("Room").AddComponent<PlacementLockService>().LockArea(1, {{-2, 0, 1}, Vec3(0.3f)});
  PutAt({3, 1, 0}, R"({ "layer": "Walls", "components": { "BoxCollider": { "Size": [0.1, 2, 9] } } })");
  SceneObject& jug = PutAt({0, 1, 1}, R"({ "layer": "Touchable", "components": { "Body": { "IsKinematic": true },
      "SceneObjectTags": { "Tags": ["Prop"] }, "BoxCollider": { "Size": [0.3, 0.3, 0.3] },
      "DollhouseDragAndDroppable": { "SimulateStartTouch": false },
      "InteractionHandler": { "Uses": [{ "type": "PotFiller" }] } } })");
  const PlacingRules rules(jug);
  const auto whyNot = [&](Vec3 place) { return std::string(NameOf(rules.WhyNot({floor, place}, Occasion::LetGo))); };
  const struct {
    const char* Fault;
    Vec3 Place;
  } cases[] = {{"None", {0, 0, 1}},
               {"InTheWay", {1, 0, 1}},
               {"Hidden", {1, 0, 1.4f}},
               {"Refused", {-1, 0, 1}},
               {"StillComing", {-2, 0, 1}}};
  for (const auto& one : cases) EXPECT_EQ(whyNot(one.Place), one.Fault);
  EXPECT_EQ(rules.WhyNotFrom({2, 1, 1}, {4, 1, 1}, nullptr), Fault::OtherRoom);
  jug.GetComponent<InteractionHandler>()->UpdateInteractions({.Hit = {.Hit = filled.GetComponent<Collider>()}});
  EXPECT_EQ(whyNot({0, 0, 1}), "HidesTarget");
  EXPECT_EQ(whyNot({-0.6f, 0, 1}), "None");
}

TEST_F(Placing, UnderABoardALidNeedsRoomToo) {
  const Ref<Collider> floor = PutAt({0, -0.5f, 0}, R"({ "layer": "Terrain", "components": { "BoxCollider": {
      "Size": [9, 1, 9] } } })")
                                  .GetComponent<Collider>();
  PutAt({0, 0.3f, 1}, R"({ "layer": "Touchable", "components": { "BoxCollider": { "Size": [1, 0.02, 1] } } })");
  SceneObject& box = PutAt({0, 1, 1}, R"({ "components": {
      "Body": { "IsKinematic": true }, "BoxCollider": { "Size": [0.2, 0.2, 0.2] },
      "DollhouseDragAndDroppable": { "SimulateStartTouch": false } }, "children": { "Lid": {
      "position": [0, 0.15, 0], "components": { "BoxCollider": { "Size": [0.2, 0.1, 0.2] } } } } })");
  for (const bool hasLid : {true, false}) {
    box.Find("Lid")->SetActive(hasLid);
    EXPECT_EQ(PlacingRules(box).WhyNot({floor, {0, 0, 1}}, Occasion::Returns), hasLid ? Fault::InTheWay : Fault::None);
  }
}

TEST_F(Placing, WhatADropComesToIsToldBeforeAnythingMoves) {
  struct Builder : TestObjectBuilder {
    Handle<DragControls> Controls = MakeAsset<DragControls>();
    Object* FindAsset(const Node&, const ReferenceKind&) override { return Controls.Get(); }
  } builder;
  const auto make = [&](Vec3 place, const std::string& tag, const std::string& size, const std::string& solver) {
    SceneObject& thing = ObjectTree::Plant(
        builder.Make("Thing", R"({ "layer": "Touchable", "components": {
        "CompositeObject": {}, "Attachment": {}, "PointerTrigger": {}, "Body": { "IsKinematic": true },
        "SceneObjectTags": { "Tags": [")" +
                                  tag + R"("] }, "BoxCollider": { "Size": )" + size + R"( },
        "DollhouseDragAndDroppable": { "DragControls": "controls", "SimulateStartTouch": false },
        "InteractionHandler": { "Solvers": [{ "type": ")" +
                                  solver + R"(" }], "PlacementHandler": { "type": "FloorPlacement" } } },
      "wire": [{ "on": "DollhouseDragAndDroppable.DragEnded", "call": "InteractionHandler.ConfirmInteraction" }] })"));
    thing.SetPosition(place);
    return Ref(thing);
  };
  PutObject("Events", R"({ "components": { "EventSystem": {}, "PlacementLockService": {} } })");
  for (const bool hasRoom : {true, false}) {
    const Ref<SceneObject> floor =
        PutAt({0, -0.5f, 1}, R"({ "layer": "Terrain", "components": { "BoxCollider": {} } })");
    floor->GetComponent<BoxCollider>()->SetSize(hasRoom ? Vec3(6, 1, 2) : Vec3(0.4, 1, 0.4));
    const Ref<SceneObject> chair = make({0, 0.8f, 1}, "FloorBound", "[0.8, 0.8, 0.8]", "FloorBoundSolver");
    const Ref<SceneObject> toys[] = {make({-0.2f, 0.1f, 1}, "Prop", "[0.2, 0.2, 0.2]", "StackingSolver"),
                                     make({0.2f, 0.1f, 1}, "Prop", "[0.2, 0.2, 0.2]", "StackingSolver")};
    Game.Frames(2);
    const std::vector<uint32_t> before{chair->PoseVersion(), toys[0]->PoseVersion(), toys[1]->PoseVersion()};
    const auto place = chair->GetComponent<InteractionHandler>()->FindRest(chair->Position());
    EXPECT_EQ(before, (std::vector<uint32_t>{chair->PoseVersion(), toys[0]->PoseVersion(), toys[1]->PoseVersion()}));
    ASSERT_EQ(place.has_value(), hasRoom) << "one toy has no other place: all stay";
    if (place) {
      EXPECT_LT(glm::length(Vec2(place->Position.x, place->Position.z - 1)), 0.3f) << "below the hand";
      ASSERT_EQ(place->MakeWay.size(), 2u);
      SimulateEventSystemDragAndDrop(chair, true);
      Game.Frames(90);
      EXPECT_LT(glm::distance(chair->Position(), place->Position), 0.01f);
      for (const auto& [toy, other] : place->MakeWay) EXPECT_LT(glm::distance(toy->Position(), other.Position), 0.01f);
      EXPECT_GT(glm::distance(toys[0]->Position(), toys[1]->Position()), 0.19f);
    }
    for (const Ref<SceneObject>& object : {floor, chair, toys[0], toys[1]}) DestroyNow(object);
  }
}

TEST_F(Placing, ASurfaceIsEnteredByWhatStandsOnItNotByWhomItAppearsAround) {
  for (const float foot : {0.405f, 0.0f}) {
    SceneObject& table = PutAt({0, 0.4f, 0}, R"({ "components": {
      "BoxCollider": { "IsTrigger": true, "Size": [1, 0.01, 1] }, "Surface": {} } })");
    SceneObject& doll = PutAt({0, foot, 0}, R"({ "components": {
      "BoxCollider": { "Size": [0.4, 1, 0.3], "Center": [0, 0.5, 0] }, "Body": { "IsKinematic": true } } })");
    int entered = 0;
    table.GetComponent<ISurface>()->ColliderEntered.Add(&doll, [&] { ++entered; });
    Game.Frames(3);
    EXPECT_EQ(entered, foot > 0 ? 1 : 0);
    doll.SetActive(false);
    table.SetActive(false);
  }
}

TEST_F(Placing, AHeldThingIsPutBehindWhatItMayPass) {
  SceneObject& eye = PutAt({0, 0, -5}, R"({ "components": { "Camera": { "IsMain": true }, "PhysicsRaycaster": {} } })");
  const auto finger = std::make_shared<PointerEvent>();
  finger->Position = Vec2(Screen::Size()) / 2.0f;
  finger->Hit.Source = eye.GetComponent<Raycaster>();
  constexpr const char *ForFood = R"("RaycastBypass": { "TagsRequirement": ["Food"], "TagComparisonMode": "Or" })",
                       *ForSmall = R"("SizeRaycastBypass": { "MaxSize": [1, 1, 1] })";
  const struct {
    const char *Case, *Bypass, *Tag;
    Vec3 Size;
    float Wall;
    bool IsBehind;
  } cases[] = {{"food", ForFood, "Food", Vec3(0.4f), 3, true},
               {"no food", ForFood, "Heavy", Vec3(0.4f), 3, false},
               {"food that would stand in both", ForFood, "Food", Vec3(0.4f), 1.3f, false},
               {"with nothing behind it", ForFood, "Food", Vec3(0.4f), -9, false},
               {"just small enough", ForSmall, "Heavy", Vec3(1, 0.99f, 1), 3, true},
               {"as high as it", ForSmall, "Heavy", Vec3(1), 3, false}};
  for (const auto& one : cases) {
    const Ref<SceneObject> curtain = PutAt(
        {0, 0, 1}, R"({ "components": { "BoxCollider": { "Size": [4, 4, 0.1] }, )" + std::string(one.Bypass) + "} }");
    const Ref<SceneObject> wall =
        PutAt({0, 0, one.Wall}, R"({ "components": { "BoxCollider": { "Size": [4, 4, 0.1] } } })");
    const Ref<SceneObject> held = PutAt({0, 0, -1}, R"({ "components": { "Body": {}, "BoxCollider": {},
        "SceneObjectTags": { "Tags": [")" + std::string(one.Tag) +
                                                        R"("] } } })");
    held->GetComponent<BoxCollider>()->SetSize(one.Size);
    std::array<RayHit, 15> hits;
    const RayHit found = GetTargetHit(
        *finger, {.Rigidbody = held->GetComponent<Body>(), .Shape = held->GetComponent<Collider>(), .Layers = {}},
        hits);
    ASSERT_TRUE(found) << one.Case;
    EXPECT_EQ(Ref<SceneObject>(found.Hit->OwnObject()) == wall, one.IsBehind) << one.Case;
    for (const Ref<SceneObject>& object : {curtain, wall, held}) DestroyNow(object);
  }
}

TEST_F(Placing, FurnitureTurnsIntoTheNextDirectionThatIsFree) {
  struct Builder : TestObjectBuilder {
    Handle<RotationControls> Sides = MakeAsset<RotationControls>();
    Object* FindAsset(const Node&, const ReferenceKind&) override { return Sides.Get(); }
  } builder;
  builder.Sides->PossibleOrientations = {0, 90, 180, 270};
  const Vec3 back(-0.6f, 0.1f, 0), left(0, 0.1f, 0.6f), right(0, 0.1f, -0.6f);  // a bench that reaches to one side
  const struct {
    const char* Case;
    std::vector<Vec3> Neighbours;
    float From, To;
  } cases[] = {{"free", {}, 0, 90},
               {"round", {}, 270, 0},
               {"past one", {right}, 0, 180},
               {"past two", {right, back}, 0, 270},
               {"nowhere", {right, back, left}, 0, 0},
               {"up to one", {{0, 0.1f, -1.1f}}, 0, 90},
               {"past one that only the cup on it would meet", {{0, 0.31f, -0.8f}}, 0, 180}};
  for (const auto& one : cases) {
    SceneObject& bench = ObjectTree::Plant(builder.Make("Bench", R"({ "layer": "Touchable",
        "components": { "CompositeObject": {}, "Attachment": {}, "OverlapRotator": { "RotationControls": "sides" },
                        "BoxCollider": { "Size": [1, 0.2, 0.2], "Center": [0.5, 0.1, 0] } },
        "children": { "Top": { "components": { "Anchor": { "AttachingHandler": { "type": "SurfaceAttachingHandler" } } } } } })"));
    SceneObject& cup = PutAt({0.8f, 0.21f, 0}, R"({ "layer": "Touchable", "components": { "CompositeObject": {},
        "Attachment": {}, "BoxCollider": { "Size": [0.1, 0.2, 0.1], "Center": [0, 0.1, 0] } } })");
    bench.Find("Top")->GetComponent<Anchor>()->AddAttachment(*cup.GetComponent<IAttachment>());
    Rotator& rotator = *bench.GetComponent<Rotator>();
    bench.SetAngles({0, one.From, 0});
    rotator.ResetOrientationIndex();
    std::vector<Ref<SceneObject>> neighbours;
    for (const Vec3& place : one.Neighbours)
      neighbours.push_back(
          PutAt(place, R"({ "layer": "Touchable", "components": { "BoxCollider": { "Size": [0.2, 0.2, 0.2] } } })"));
    bool hasTurned = false;
    rotator.Rotated.Add(&rotator, [&] { hasTurned = true; });
    rotator.RotateToNext();
    EXPECT_NEAR(bench.Angles().y, one.To, 0.01f) << one.Case;
    EXPECT_EQ(hasTurned, one.From != one.To) << one.Case;
    for (const Ref<SceneObject>& object : neighbours) DestroyNow(object);
    DestroyNow(bench);
  }
}

TEST_F(Placing, APlaceIsKeptFreeUntilItsThingHasLanded) {
  PlacementLockService& locks = SceneObject::Create("Room").AddComponent<PlacementLockService>();
  SceneObject &cup = SceneObject::Create("Cup"), &plate = SceneObject::Create("Plate");
  const Bounds place{{0, 0, 0}, Vec3(0.5f)};
  const struct {
    SceneObject& Told;
    DragAndDropStatus Status;
    bool IsFree;
  } cases[] = {{cup, DragAndDropStatus::DropStart, false},
               {plate, DragAndDropStatus::DropEnd, false},
               {cup, DragAndDropStatus::DropEnd, true},
               {cup, DragAndDropStatus::DragStart, true}};
  for (const auto& one : cases) {
    locks.LockArea(cup.InstanceId(), place);
    GameEventDispatcher::DispatchEvent(DragAndDropGameEvent{.SceneObjectDragged = one.Told, .Status = one.Status});
    EXPECT_EQ(locks.IsPlacementLocked({{1, 0, 0}, Vec3(0.5f)}), !one.IsFree) << int(one.Status);  // they touch
    EXPECT_FALSE(locks.IsPlacementLocked({{1.1f, 0, 0}, Vec3(0.5f)}));
  }
}

TEST_F(Placing, AThingsUsesAreAskedAfterTheBinAndBeforePlaces) {
  SceneObject& eye = PutAt({0, 0, -5}, R"({ "components": { "Camera": { "IsMain": true }, "PhysicsRaycaster": {} } })");
  const auto finger = std::make_shared<PointerEvent>();
  finger->Position = Vec2(Screen::Size()) / 2.0f;
  finger->Hit.Source = eye.GetComponent<Raycaster>();
  SceneObject& held = PutAt({0, 0, -1}, R"({ "components": { "Body": {}, "BoxCollider": {}, "CompositeObject": {},
      "Attachment": {}, "InteractionHandler": {
        "Uses": [{ "type": "PotFiller" }],
        "Solvers": [{ "type": "DestructionSolver" },
                    { "type": "PointerConversionSolver", "InternalSolver": { "type": "AnchoringSolver" } },
                    { "type": "StackingSolver" }] } } })");
  std::string taker;
  Ref<IAnchor> anchor;
  GameEventDispatcher::AddEventHandler<SolverGameEvent>(&held, [&](const SolverGameEvent& event) {
    if (event.EventType != SolverEventType::StartPreview) return;
    taker = event.Acting<PotFiller>() ? "use" : event.Acting<AnchoringSolver>() ? "place" : "bin";
    if (const auto* telling = event.Acting<ISolverData>())
      anchor = telling->Data()->Get<Ref<IAnchor>>(AnchoringSolver::CurrentAnchorKey);
  });
  constexpr const char *Hook = R"("Hook": { "components": { "Anchor": { "AttachingHandler": {
                            "type": "AnchoringHandler" } } } })",
                       *Pot = R"("Pot": {}, )", *Bin = R"("DestructionZone": {}, )";
  const struct {
    const char *Parts, *Children, *Taker;
  } cases[] = {{"", "", "place"}, {"", Pot, "use"}, {Bin, Pot, "bin"}};
  for (const auto& one : cases) {
    SceneObject& target = PutAt({0, 0, 1}, R"({ "layer": "Touchable", "components": { )" + std::string(one.Parts) +
                                               R"("BoxCollider": {}, "AnchoringContainer": {} }, "children": { )" +
                                               one.Children + Hook + " } }");
    taker.clear();
    anchor = {};
    const auto handler = held.GetComponent<InteractionHandler>();
    handler->UpdateInteractions({.Hit = {.Hit = target.GetComponent<Collider>()}, .Pointer = finger});
    EXPECT_EQ(taker, one.Taker);
    EXPECT_EQ(anchor, taker == "place" ? target.Find("Hook")->GetComponent<IAnchor>() : nullptr) << one.Taker;
    handler->UpdateInteractions({});
    DestroyNow(target);
  }
}

TEST_F(Placing, FromHookToHookAThingGlidesOnFromWhereItWasShown) {
  SceneObject& towel = PutAt({0, 5, 0}, R"({ "components": { "Body": {}, "BoxCollider": {}, "Attachment": {},
      "InteractionHandler": { "Solvers": [{ "type": "AnchoringSolver" }] } } })");
  SceneObject& wall = PutAt({}, R"({ "components": { "BoxCollider": {}, "AnchoringContainer": {} }, "children": {
      "Left": { "position": [-1, 0, 0], "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } },
      "Right": { "position": [1, 0, 0], "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } }
      } })");
  const auto pointAt = [&](Vec3 place) {
    Game.Frames(1);
    towel.SetPosition({place.x, 5, 0});  // the hand holds it there
    towel.GetComponent<InteractionHandler>()->UpdateInteractions(
        {.Hit = {.Hit = wall.GetComponent<Collider>(), .Point = place}});
  };
  for (int i = 0; i < 15; ++i) pointAt({-1, 0, 0});
  EXPECT_NEAR(towel.Position().x, -1, 0.01f);
  pointAt({1, 0, 0});
  EXPECT_LT(towel.Position().x, 0);
  EXPECT_NEAR(towel.Position().y, 0, 0.01f);
}
