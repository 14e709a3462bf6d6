#include "canvas/graphic.h"
#include "game/ui/buttons/ivui_button.h"
#include "game/ui/styles/vui_style_resource.h"
#include "object/type.h"

// Takes the style's background colour; switched off, its image goes with it.
class VUIBackground : public Component, public IVUIElement, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;

 protected:
  void OnWake() override;
  void OnEnabled() override { SetImageEnabled(true); }
  void OnDisabled() override { SetImageEnabled(false); }

 private:
  void SetImageEnabled(bool isEnabled);
  Handle<VUIStyleResource> _style;
};

TYPE(VUIBackground, "Vantor.UI.Components.VUIBackground") {
  type.Base<Component>();
  type.Field("Style", &VUIBackground::_style);
}

void VUIBackground::OnWake() { SetStyle(_style); }

void VUIBackground::SetStyle(Handle<VUIStyleResource> style) {
  if (!style) return;
  _style = style;
  if (const Ref<Image> image = GetComponent<Image>()) image->SetOwnColor(style->BackgroundColor);
}

void VUIBackground::SetImageEnabled(bool isEnabled) {
  if (const Ref<Image> image = GetComponent<Image>()) image->SetEnabled(isEnabled);
}
