#include <gtest/gtest.h>

#include "canvas/canvas_fixture.h"
#include "canvas/drop_down.h"
#include "canvas/layout.h"
#include "canvas/scroll_view.h"
#include "canvas/text_field.h"

namespace {
struct WidgetTest : testing::Test, CanvasFixture {
  static void Type(std::string text) {
    Input::Feed({.Is = DeviceEvent::Text, .Typed = std::move(text)});
    Frame();
  }
  static void Press(Key key) {
    Input::Feed({.Is = DeviceEvent::KeyPressed, .Pressed = key});
    Input::Feed({.Is = DeviceEvent::KeyReleased, .Pressed = key});
    Frame();
    Frame();
  }
};
}  // namespace

TEST_F(WidgetTest, AScrollViewFollowsOneFingerAtATime) {
  SceneObject& view = Add<Image>("View", Root(), {0, 0, 400, 100}).OwnObject();
  ScrollView& scroll = view.AddComponent<ScrollView>();
  scroll.Content = Add("Content", view, {0, 0, 1000, 100});
  scroll.Inertia = false;
  const auto shiftAfter = [&](DeviceEvent::Kind kind, float x, int finger) {
    Touch(kind, {x, 50}, finger);
    return std::round(scroll.Content->AnchoredPosition().x);
  };
  shiftAfter(DeviceEvent::TouchBegan, 300, 1);
  EXPECT_EQ(shiftAfter(DeviceEvent::TouchMoved, 240, 1), -50);
  shiftAfter(DeviceEvent::TouchBegan, 100, 2);
  EXPECT_EQ(shiftAfter(DeviceEvent::TouchMoved, 70, 2), -70);
  EXPECT_EQ(shiftAfter(DeviceEvent::TouchMoved, 230, 1), -70);
  shiftAfter(DeviceEvent::TouchEnded, 70, 2);
  EXPECT_EQ(shiftAfter(DeviceEvent::TouchMoved, 200, 1), -100);

  shiftAfter(DeviceEvent::TouchMoved, 390, 1);
  EventSystem::Current()->Module()->Deactivate();
  for (int i = 0; i < 60; ++i) Frame();
  EXPECT_EQ(scroll.Content->AnchoredPosition().x, 0) << "pulled too far when input was locked, it comes back";
}

TEST_F(WidgetTest, AWheelTurnedDownOrRightShowsWhatComesNext) {
  SceneObject& view = Add<Image>("View", Root(), {0, 0, 400, 100}).OwnObject();
  ScrollView& scroll = view.AddComponent<ScrollView>();
  scroll.Content = Add("Content", view, {0, 0, 1000, 100});
  scroll.Vertical = false;
  scroll.WheelStep = 100;
  const auto shiftAfter = [&](Vec2 notches) {
    Input::Feed({.Is = DeviceEvent::MouseMoved, .Position = {200, 50}});
    Input::Feed({.Is = DeviceEvent::Wheel, .Position = {200, 50}, .Scroll = notches});
    Frame();
    return std::round(scroll.Content->AnchoredPosition().x);
  };
  EXPECT_EQ(shiftAfter({0, -1}), -100);
  EXPECT_EQ(shiftAfter({1, 0}), -200);
  EXPECT_EQ(shiftAfter({0, 1}), -100);
  EXPECT_EQ(shiftAfter({-1, 0}), 0);
  EXPECT_EQ(shiftAfter({0, 1}), 0) << "nothing stands before the first";
}

TEST_F(WidgetTest, ArrowsFollowLinksAndEnterSubmitsWhereGroupsAllow) {
  SceneObject& panel = Add("Panel", Root(), {0, 0, 200, 100}).OwnObject();
  Button& left = Add<Image>("Left", panel, {0, 0, 100, 100}).OwnObject().AddComponent<Button>();
  Button& right = Add<Image>("Right", panel, {100, 0, 100, 100}).OwnObject().AddComponent<Button>();
  left.Links = {.Mode = NavigationMode::Explicit, .Right = right};
  int clicks = 0;
  right.Clicked.Add(&right, [&] { ++clicks; });
  left.Select();
  Press(Key::Right);
  Press(Key::Left);  // its mode is only carried
  Press(Key::Enter);
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(right.State(), SelectableState::Selected);

  SceneObject& locked = Add("Locked", Root(), {0, 0, 200, 100}).OwnObject();
  locked.AddComponent<CanvasGroup>().SetInteractable(false);
  panel.SetParent(locked, Keep::Local);
  EXPECT_EQ(right.State(), SelectableState::Disabled);
  Press(Key::Enter);
  EXPECT_EQ(clicks, 1);
}

TEST_F(WidgetTest, ASliderFollowsAPressAndTheFinger) {
  Slider& slider = Add<Image>("Slider", Root(), {100, 100, 200, 20}).OwnObject().AddComponent<Slider>();
  slider.SetMaximum(10);
  slider.SetWhole(true);
  std::vector<float> told;
  slider.ValueChanged.Add(&slider, [&](float value) { told.push_back(value); });
  Frame();
  Touch(DeviceEvent::TouchBegan, {201, 110});
  Touch(DeviceEvent::TouchMoved, {222, 110});
  Touch(DeviceEvent::TouchMoved, {900, 110});
  Touch(DeviceEvent::TouchEnded, {900, 110});
  slider.SetValue(10);
  slider.SetQuietly(2);
  slider.SetValue(3);
  EXPECT_EQ(told, (std::vector<float>{5, 6, 10, 3}));
}

TEST_F(WidgetTest, AFieldIsWrittenIntoUntilEnter) {
  Image& image = Add<Image>("Field", Root(), {100, 100, 200, 40});
  Label& shown = Add<Label>("Text", image.OwnObject(), {0, 0, 200, 40});
  TextField& field = image.OwnObject().AddComponent<TextField>();
  field.Shown = shown;
  field.Limit = 6;
  std::string told;
  field.ValueChanged.Add(&field, [&](std::string text) { told += text + "|"; });
  field.EditEnded.Add(&field, [&](std::string text) { told += "end " + text + "|"; });
  Frame();
  Type("x");  // nobody listens
  Tap({150, 120});
  Type("Ö<b>");
  Press(Key::Left);
  Press(Key::Erase);
  Type("löwe");
  Press(Key::Enter);
  Type("y");
  EXPECT_EQ(told, "Ö<b>|Ö<>|Ö<löwe|end Ö<löwe|");
  EXPECT_EQ(shown.Text(), "Ö<löwe");
  Tap({295, 120});
  Press(Key::Erase);
  EXPECT_EQ(field.Text(), "Ö<löw") << "another tap goes on with it";
}

TEST_F(WidgetTest, AListOpensAboveEverythingAndClosesBesideIt) {
  DropDown& drop = Add<Image>("Drop", Root(), {0, 200, 100, 30}).OwnObject().AddComponent<DropDown>();
  SceneObject& list = Add<Image>("List", drop.OwnObject(), {0, -90, 100, 90}).OwnObject();
  LinearLayout& column = list.AddComponent<LinearLayout>();
  column.SetColumn(true);
  column.SetControlsHeight(false);
  SceneObject& item = Add<Image>("Item", list, {0, 0, 100, 30}).OwnObject();
  item.AddComponent<LayoutElement>().SetFlexible({1, -1});
  Add<Label>("Label", item, {0, 0, 100, 30}).RaycastTarget = false;
  list.SetActive(false);
  drop.List = list;
  drop.Item = item;
  drop.SetOptions({"Moon", "Star", "Owl"});
  drop.OwnObject().AddComponent<RectMask>();  // as in a page that scrolls: the list opens out of it
  int covered = 0, chosen = -1;
  Add<Image>("Later", Root(), {0, 0, 400, 200}).OwnObject().AddComponent<Button>().Clicked.Add(&drop, [&] {
    ++covered;
  });
  drop.ValueChanged.Add(&drop, [&](int value) { chosen = value; });
  Frame();
  Tap({50, 215});
  Frame();
  Tap({300, 50});
  EXPECT_FALSE(drop.IsOpen());
  Tap({50, 215});
  Frame();
  Tap({50, 155});  // the second one
  EXPECT_EQ(chosen, 1);
  EXPECT_EQ(covered, 0);
  EXPECT_FALSE(drop.IsOpen());
  Frame();
  Tap({50, 155});
  EXPECT_EQ(covered, 1);

  // The back key closes it, and nothing else.
  Tap({50, 215});
  ASSERT_TRUE(drop.IsOpen());
  for (const bool wasOpen : {true, false}) {
    Input::Feed({.Is = DeviceEvent::KeyPressed, .Pressed = Key::Back});
    Frame();
    EXPECT_FALSE(drop.IsOpen());
    EXPECT_EQ(Input::WentDown(Key::Back), !wasOpen);
    Input::Feed({.Is = DeviceEvent::KeyReleased, .Pressed = Key::Back});
    Frame();
    EXPECT_EQ(Input::WentUp(Key::Back), !wasOpen);
  }
}
