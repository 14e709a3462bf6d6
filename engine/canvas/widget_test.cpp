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

struct Dragged : Component, IBeginDrag, IDrag, IEndDrag {
  void OnBeginDrag(const PointerPtr& event) override { Held = event; }
  void OnDrag(const PointerPtr& event) override {
    EXPECT_EQ(event, Held);
    OwnObject().SetPosition(OwnObject().Position() + Vec3(event->Delta, 0));
  }
  void OnEndDrag(const PointerPtr& event) override {
    EXPECT_EQ(event, Held);
    Held = nullptr;
  }
  PointerPtr Held;
};
}  // namespace

TEST_F(WidgetTest, ThreeFingersDragThreeThings) {
  SceneObject& view = Add<Image>("View", Root(), {0, 0, 400, 100}).OwnObject();
  ScrollView& scroll = view.AddComponent<ScrollView>();
  scroll.Content = Add("Content", view, {0, 0, 1000, 100});
  SceneObject* props[2];
  for (int i = 0; i < 2; ++i) {
    props[i] = &Add<Image>("Prop", Root(), {float(i) * 200, 200, 50, 50}).OwnObject();
    props[i]->AddComponent<Dragged>();
  }
  Frame();
  const Vec2 starts[] = {{10, 210}, {210, 210}, {300, 50}}, ways[] = {{30, 0}, {0, 40}, {-100, 0}};
  auto feed = [&](DeviceEvent::Kind kind, float share) {
    for (int finger = 0; finger < 3; ++finger)
      Input::Feed({.Is = kind, .Position = starts[finger] + ways[finger] * share, .Finger = finger + 50});
    Frame();
  };
  feed(DeviceEvent::TouchBegan, 0);
  feed(DeviceEvent::TouchMoved, 0.5f);
  feed(DeviceEvent::TouchMoved, 1);
  EXPECT_EQ(Vec2(props[0]->Position()), Vec2(30, 200));
  EXPECT_EQ(Vec2(props[1]->Position()), Vec2(200, 240));
  EXPECT_NEAR(scroll.Content->AnchoredPosition().x, -90, 0.01f);  // without the threshold
  feed(DeviceEvent::TouchEnded, 1);
  EXPECT_FALSE(props[0]->GetComponent<Dragged>()->Held || props[1]->GetComponent<Dragged>()->Held);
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
}
