#include "game/ui/widgets/vui_expandable_section.h"

#include "game/ui/styles/vui_style_resource.h"
#include "object/type.h"

// Colours the pictures that lie over a section.
class VUIExpandableSectionOverlay : public Component, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;

 private:
  std::vector<Ref<Image>> _images;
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
  for (const Ref<Image>& image : _images)
    if (image) image->SetOwnColor(style->BackgroundColor);
}
