#include "game/ui/widgets/vui_expandable_section.h"

#include "game/ui/styles/vui_style_resource.h"
#include "object/type.h"

// Colours the pictures that lie over a section.
class VUIExpandableSectionOverlay : public Component, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;
  void SetColor(Color color);

 protected:
  void OnWake() override { _style ? SetStyle(_style) : SetColor(_color); }

 private:
  std::vector<Ref<Image>> _images;
  Handle<VUIStyleResource> _style;  // its background colour counts before Color
  Color _color;
};

TYPE(VUIExpandableSection, "Vantor.UI.Components.VUIExpandableSection") {
  type.Base<Component>();
  type.Field("Expandable", &VUIExpandableSection::_expandable);
  type.Field("Toggle", &VUIExpandableSection::_toggle);
  type.Field("StateIndicator", &VUIExpandableSection::_stateIndicator);
}
TYPE(VUIExpandableSectionOverlay, "Vantor.UI.Components.VUIExpandableSectionOverlay") {
  type.Base<Component>();
  type.Field("Images", &VUIExpandableSectionOverlay::_images);
  type.Field("Style", &VUIExpandableSectionOverlay::_style);
  type.Field("Color", &VUIExpandableSectionOverlay::_color);
}

void VUIExpandableSection::OnEnabled() {
  if (_toggle) _toggle->ValueChanged.Add(this, &VUIExpandableSection::OnToggled);
}

void VUIExpandableSection::OnDisabled() {
  if (_toggle) _toggle->ValueChanged.Remove(this, &VUIExpandableSection::OnToggled);
}

void VUIExpandableSection::OnToggled(bool isOn) {
  if (_stateIndicator) _stateIndicator->Next();
  if (!_expandable) return;
  isOn ? _expandable->Open() : _expandable->Close();
}

void VUIExpandableSectionOverlay::SetStyle(Handle<VUIStyleResource> style) {
  if (!style) return;
  _style = style;
  SetColor(style->BackgroundColor);
}

void VUIExpandableSectionOverlay::SetColor(Color color) {
  _color = color;
  for (const Ref<Image>& image : _images)
    if (image) image->SetOwnColor(color);
}
