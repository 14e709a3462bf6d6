// The tab "Dynamic Resolution": holds the render scale at a value, from launch to launch, until it is automatic again.
#include "canvas/label.h"
#include "canvas/scroll_bar.h"
#include "data/preferences.h"
#include "data/text.h"
#include "object/type.h"
#include "render/quality.h"

class DynamicResolutionContentTabUI : public Component {
  DESCRIBED;

 public:
  void SetDynamicResolutionScaleRatio(float ratio);
  void SetAutomatic();

 protected:
  void OnWake() override { Show(); }

 private:
  static constexpr const char* RatioKey = "DynamicResolutionService.ScaleRatio";
  void Show();

  Ref<Slider> _slider;
  Ref<Label> _state;
};

TYPE(DynamicResolutionContentTabUI, "Vantor.DynamicResolution.Debugging.DynamicResolutionContentTabUI") {
  type.Base<Component>();
  type.Field("Slider", &DynamicResolutionContentTabUI::_slider);
  type.Field("State", &DynamicResolutionContentTabUI::_state);
  type.Method("SetDynamicResolutionScaleRatio", &DynamicResolutionContentTabUI::SetDynamicResolutionScaleRatio);
  type.Method("SetAutomatic", &DynamicResolutionContentTabUI::SetAutomatic);
}

void DynamicResolutionContentTabUI::SetDynamicResolutionScaleRatio(float ratio) {
  Preferences::Set(RatioKey, ratio);
  Quality::SetRenderScale(ratio, ratio);
  Show();
}

void DynamicResolutionContentTabUI::SetAutomatic() {
  Preferences::Delete(RatioKey);
  Quality::SetRenderScale(1, 1);
  Show();
}

void DynamicResolutionContentTabUI::Show() {
  const float ratio = Quality::RenderScale().x;
  const bool isHeld = Preferences::Find(RatioKey).Get<float>();
  _slider->SetQuietly(ratio);
  _state->SetText((isHeld ? "Held at " : "Automatic, now ") + FixedText(ratio, 2));
}
