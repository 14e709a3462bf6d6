#include <gtest/gtest.h>

#include "game/core/game_run.h"
#include "game/ui/styles/color_tones.h"
#include "game/ui/styles/vui_style_resource.h"

namespace {
void ExpectNear(Color a, Color b) {
  for (float Color::*channel : {&Color::R, &Color::G, &Color::B, &Color::A}) EXPECT_NEAR(a.*channel, b.*channel, 1e-5f);
}
}  // namespace

TEST(Styles, TonesKeepTheHue) {
  ExpectNear(Darkened({1, 1, 1}, 0.5f), {0.5f, 0.5f, 0.5f});
  ExpectNear(Lightened({0, 0, 0}, 0.25f), {0.25f, 0.25f, 0.25f});
  ExpectNear(Darkened({1, 0, 0, 0.5f}, 0.5f), {0.5f, 0, 0, 0.5f});
  ExpectNear(Lightened({0.2f, 0.4f, 0.6f}, 0.5f), {0.55f, 0.7f, 0.85f});  // saturation 0.5 at lightness 0.7
}

TEST(Styles, ASchemeGrowsFromItsPrimaryColor) {
  GameRun game;
  const auto style = MakeAsset<VUIStyleResource>();
  style->GenerateColorSchemeFromPrimaryColor();
  const float grey = 128 / 255.0f;
  ExpectNear(style->TextColor, {0, 0, 0});
  ExpectNear(style->ButtonColors.Pressed, {0.9f, 0.9f, 0.9f});
  ExpectNear(style->ButtonTextColors.Disabled, {grey / 2, grey / 2, grey / 2});
  ExpectNear(style->ToggleButtonColors.Pressed, {0.5f, 0.5f, 0.5f});
  ExpectNear(style->ToggleSwitchColors.Disabled, style->ToggleSwitchInactiveColor);
}
