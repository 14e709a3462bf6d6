/*
 * Describes the style types to the data system and derives a whole scheme from a few colours.
 * While authoring, Author looks at _scheme and runs one of two generators, or neither. Both call
 * TakeOverPrimaryColor first and then overwrite the state colours of each block through Fill. On
 * loading, the grayscale colours go into a material of their own, provided there is a shader.
 */
#include "game/ui/styles/vui_style_resource.h"

#include "authored/authoring.h"
#include "game/core/values/colors.h"
#include "object/type.h"
#include "render/material.h"

TYPE(VUIStyleMask, "Vantor.VUI.VUIStyleMask") {
  // The members are bits, so data can name several and get them combined in one mask.
  type.Flags();
  type.Member("Background", VUIStyleMask::Background);
  type.Member("SoundEffects", VUIStyleMask::SoundEffects);
  type.Member("Text", VUIStyleMask::Text);
  type.Member("Default", VUIStyleMask::Default);
}
TYPE(TargetPlatform, "Vantor.VUI.TargetPlatform") {
  type.Member("Android", TargetPlatform::Android);
  type.Member("Ios", TargetPlatform::Ios);
  type.Member("AppleTv", TargetPlatform::AppleTv);
}
TYPE(ColorScheme, "Vantor.VUI.ColorScheme") {
  type.Member("AsAuthored", ColorScheme::AsAuthored);
  type.Member("FromPrimaryColor", ColorScheme::FromPrimaryColor);
  type.Member("FromPrimaryColorForAppleTv", ColorScheme::FromPrimaryColorForAppleTv);
}
TYPE(GrayscaleColorBlock, "Vantor.VUI.GrayscaleColorBlock") {
  type.Field("BaseColor", &GrayscaleColorBlock::BaseColor);
  type.Field("HighlightColor", &GrayscaleColorBlock::HighlightColor);
  type.Field("OutlineColor", &GrayscaleColorBlock::OutlineColor);
}
TYPE(VUIStyleResource, "Vantor.VUI.VUIStyleResource") {
  type.Field("PrimaryColor", &VUIStyleResource::PrimaryColor);
  type.Field("NeutralColor", &VUIStyleResource::NeutralColor);
  type.Field("DisabledColor", &VUIStyleResource::DisabledColor);
  type.Field("TextColor", &VUIStyleResource::TextColor);
  type.Field("DarkeningFactor", &VUIStyleResource::DarkeningFactor);
  type.Field("BackgroundColor", &VUIStyleResource::BackgroundColor);
  type.Field("ButtonColors", &VUIStyleResource::ButtonColors);
  type.Field("ButtonTextColors", &VUIStyleResource::ButtonTextColors);
  type.Field("ToggleButtonColors", &VUIStyleResource::ToggleButtonColors);
  type.Field("ToggleButtonTextColors", &VUIStyleResource::ToggleButtonTextColors);
  type.Field("ToggleSwitchColors", &VUIStyleResource::ToggleSwitchColors);
  type.Field("ToggleSwitchActiveColor", &VUIStyleResource::ToggleSwitchActiveColor);
  type.Field("ToggleSwitchInactiveColor", &VUIStyleResource::ToggleSwitchInactiveColor);
  type.Field("GrayscaleColors", &VUIStyleResource::GrayscaleColors);
  type.Field("GrayscaleShader", &VUIStyleResource::GrayscaleShader);
  type.Field("Scheme", &VUIStyleResource::_scheme);
  type.Authoring(&VUIStyleResource::Author);
}
TYPE(VUIStyle, "Vantor.VUI.VUIStyle") { type.Field("StyleResource", &VUIStyle::_styleResource); }

namespace {
constexpr Color s_black{0, 0, 0};

// The four colours share a type, so a swapped pair compiles without complaint. The order is
// normal, highlighted, pressed, disabled.
void Fill(ColorBlock& block, Color normal, Color highlighted, Color pressed, Color disabled) {
  block.Normal = normal;
  block.Highlighted = highlighted;
  block.Pressed = pressed;
  block.Disabled = disabled;
}
}  // namespace

// With AsAuthored neither line applies and the colours stay as data state them. With the other
// schemes, text, background and grayscale colours and the four states in each block are replaced,
// even where data set them.
void VUIStyleResource::Author(Authoring&) {
  if (_scheme == ColorScheme::FromPrimaryColor) GenerateColorSchemeFromPrimaryColor();
  if (_scheme == ColorScheme::FromPrimaryColorForAppleTv) InitializeAppleTvColors();
}

void VUIStyleResource::TakeOverPrimaryColor() {
  // Text contrasts with the neutral colour, not with the primary one: a white neutral gives black
  // text.
  TextColor = Invert(NeutralColor);
  // In the order base, highlight, outline. The highlight is a default Color, and the outline is
  // the primary colour darkened by DarkeningFactor.
  GrayscaleColors = {PrimaryColor, Color(), Darken(PrimaryColor, DarkeningFactor)};
  BackgroundColor = PrimaryColor;
}

void VUIStyleResource::GenerateColorSchemeFromPrimaryColor() {
  // Has to come first: it sets TextColor, which the next line copies.
  TakeOverPrimaryColor();
  const Color primary = PrimaryColor, neutral = NeutralColor, disabled = DisabledColor, text = TextColor;
  const Color active = ToggleSwitchActiveColor, light = Lighten(primary, 0.25f);
  // Pressing moves the neutral colour a tenth of the way to black, so white becomes 0.9 in each
  // channel.
  Fill(ButtonColors, neutral, neutral, Mix(neutral, s_black, 0.1f), disabled);
  // Disabled text lies halfway between the text colour and the disabled one, so it still carries
  // some of its own tone.
  Fill(ButtonTextColors, text, light, primary, Mix(text, disabled, 0.5f));
  Fill(ToggleButtonColors, neutral, neutral, Mix(neutral, primary, 0.5f), disabled);
  Fill(ToggleButtonTextColors, primary, light, text, Mix(primary, disabled, 0.5f));
  // A disabled switch takes the inactive colour, not DisabledColor as the buttons do.
  Fill(ToggleSwitchColors, active, Darken(active, 0.5f), Darken(active, 0.5f), ToggleSwitchInactiveColor);
}

void VUIStyleResource::InitializeAppleTvColors() {
  // Needed before the fills here too, since ButtonTextColors reads the TextColor it sets.
  TakeOverPrimaryColor();
  const Color primary = PrimaryColor, neutral = NeutralColor, disabled = DisabledColor;
  const Color active = ToggleSwitchActiveColor, inactive = ToggleSwitchInactiveColor;
  // Both tones follow DarkeningFactor, the dim one at a quarter of it: the default of 0.5 darkens
  // by 0.125 and by 0.5.
  const Color dim = Darken(primary, DarkeningFactor * 0.25f), dark = Darken(primary, DarkeningFactor);
  Fill(ButtonColors, neutral, dim, dark, disabled);
  Fill(ButtonTextColors, TextColor, primary, neutral, disabled);
  Fill(ToggleButtonColors, neutral, dim, dark, disabled);
  Fill(ToggleButtonTextColors, s_black, neutral, neutral, disabled);
  Fill(ToggleSwitchColors, active, Darken(inactive, 0.5f), Darken(active, 0.5f), inactive);
}

void VUIStyleResource::OnLoaded() {
  // Without a shader the material stays empty, and users of GrayscaleMaterial have to expect that.
  if (!GrayscaleShader) return;
  _grayscaleMaterial = Material::Make(GrayscaleShader, "Grayscale");
  for (const char* keyword : {"USE_GRAYSCALE_COLORING", "USE_VERTEX_COLORS"})
    _grayscaleMaterial->SetKeyword(keyword, true);
  // The grayscale colours must be final by now: the generators change the fields but do not touch
  // a material that exists already.
  _grayscaleMaterial->Set("_GrayscaleBaseColor", GrayscaleColors.BaseColor);
  _grayscaleMaterial->Set("_GrayscaleHighlightColor", GrayscaleColors.HighlightColor);
  _grayscaleMaterial->Set("_GrayscaleOutlineColor", GrayscaleColors.OutlineColor);
}
