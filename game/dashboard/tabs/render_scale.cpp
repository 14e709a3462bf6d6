// The tab "Dynamic Resolution": holds the render scale at a value, from launch to launch, until it is automatic again.
#include "canvas/label.h"
#include "canvas/scroll_bar.h"
#include "data/preferences.h"
#include "data/text.h"
#include "game/dashboard/dashboard.h"
#include "object/type.h"
#include "render/quality.h"

namespace {
constexpr const char* RatioKey = "DynamicResolutionService.ScaleRatio";
}

class DynamicResolutionContentTab : public ContentTab {
 public:
  void Load() override;
};

class DynamicResolutionContentTabUI : public Component {
  DESCRIBED;

 public:
  void SetDynamicResolutionScaleRatio(float ratio);
  void SetAutomatic();

 protected:
  void OnWake() override { Show(); }

 private:
  void Show();

  Ref<Slider> _slider;
  Ref<Label> _state;
};

TYPE(DynamicResolutionContentTab, "Vantor.DynamicResolution.Debugging.DynamicResolutionContentTab") {
  type.Base<ContentTab>();
}
TYPE(DynamicResolutionContentTabUI, "Vantor.DynamicResolution.Debugging.DynamicResolutionContentTabUI") {
  type.Base<Component>();
  type.Field("Slider", &DynamicResolutionContentTabUI::_slider);
  type.Field("State", &DynamicResolutionContentTabUI::_state);
  type.Method("SetDynamicResolutionScaleRatio", &DynamicResolutionContentTabUI::SetDynamicResolutionScaleRatio);
  type.Method("SetAutomatic", &DynamicResolutionContentTabUI::SetAutomatic);
}

void DynamicResolutionContentTab::Load() {
  ContentTab::Load();
  if (const float ratio = Preferences::Get(RatioKey, 0.0f); ratio > 0 && ratio <= 1)
    Quality::SetRenderScale(ratio, ratio);
}

void DynamicResolutionContentTabUI::SetDynamicResolutionScaleRatio(float ratio) {
  Preferences::Set(RatioKey, ratio);
  Quality::SetRenderScale(ratio, ratio);
  if (const auto tab = Dashboard::GetContent<DynamicResolutionContentTab>()) tab->UpdatePrewarmState(true);
  Show();
}

void DynamicResolutionContentTabUI::SetAutomatic() {
  Preferences::Delete(RatioKey);
  Quality::SetRenderScale(1, 1);
  if (const auto tab = Dashboard::GetContent<DynamicResolutionContentTab>()) tab->UpdatePrewarmState(false);
  Show();
}

void DynamicResolutionContentTabUI::Show() {
  const float ratio = Quality::RenderScale().x;
  const bool isHeld = Preferences::Find(RatioKey).Get<float>();
  _slider->SetQuietly(ratio);
  _state->SetText((isHeld ? "Held at " : "Automatic, now ") + FixedText(ratio, 2));
}
