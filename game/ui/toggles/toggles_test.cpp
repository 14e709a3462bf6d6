/*
 * Plays taps and touches on toggles in a test canvas and checks what is seen or told: where a
 * switch's knob stands, whether a pressed toggle regains its size, and which toggles a group
 * announces.
 */
#include <gtest/gtest.h>

#include "canvas/canvas_fixture.h"
#include "game/core/set_field_fixture.h"
#include "game/ui/buttons/scale_button_effect.h"
#include "game/ui/toggles/vui_toggle_button.h"
#include "game/ui/toggles/vui_toggle_switch.h"

namespace {
struct ToggleTest : testing::Test, CanvasFixture {};
}  // namespace

TEST_F(ToggleTest, ASwitchSlidesToItsOtherEnd) {
  SceneObject& object = Add<Image>("Switch", Root(), {100, 100, 100, 50}).OwnObject();
  // Inactive while its fields are filled in, so that enabling finds the knob and both anchors in
  // place.
  object.SetActive(false);
  VUIToggleSwitch& toggle = object.AddComponent<VUIToggleSwitch>();
  toggle.SetQuietly(false);
  const Ref<SceneObject> knob = Add("Knob", object, {30, 0, 50, 50}).OwnObject();
  SetField(toggle, "StateIndicator", knob);
  SetField(toggle, "OffPositionAnchor", Ref<SceneObject>(Add("Off", object, {0, 0, 1, 1}).OwnObject()));
  SetField(toggle, "OnPositionAnchor", Ref<SceneObject>(Add("On", object, {50, 0, 1, 1}).OwnObject()));
  SetField(toggle, "AnimationDuration", 0.2f);
  object.SetActive(true);
  const auto place = [&] { return CanvasRect::Of(*knob).AnchoredPosition().x; };
  // The knob was put at 30; enabling moves it to the off end at once, without a slide.
  EXPECT_EQ(place(), 0);
  Frame();
  Tap({120, 120});
  // After six frames the knob must be between the ends, after fourteen at the far one.
  for (int i = 0; i < 6; ++i) Frame();
  EXPECT_GT(place(), 0);
  EXPECT_LT(place(), 50);
  for (int i = 0; i < 8; ++i) Frame();
  EXPECT_EQ(place(), 50);
  Tap({120, 120});
  for (int i = 0; i < 15; ++i) Frame();
  EXPECT_EQ(place(), 0);
  object.SetActive(false);
  toggle.SetOn(true);
  object.SetActive(true);
  EXPECT_EQ(place(), 50) << "switched while it was hidden";
}

TEST_F(ToggleTest, OneThatAFingerSlidOffDoesNotStayPressed) {
  SceneObject& object = Add<Image>("Toggle", Root(), {100, 100, 100, 100}).OwnObject();
  object.AddComponent<VUIToggle>();
  SetField(object.AddComponent<ScaleButtonEffect>(), "DownScale", Vec3(0.9f));
  Frame();
  Touch(DeviceEvent::TouchBegan, {150, 150});
  EXPECT_EQ(object.LocalScale().x, 0.9f);
  // The toggle reaches from 100 to 200, so at 300 the finger has left it before it lifts.
  Touch(DeviceEvent::TouchMoved, {300, 150});
  Touch(DeviceEvent::TouchEnded, {300, 150});
  EXPECT_EQ(object.LocalScale().x, 1);
}

TEST_F(ToggleTest, AGroupTellsWhichOneIsOn) {
  VUIToggleGroup& group = Root().AddComponent<VUIToggleGroup>();
  group.AllowNone = true;
  Ref<Toggle> toggles[2];
  for (Ref<Toggle>& toggle : toggles) {
    // Each toggle starts off, set quietly before it joins the group, so nothing is told yet.
    toggle = Add<VUIToggle>("Toggle", Root(), {0, 0, 10, 10});
    toggle->SetQuietly(false);
    group.AddToggle(toggle);
  }
  std::vector<Ref<Toggle>> told;
  group.ActiveToggleChanged.Add(&group, [&](Ref<Toggle> active) { told.push_back(active); });
  toggles[0]->SetOn(true);
  // Turns the first one off as well, yet the group is to tell once, of the second.
  toggles[1]->SetOn(true);
  toggles[1]->SetOn(false);
  group.RemoveToggle(toggles[0]);
  // No longer in the group, so this change adds nothing to the three that were told.
  toggles[0]->SetOn(true);
  EXPECT_EQ(told, (std::vector<Ref<Toggle>>{toggles[0], toggles[1], {}}));
}
