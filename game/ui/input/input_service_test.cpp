/*
 * Checks the input service against a running game with a real event system, touch manager and back
 * button. The fixture puts a listening object under every finger, feeds device touches frame by
 * frame and compares the words that the object writes into a shared string. One test follows locks
 * under several names, the other what happens to presses and drags that are under way when input
 * is locked or cleared.
 */
#include <gmock/gmock.h>

#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/platform/system/back_button.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/input/input_service.h"
#include "object/log.h"

namespace {
// Written by Mug and emptied by whoever reads it, so each expectation sees only what came since
// the last reading.
std::string s_told;

// OnDrag stays silent, so a drag shows up as its begin and its end however many moves lie between.
struct Mug : Component, IPointerDown, IBeginDrag, IDrag, IEndDrag, ICancel {
  void OnPointerDown(const PointerPtr&) override { s_told += "down "; }
  void OnBeginDrag(const PointerPtr&) override { s_told += "begin "; }
  void OnDrag(const PointerPtr&) override {}
  void OnEndDrag(const PointerPtr&) override { s_told += "end "; }
  void OnCancel(const BasePtr&) override { s_told += "cancel "; }
};

struct Everywhere : Raycaster {  // finds the mug under every finger
  Ref<SceneObject> Target;
  Ref<Camera> EventCamera() const override { return {}; }
  void Raycast(const PointerPtr&, std::vector<PointerHit>& hits) override {
    PointerHit& hit = hits.emplace_back();
    hit.Object = Target;
    hit.Source = this;
  }
};

struct InputServiceTest : testing::Test {
  GameRun Game;
  Ref<InputService> Input;
  // The event system and the back button must be there before the initializer runs, because the
  // event system's handler takes the current one when it is made.
  InputServiceTest() {
    s_told.clear();
    SceneObject& system = SceneObject::Create("Events");
    system.AddComponent<VUIPointerInputModule>();
    system.AddComponent<EventSystem>();
    SceneObject& mug = SceneObject::Create("Mug");
    mug.AddComponent<Mug>();
    SceneObject::Create("Rays").AddComponent<Everywhere>().Target = mug;
    FlowManager::Instance().SetBackButton(BackButton::Create());
    MakeAsset<InputServiceInitializer>()->Initialize();
    Input = CoreServices::Get<InputService>();
  }
  // Always uses the same finger, so successive calls make up one gesture. The frame has to run
  // before the string is read, since the fed event is handled in it.
  static std::string Touch(DeviceEvent::Kind kind, Vec2 at) {
    ::Input::Feed({.Is = kind, .Position = at, .Finger = 7});
    GameRun::Frames(1);
    return std::exchange(s_told, {});
  }
  static bool AreAllOn() {
    return EventSystem::Current()->Module()->IsActiveModule() && TouchManager::Instance().IsHandlingTouches() &&
           FlowManager::Instance().GetBackButton()->IsEnabled();
  }
};
}  // namespace

TEST_F(InputServiceTest, IsLockedAsLongAsSomebodyHoldsIt) {
  std::string logged;
  Log::Written.Add(Input.Get(), [&](const LogLine& line) { logged += line.Text; });
  Input->SetInputEnabled(false, "Room", true);
  Input->SetInputEnabled(false, "Room", true);
  Input->SetInputEnabled(false, "Map", false);
  EXPECT_FALSE(AreAllOn());
  // Room was taken twice but goes with one release; Map still holds the input and is the only name
  // logged.
  Input->SetInputEnabled(true, "Room", false);
  EXPECT_EQ(logged, "Touches locked by:\nMap");
  EXPECT_EQ(Touch(DeviceEvent::TouchBegan, {10, 10}), "");
  // Lifts the finger while input is still locked, so that the touch at the end of the test is a
  // new press.
  Touch(DeviceEvent::TouchEnded, {10, 10});
  Input->SetInputEnabled(true, "Map", false);
  EXPECT_TRUE(AreAllOn());
  // A release under a name that was never taken must not disturb input that is on.
  Input->SetInputEnabled(true, "Nobody", false);
  EXPECT_TRUE(AreAllOn());
  EXPECT_EQ(Touch(DeviceEvent::TouchBegan, {10, 10}), "down ");
}

TEST_F(InputServiceTest, LockingEndsDragsAndCancelsPresses) {
  Touch(DeviceEvent::TouchBegan, {10, 10});
  Input->SetInputEnabled(false, "Room", true);
  // The cancel is sent inside the locking call itself, so no frame is needed before reading.
  EXPECT_EQ(std::exchange(s_told, {}), "cancel ");
  Touch(DeviceEvent::TouchEnded, {10, 10});
  Input->SetInputEnabled(true, "Room", true);

  Touch(DeviceEvent::TouchBegan, {10, 10});
  // Fifty pixels are far enough here to turn the press into a drag, so clearing must send an end
  // and not a cancel.
  EXPECT_EQ(Touch(DeviceEvent::TouchMoved, {60, 10}), "begin ");
  Input->ClearInput();
  EXPECT_EQ(std::exchange(s_told, {}), "end ");
  EXPECT_EQ(Touch(DeviceEvent::TouchMoved, {90, 10}), "");  // that finger does nothing more
}
