/*
 * Checks the scheme that a style with default colours generates from its primary colour, one
 * sample from each group of derived colours.
 */
#include <gtest/gtest.h>

#include "game/core/game_run_fixture.h"
#include "game/ui/styles/vui_style_resource.h"

namespace {
// Compares channel by channel with a small tolerance, since mixing leaves rounding errors.
void ExpectNear(Color a, Color b) {
  for (float Color::*channel : {&Color::R, &Color::G, &Color::B, &Color::A}) EXPECT_NEAR(a.*channel, b.*channel, 1e-5f);
}
}  // namespace

TEST(Styles, ASchemeGrowsFromItsPrimaryColor) {
  GameRun game;
  const auto style = MakeAsset<VUIStyleResource>();
  style->GenerateColorSchemeFromPrimaryColor();
  // The default disabled colour; black text mixed halfway with it gives half this grey.
  const float grey = 128 / 255.0f;
  ExpectNear(style->TextColor, {0, 0, 0});
  ExpectNear(style->ButtonColors.Pressed, {0.9f, 0.9f, 0.9f});
  ExpectNear(style->ButtonTextColors.Disabled, {grey / 2, grey / 2, grey / 2});
  ExpectNear(style->ToggleButtonColors.Pressed, {0.5f, 0.5f, 0.5f});
  ExpectNear(style->ToggleSwitchColors.Disabled, style->ToggleSwitchInactiveColor);
}
