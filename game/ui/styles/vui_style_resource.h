#pragma once
// VUIStyleResource: the colours of all widgets of a screen.
//
//   if (const auto style = VUIStyle::Instance()) label->SetOwnColor(style->Style()->TextColor);
//
// Data may state all of them, or a primary colour and a "Scheme" that the others grow from. Views hand their style to
// everything below them that is an IVUIStylable.
#include "assets/assets.h"
#include "canvas/selectable.h"
#include "game/core/services/singleton.h"
#include "game/ui/styles/style_mask.h"
#include "render/shader.h"

class Authoring;

struct GrayscaleColorBlock {
  Color BaseColor, HighlightColor, OutlineColor;
};

enum class ColorScheme { AsAuthored, FromPrimaryColor, FromPrimaryColorForAppleTv };

class VUIStyleResource : public Asset {
  DESCRIBED;

 public:
  static constexpr ColorBlock NoColors{{0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}, 0, 0};

  Color PrimaryColor{0, 0, 0}, NeutralColor, DisabledColor{128 / 255.0f, 128 / 255.0f, 128 / 255.0f};
  Color TextColor{0, 0, 0}, BackgroundColor{0, 0, 0};
  float DarkeningFactor = 0.5f;
  ColorBlock ButtonColors, ButtonTextColors = NoColors;
  ColorBlock ToggleButtonColors, ToggleButtonTextColors = NoColors;
  ColorBlock ToggleSwitchColors;
  Color ToggleSwitchActiveColor{57 / 255.0f, 185 / 255.0f, 126 / 255.0f};
  Color ToggleSwitchInactiveColor{213 / 255.0f, 217 / 255.0f, 218 / 255.0f};
  GrayscaleColorBlock GrayscaleColors;
  Handle<Shader> GrayscaleShader;

  // For pictures that take the style's colours; none without a shader.
  const Handle<Material>& GrayscaleMaterial() const { return _grayscaleMaterial; }

  static bool ShouldStyleBackground(VUIStyleMask mask) { return Has(mask, VUIStyleMask::Background); }
  static bool ShouldStyleText(VUIStyleMask mask) { return Has(mask, VUIStyleMask::Text); }

  // Selected colours, multipliers and fades stay as they are.
  void GenerateColorSchemeFromPrimaryColor();
  void InitializeAppleTvColors();

 protected:
  void OnLoaded() override;
  void OnUnloaded() override { _grayscaleMaterial = nullptr; }

 private:
  void Author(Authoring& authoring);
  void TakeOverPrimaryColor();
  ColorScheme _scheme = ColorScheme::AsAuthored;
  Handle<Material> _grayscaleMaterial;
};

class IVUIStylable {
 public:
  virtual ~IVUIStylable() = default;
  virtual void SetStyle(Handle<VUIStyleResource> style) = 0;
};

// The style of screens that have none of their own.
class VUIStyle : public ScriptableSingleton<VUIStyle> {
  DESCRIBED;

 public:
  static ResourcePathAttribute ResourcePath() { return {"UI/VUIStyle"}; }
  const Handle<VUIStyleResource>& Style() const { return _styleResource; }

 private:
  Handle<VUIStyleResource> _styleResource;
};
