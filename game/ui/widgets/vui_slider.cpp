#include "game/ui/widgets/vui_slider.h"

#include "object/type.h"

TYPE(VUISlider, "Vantor.UI.Components.VUISlider") {
  type.Base<Slider>();
  type.Field("Background", &VUISlider::_background);
  type.Field("Handle", &VUISlider::_handle);
  type.Field("FillImage", &VUISlider::_fill);
  type.Event("DragStarted", &VUISlider::DragStarted);
  type.Event("DragEnded", &VUISlider::DragEnded);
  type.Event("ValueUpdated", &VUISlider::ValueUpdated);
}
TYPE(VUISliderHandle, "Vantor.UI.Components.VUISliderHandle") { type.Base<VUIImage>(); }

void VUISlider::OnEnabled() {
  Slider::OnEnabled();
  ValueChanged.Add(this, &VUISlider::OnValueChanged);
}

void VUISlider::OnDisabled() {
  Slider::OnDisabled();
  ValueChanged.Remove(this, &VUISlider::OnValueChanged);
}
