// The elevator's ride: however it breaks off, the child can go on.
#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/registry/registry_service.h"
#include "game/touch/pointer_trigger.h"
#include "game/ui/input/input_service.h"
#include "object/log.h"

namespace {
struct Fingers : IInputHandler {
  explicit Fingers(bool& areFree) : AreFree(areFree) {}
  bool& AreFree;
  void ClearInput() override {}
  void SetInputEnabled(bool isEnabled) override { AreFree = isEnabled; }
};

// One in a game without any flow: nothing leads to another floor, and no clip tells its end.
struct ElevatorTest : testing::Test {
  GameRun Game;
  RegistryService Registry;
  bool AreFingersFree = true;
  SceneObject& Screen = PutObject("Screen", R"({
    "components": { "DollhouseUI": { "TouchBlocker": "Blocker" } }, "children": { "Blocker": { "active": false } } })");
  SceneObject& Elevator = PutObject("Elevator", R"({
    "components": { "ElevatorGates": { "Anchor": "Place" },
                    "ElevatorBehaviour": { "CharacterAnchor": "Place", "ButtonTrigger": "Sign/PointerTrigger" } },
    "children": {
      "Place": { "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } },
      "Gate": { "components": { "RotatingHinge": { "OpenedLocalRotation": [0, 90, 0], "AnimationDuration": 0.4 } } },
      "Sign": { "components": { "PointerTrigger": { "EventMask": ["Clicked"] } } } } })");

  ElevatorTest() {
    Log::Print = Log::Printing::Nothing;
    CoreServices::Set<IRegistryService>(Registry);
    Registry.Add("DollhouseUI", Screen);
    CoreServices::Own<InputService>(std::make_unique<InputService>())
        .AddHandler(std::make_unique<Fingers>(AreFingersFree));
  }
  ~ElevatorTest() override { Log::Print = Log::Printing::All; }
  void PressButton() {
    const Ref<PointerTrigger> button = Elevator.Find("Sign")->GetComponent<PointerTrigger>();
    button->Clicked(button, nullptr);
  }
  static void Seconds(float seconds) { GameRun::Frames(int(std::lround(seconds * 60))); }
  bool IsHeld() const { return !AreFingersFree && Screen.Find("Blocker")->IsActive(); }
  bool IsFree() const { return AreFingersFree && !Screen.Find("Blocker")->IsActive(); }
  bool IsOpen() const { return std::abs(Elevator.Find("Gate")->LocalAngles().y - 90) < 1; }
};
}  // namespace

TEST_F(ElevatorTest, ARideThatLeadsNowhereEndsWithinFiveSeconds) {
  const Ref<IAnchor> place = Elevator.Find("Place")->GetComponent<IAnchor>();
  place->AddAttachment(*PutObject("Doll", R"({ "components": { "Attachment": {} } })").GetComponent<IAttachment>());
  Seconds(1);
  EXPECT_TRUE(IsOpen()) << "somebody stands inside";
  PressButton();
  Seconds(1);
  EXPECT_TRUE(IsHeld());
  EXPECT_FALSE(IsOpen());
  Seconds(4);
  EXPECT_TRUE(IsFree());
  Seconds(0.5f);
  EXPECT_TRUE(IsOpen());
}

TEST_F(ElevatorTest, WhateverSwitchesItOffOnItsWayFreesTheFingers) {
  PressButton();
  Seconds(1);
  EXPECT_TRUE(IsHeld());
  Elevator.SetActive(false);
  EXPECT_TRUE(IsFree());
  Elevator.SetActive(true);
  PressButton();
  Seconds(0.5f);
  EXPECT_TRUE(IsHeld()) << "it can leave again";
}

TEST_F(ElevatorTest, OnlyAFingerSendsADollAway) {
  const Ref<IAnchor> place = Elevator.Find("Place")->GetComponent<IAnchor>();
  const Ref<IAttachment> doll =
      PutObject("Doll", R"({ "components": { "Attachment": {} } })").GetComponent<IAttachment>();
  for (int i = 0; i < 2; ++i) {
    place->AddAttachment(*doll);  // it has been found there, or is put back
    Seconds(1);
    EXPECT_TRUE(IsFree());
    place->RemoveAttachment(*doll);
  }
}
