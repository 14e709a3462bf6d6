#include <gtest/gtest.h>

#include <cmath>

#include "canvas/canvas_fixture.h"
#include "canvas/scroll_bar.h"
#include "game/core/set_field_fixture.h"
#include "game/designer/widgets/arc.h"
#include "game/designer/widgets/frame.h"
#include "game/designer/widgets/slider.h"
#include "object/error.h"

namespace {
constexpr Vec2 Middle(200, 150);

// Twelve things on an arc, 30 degrees apart. The mark is at the right.
struct ArcTest : testing::Test, CanvasFixture {
  SceneObject& Wheel = Add("Wheel", Root(), {0, 0, 400, 300}).OwnObject();
  ClothingDesignerArcLayout& Layout = Add<ClothingDesignerArcLayout>("Arc", Wheel, {100, 50, 200, 200});

  ArcTest() {
    Layout.GetComponent<CanvasRect>()->SetPivot({0.5f, 0.5f});
    Layout.GetComponent<CanvasRect>()->SetAnchoredPosition(Middle);
    SetField(Layout, "Spacing", 30.0f);
    SetField(Layout, "Radius", 100.0f);
    for (int i = 0; i < 12; ++i) CanvasRect::Of(SceneObject::Create(std::to_string(i), Layout.OwnObject()));
  }

  std::string Places() const {
    std::map<int, std::string> byAngle;
    for (const Ref<SceneObject>& child : Layout.OwnObject().Children()) {
      const Vec2 place = child->GetComponent<CanvasRect>()->AnchoredPosition();
      if (child->IsActive())
        byAngle[int(std::lround(glm::degrees(std::atan2(place.x, place.y)) + 360)) % 360] = child->Name();
    }
    std::string places;
    for (const auto& [angle, name] : byAngle) places += name + "@" + std::to_string(angle) + " ";
    return places;
  }
};
Vec2 At(float angle) { return Middle + 100.0f * Vec2(std::sin(glm::radians(angle)), std::cos(glm::radians(angle))); }
}  // namespace

TEST_F(ArcTest, ShowsThoseAfterTheTop) {
  for (const auto& [rotation, expected] : {std::pair{0.0f, "0@0 11@30 10@60 9@90 8@120 "},
                                           {45.0f, "1@15 0@45 11@75 10@105 9@135 "},
                                           {-15.0f, "11@15 10@45 9@75 8@105 7@135 "},
                                           {405.0f, "1@15 0@45 11@75 10@105 9@135 "}}) {
    Layout.SetRotation(rotation);
    EXPECT_EQ(Places(), expected) << rotation;
  }
}

TEST_F(ArcTest, ComesToRestWithOneOfThemAtItsMark) {
  Wheel.AddComponent<Image>();
  auto& arc = Wheel.AddComponent<ClothingDesignerScrollArc>();
  SetField(arc, "Layout", Ref(Layout));
  SetField(Layout, "ActiveCount", 12);
  const auto atMark = [&] {
    for (int i = 0; i < 300; ++i) Frame();
    const std::string places = Places();
    const size_t end = places.find("@90 ");
    return end == std::string::npos ? places
                                    : places.substr(places.rfind(' ', end) + 1, end - places.rfind(' ', end) - 1);
  };
  const auto turn = [&](float from, float to, int frames, bool isHeld) {
    Touch(DeviceEvent::TouchBegan, At(from));
    for (int i = 1; i <= frames; ++i) Touch(DeviceEvent::TouchMoved, At(from + (to - from) * float(i) / float(frames)));
    for (int i = 0; isHeld && i < 30; ++i) Frame();
    Touch(DeviceEvent::TouchEnded, At(to));
  };

  EXPECT_EQ(atMark(), "0");
  Tap(At(30));
  EXPECT_EQ(atMark(), "2") << "what was tapped comes";
  turn(60, 73, 10, true);
  EXPECT_EQ(atMark(), "2") << "less than half the way";
  turn(60, 107, 10, true);
  EXPECT_EQ(atMark(), "4");
  turn(350, 320, 10, true);
  EXPECT_EQ(atMark(), "3") << "and back, wherever the finger is";
  turn(60, 90, 10, false);
  EXPECT_EQ(atMark(), "10") << "180 degrees a second: it goes on as far";
  arc.SetAlignment(5, 90);
  EXPECT_EQ(atMark(), "5");
  EXPECT_THROW(arc.SetAlignment(-1, 90), RangeError);
}

TEST(ClothingDesignerSliderTest, MeansWhatDataSays) {
  CanvasFixture canvas;
  auto& knob = canvas.Add<Slider>("Slider", canvas.Root(), {0, 0, 100, 20});
  knob.OwnObject().SetActive(false);
  auto& slider = knob.OwnObject().AddComponent<ClothingDesignerSlider>();
  SetField(slider, "Slider", Ref(knob));
  knob.OwnObject().SetActive(true);
  int told = 0;
  slider.ValueChanged.Add(&slider, [&](Ref<ClothingDesignerSlider>) { ++told; });
  EXPECT_FLOAT_EQ(slider.Value(), 1);
  EXPECT_FLOAT_EQ(knob.Value(), 0.5f);

  for (const auto& [value, expected, place] : {std::tuple{1.2f, 1.2f, 0.3f}, {2.0f, 1.5f, 0.0f}, {0.2f, 0.5f, 1.0f}}) {
    slider.SetValue(value, false);
    EXPECT_FLOAT_EQ(slider.Value(), expected);
    EXPECT_NEAR(knob.Value(), place, 1e-5f);
  }
  EXPECT_EQ(told, 0);
  knob.SetValue(0.25f);
  EXPECT_FLOAT_EQ(slider.Value(), 1.25f);
  EXPECT_EQ(told, 1);
  slider.SetValue(1, true);
  EXPECT_EQ(told, 2);
  slider.IncrementValue();
  EXPECT_FLOAT_EQ(slider.Value(), 0.8f) << "a step towards its end";
  for (int i = 0; i < 9; ++i) slider.DecrementValue();
  EXPECT_FLOAT_EQ(slider.Value(), 1.5f);
}

TEST(RectTransformFrameTest, NeverPassesItsGoal) {
  for (const float seconds : {0.004f, 1 / 60.0f, 0.1f, 0.5f}) {
    CanvasFixture canvas;
    auto& frame = canvas.Add<RectTransformFrame>("Frame", canvas.Root(), {0, 0, 200, 200});
    const auto offset = [&] { return frame.GetComponent<CanvasRect>()->OffsetMax().x; };
    const float start = offset();
    frame.TargetOffsetMax.x = start - 100;
    for (float passed = 0, before = start; passed < 3; passed += seconds) {
      canvas.Frame(seconds);
      EXPECT_LE(offset(), before);
      EXPECT_GE(before = offset(), start - 100.01f);
    }
    EXPECT_NEAR(offset(), start - 100, 1) << seconds;
  }
}
