/*
 * Builds a working list inside a running game: a camera, entries with a button each, the list and
 * its touch area. Make puts it all below a sleeping object and wakes that last, so that the
 * components find their fields set. Look reads back which entries stand where, ExpectWhole checks
 * that row, and Feed and Flick play a finger against it frame by frame. World x 0 is the middle of
 * the screen, so tests add 400 to get a pixel.
 */
#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "game/core/game_run_fixture.h"
#include "game/touch/touch_manager.h"
#include "game/touch/widgets/lists/scroll_item_controller.h"
#include "game/touch/widgets/lists/scroll_touch_controller.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/screen.h"

// 800 units wide, with entries of 100 and 50 between them.
struct ListFixture {
  ListFixture() {
    Screen::SetSize({800, 300});
    Camera& camera = SceneObject::Create("Eye").AddComponent<Camera>();
    camera.OwnObject().SetPosition({0, 0, -10});
    camera.IsOrthographic = true;
    // This is half of the height that is seen, and the screen is 300 high.
    camera.OrthographicSize = 150;  // a unit is a pixel
    Eye = camera;
    TouchManager::Instance().AddCamera(camera);
  }

  // Reaches private fields by the names under which their type is described. V has to be exactly
  // the type of the field, since the cast from void* checks nothing; that is why callers wrap
  // objects into a Ref first.
  template <class T, class V>
  static void Set(T& component, const char* field, V value) {
    Types::Of<T>().FindField(field)->Edit(&component, [&](void* place) { *static_cast<V*>(place) = value; });
  }

  template <class L = ScrollItemController, class E = ScrollDataItem>
  void Make(int entries, bool isLoop, const std::function<void(L&)>& prepare = {}) {
    SceneObject& object = SceneObject::Create("List");
    object.SetActive(false);
    Data = SceneObject::Create("Data", object).AddComponent<ScrollData>();
    for (int i = 0; i < entries; ++i) AddEntry<E>(i);
    List = object.AddComponent<L>();
    List->InitialScrollData = Data;
    const auto point = [&](const char* field, float x) {
      SceneObject& end = SceneObject::Create(field, object);
      end.SetLocalPosition({x, 0, 0});
      Set(*List, field, Ref<SceneObject>(end));
    };
    point("BeginClippingPoint", -400);
    point("EndClippingPoint", 400);
    Set(*List, "IsLoopable", isLoop);
    Set(*List, "ScrollBehaviourType", ScrollItemBehaviour::Momentum);
    Set(*List, "DetectButtonsInItemContainer", true);
    SceneObject& touch = SceneObject::Create("Touch", object);
    touch.AddComponent<BoxCollider>().SetSize({800, 200, 1});
    ScrollTouchController& area = touch.AddComponent<ScrollTouchController>();
    Set(area, "ScrollItemController", List);
    Set(area, "AssignedCamera", Eye);
    // The last moment to change the list before it wakes.
    if (prepare) prepare(*List.template As<L>());
    object.SetActive(true);
    GameRun::Frames(1);
  }
  template <class E>
  void AddEntry(int i) {
    // The leading zero keeps the names in order when they are compared as text: "02" comes before
    // "10".
    E& entry = SceneObject::Create((i < 10 ? "0" : "") + std::to_string(i), Data->OwnObject()).AddComponent<E>();
    entry.ItemID = std::to_string(i);
    SceneObject& button = SceneObject::Create("Button", entry.OwnObject());
    button.AddComponent<BoxCollider>().SetSize({100, 100, 1});
    // The number is captured by value, so Fired holds the entries in the order in which they
    // fired.
    button.AddComponent<UIButton>().ButtonFiredResponse.Add(&button, [this, i] { Fired.push_back(i); });
    entry.ToBeDisplayed = button;
  }

  // What is seen, from left to right: "3:-350 4:-200 ...".
  struct Seen {
    int Entry;
    float X;
  };
  std::vector<Seen> Look() const {
    std::vector<Seen> seen;
    for (const Ref<ItemContainer>& container : List->GetAllBelow<ItemContainer>())
      if (container->Item() && container->Item()->IsActive())
        seen.push_back({std::stoi(container->GetScrollDataItem()->ItemID), container->OwnObject().Position().x});
    std::ranges::sort(seen, {}, &Seen::X);
    return seen;
  }
  // Nobody missing, nobody twice, and all in order.
  void ExpectWhole(int entries, const std::string& what) const {
    const std::vector<Seen> seen = Look();
    ASSERT_FALSE(seen.empty()) << what;
    for (size_t i = 1; i < seen.size(); ++i) {
      // Centres are 150 apart: 100 for an entry and 50 for the gap.
      EXPECT_NEAR(seen[i].X - seen[i - 1].X, 150, 0.01f) << what;
      // In a loop the row runs on past its end: after 24 of 25 comes (24 + 1) % 25 = 0.
      EXPECT_EQ(seen[i].Entry, (seen[i - 1].Entry + 1) % entries) << what;
    }
    if (!List->IsLoopable()) return;
    // An entry centred at -300 begins at -350, which leaves one gap of 50 to the clipping point.
    // Anything further in would show a hole.
    EXPECT_LE(seen.front().X, -400 + 100) << what;
    EXPECT_GE(seen.back().X, 400 - 100) << what;
  }

  // The event is fed before the frames run, so the first of them already sees it.
  static void Feed(DeviceEvent::Kind kind, Vec2 at, int frames = 1) {
    Input::Feed({.Is = kind, .Position = at, .Finger = 1});
    GameRun::Frames(frames);
  }
  static void Flick(Vec2 from, Vec2 way, int moves) {
    Feed(DeviceEvent::TouchBegan, from);
    // With a way of -100 in 2 moves the finger goes to -50 and then to -100, and it lifts where
    // the last move left it.
    for (int i = 1; i <= moves; ++i) Feed(DeviceEvent::TouchMoved, from + way * float(i) / float(moves));
    Feed(DeviceEvent::TouchEnded, from + way);
  }

  GameRun Run;
  Ref<Camera> Eye;
  Ref<ScrollItemController> List;
  Ref<ScrollData> Data;
  std::vector<int> Fired;
};
