#include "input/input.h"

#include <gtest/gtest.h>

#include "device/app.h"
#include "input/event_system.h"
#include "loop/frame_loop.h"
#include "loop/session.h"

namespace {
constexpr float Step = 1 / 60.0f;

void Feed(DeviceEvent::Kind kind, Vec2 at, int64_t finger = 77) {
  Input::Feed({.Is = kind, .Position = at, .Finger = finger});
}

// Boxes in a plane: the last one made lies in front.
class BoxRaycaster : public Raycaster {
 public:
  Ref<Camera> EventCamera() const override { return {}; }
  void Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) override {
    for (size_t i = 0; i < Boxes.size(); ++i) {
      if (!Boxes[i].first || !Boxes[i].second.Contains(event->Position)) continue;
      PointerHit hit;
      hit.Object = Boxes[i].first;
      hit.Source = this;
      hit.DrawOrder = int(i);
      hits.push_back(hit);
    }
  }
  std::vector<std::pair<Ref<SceneObject>, Rect>> Boxes;
};

std::string s_told;
class PlainButton : public Component,
                    public IPointerEnter,
                    public IPointerExit,
                    public IPointerDown,
                    public IPointerUp,
                    public IPointerClick {
 public:
  void OnPointerEnter(const PointerPtr&) override { s_told += "enter "; }
  void OnPointerExit(const PointerPtr&) override { s_told += "exit "; }
  void OnPointerDown(const PointerPtr&) override { s_told += "down "; }
  void OnPointerUp(const PointerPtr&) override { s_told += "up "; }
  void OnPointerClick(const PointerPtr&) override { s_told += "click "; }
};

class Draggable : public Component, public IBeginDrag, public IDrag, public IEndDrag {
 public:
  void OnBeginDrag(const PointerPtr& event) override {
    s_told += OwnObject().Name() + "-begin ";
    if (HandOver) event->Dragged = HandOver;
    if (Locks) Locks->Deactivate();
  }
  void OnDrag(const PointerPtr&) override { s_told += OwnObject().Name() + "-drag "; }
  void OnEndDrag(const PointerPtr&) override { s_told += OwnObject().Name() + "-end "; }
  Ref<SceneObject> HandOver;
  Ref<PointerModule> Locks;
};

class Floor : public Component, public IDrop {
 public:
  void OnDrop(const PointerPtr&) override { s_told += "drop "; }
};

class PointerTest : public testing::Test {
 protected:
  PointerTest() {
    s_told.clear();
    SceneObject& system = SceneObject::Create("Events");
    system.AddComponent<PointerModule>();
    System = system.AddComponent<EventSystem>();
    Rays = SceneObject::Create("Rays").AddComponent<BoxRaycaster>();
  }
  SceneObject& Box(std::string name, Rect rect, Ref<SceneObject> parent = {}) {
    SceneObject& box = SceneObject::Create(std::move(name), parent);
    Rays->Boxes.emplace_back(box, rect);
    return box;
  }
  std::string Play(DeviceEvent::Kind kind, Vec2 at, int64_t finger = 77) {
    Feed(kind, at, finger);
    FrameLoop::RunFrame(Step);
    return std::exchange(s_told, {});
  }
  Session Run;
  Ref<EventSystem> System;
  Ref<BoxRaycaster> Rays;
};
}  // namespace

TEST(Input, ATapBetweenTwoFramesBeginsAndEndsInTwo) {
  Session session;
  Feed(DeviceEvent::TouchBegan, {10, 20});
  Feed(DeviceEvent::TouchMoved, {12, 20});
  Feed(DeviceEvent::TouchEnded, {12, 20});
  Feed(DeviceEvent::TouchBegan, {12, 20});
  std::vector<TouchPhase> seen;
  for (int frame = 0; frame < 5; ++frame) {
    FrameLoop::RunFrame(Step);
    for (const Touch& touch : Input::Touches()) seen.push_back(touch.Phase);
  }
  EXPECT_EQ(seen, (std::vector{TouchPhase::Began, TouchPhase::Ended, TouchPhase::Began, TouchPhase::Stationary,
                               TouchPhase::Stationary}));
  EXPECT_EQ(Input::Touches()[0].Taps, 2);
  EXPECT_TRUE(Input::Primary().Held);
  Input::CancelTouches();
  FrameLoop::RunFrame(Step);
  EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Canceled);
}

TEST(Input, KeysAndMouseChangeOnceAFrame) {
  Session session;
  Input::Feed({.Is = DeviceEvent::KeyPressed, .Pressed = Key::Back});
  Input::Feed({.Is = DeviceEvent::KeyReleased, .Pressed = Key::Back});
  Feed(DeviceEvent::MousePressed, {5, 5});
  Feed(DeviceEvent::MouseReleased, {6, 5});
  FrameLoop::RunFrame(Step);
  EXPECT_TRUE(Input::WentDown(Key::Back) && !Input::WentUp(Key::Back));
  EXPECT_TRUE(Input::Mouse().WentDown && Input::Mouse().Held);
  FrameLoop::RunFrame(Step);
  EXPECT_TRUE(!Input::WentDown(Key::Back) && Input::WentUp(Key::Back));
  EXPECT_TRUE(Input::Mouse().WentUp && !Input::Mouse().Held);
}

TEST_F(PointerTest, ATapClicksAndAPressThatSlipsOffDoesNot) {
  SceneObject& panel = Box("Panel", {0, 0, 200, 200});
  panel.AddComponent<PlainButton>();
  Box("Label", {50, 50, 50, 50}, panel);
  EXPECT_EQ(Play(DeviceEvent::TouchBegan, {60, 60}), "enter down ");
  EXPECT_EQ(Play(DeviceEvent::TouchEnded, {63, 60}), "up click exit ");
  Play(DeviceEvent::TouchBegan, {60, 60});
  EXPECT_EQ(Play(DeviceEvent::TouchMoved, {300, 60}), "exit ");
  EXPECT_EQ(Play(DeviceEvent::TouchEnded, {300, 60}), "up ");
  Play(DeviceEvent::TouchBegan, {60, 60});
  EXPECT_EQ(Play(DeviceEvent::TouchCanceled, {60, 60}), "up exit ");
}

TEST_F(PointerTest, ADragTakesThePressAndCanBeHandedOver) {
  Box("Floor", {0, 0, 1000, 1000}).AddComponent<Floor>();
  SceneObject& tray = Box("Tray", {0, 0, 100, 100});
  SceneObject& tile = Box("Tile", {0, 0, 50, 50}, tray);
  SceneObject& prop = SceneObject::Create("Prop");
  prop.AddComponent<Draggable>();
  tray.AddComponent<Draggable>().HandOver = prop;
  tile.AddComponent<PlainButton>();
  EXPECT_EQ(Play(DeviceEvent::TouchBegan, {10, 10}), "enter down ");
  EXPECT_EQ(Play(DeviceEvent::TouchMoved, {15, 10}), "");  // within the threshold
  EXPECT_EQ(Play(DeviceEvent::TouchMoved, {20, 10}), "Tray-begin up Prop-drag ");
  EXPECT_EQ(Play(DeviceEvent::TouchMoved, {500, 10}), "exit Prop-drag ");
  EXPECT_EQ(Play(DeviceEvent::TouchEnded, {500, 10}), "drop Prop-end ");
}

TEST_F(PointerTest, DeactivatingForgetsThePressUntilTheFingerLifts) {
  SceneObject& button = Box("Button", {0, 0, 50, 50});
  button.AddComponent<PlainButton>();
  Play(DeviceEvent::TouchBegan, {10, 10});
  SceneObject& second = SceneObject::Create("Second");
  second.AddComponent<PointerModule>();
  second.AddComponent<EventSystem>();
  EXPECT_EQ(std::exchange(s_told, {}), "exit ");
  EXPECT_EQ(Play(DeviceEvent::TouchMoved, {12, 10}), "");
  second.SetActive(false);
  EXPECT_EQ(EventSystem::Current(), System);
  EXPECT_EQ(Play(DeviceEvent::TouchEnded, {12, 10}), "");
  EXPECT_EQ(Play(DeviceEvent::TouchBegan, {12, 10}), "enter down ");
  DestroyNow(Ref<Object>(button));
  EXPECT_EQ(Play(DeviceEvent::TouchEnded, {12, 10}), "");
}

TEST_F(PointerTest, APressThatAHandlerLocksGoesNoFurther) {
  SceneObject& prop = Box("Prop", {0, 0, 50, 50});
  prop.AddComponent<PlainButton>();
  prop.AddComponent<Draggable>().Locks = System->Module();
  Play(DeviceEvent::TouchBegan, {10, 10});
  EXPECT_EQ(Play(DeviceEvent::TouchEnded, {40, 10}), "Prop-begin exit ");
}

TEST_F(PointerTest, OnlyUnlockingOrEnablingBringsAModuleBack) {
  SceneObject& second = SceneObject::Create("Second");
  second.AddComponent<EventSystem>();
  PointerModule& module = second.AddComponent<PointerModule>();
  EXPECT_TRUE(module.IsActiveModule());
  module.Deactivate();
  System->SetEnabled(false);  // not the current one
  EXPECT_FALSE(module.IsActiveModule());
  module.SetEnabled(false);
  module.SetEnabled(true);
  EXPECT_TRUE(module.IsActiveModule());
}

TEST_F(PointerTest, NoFingerStaysDownForEver) {
  Box("Button", {0, 0, 50, 50}).AddComponent<PlainButton>();
  const auto later = [] {
    FrameLoop::RunFrame(Step);
    return std::exchange(s_told, {});
  };
  Play(DeviceEvent::TouchBegan, {10, 10});
  EXPECT_EQ(Play(DeviceEvent::TouchBegan, {20, 10}), "up exit ") << "its end was lost";
  EXPECT_EQ(later(), "enter down ");

  EXPECT_EQ(Play(DeviceEvent::TouchBegan, {30, 10}, 78), "enter down ");
  Input::MultiTouch = false;
  EXPECT_EQ(later(), "up exit ");
  EXPECT_EQ(Play(DeviceEvent::TouchBegan, {30, 10}, 79), "");
  EXPECT_EQ(Play(DeviceEvent::TouchEnded, {20, 10}), "up click exit ");
  EXPECT_EQ(Play(DeviceEvent::TouchEnded, {30, 10}, 79), "");
  EXPECT_TRUE(Input::Touches().empty());

  EXPECT_EQ(Play(DeviceEvent::MousePressed, {10, 10}), "enter down ");
  Feed(DeviceEvent::TouchBegan, {10, 10});
  App::Tell(App::Report::Left);
  EXPECT_EQ(later(), "up exit ") << "leaving clicks nothing";
  EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(PointerTest, AFastFingerPressesWhereItLanded) {
  Box("Prop", {0, 0, 50, 50}).AddComponent<Draggable>();
  Feed(DeviceEvent::TouchBegan, {10, 10});
  Play(DeviceEvent::TouchMoved, {100, 10});
  EXPECT_EQ(Play(DeviceEvent::TouchMoved, {200, 10}), "Prop-begin Prop-drag ");
}
