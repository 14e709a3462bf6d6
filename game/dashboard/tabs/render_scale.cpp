// The tab "Dynamic Resolution": holds the render scale at a value, from launch to launch, until it is automatic again.
// A second slider shows the sprites of rooms as smaller screens do, until the game ends.
#include "canvas/label.h"
#include "canvas/scroll_bar.h"
#include "data/preferences.h"
#include "data/text.h"
#include "game/core/services/core_services.h"
#include "game/platform/performance/dynamic_resolution_service.h"
#include "game/visuals/sprites/vantor_sprite.h"
#include "object/type.h"

class DynamicResolutionContentTabUI : public Component {
  DESCRIBED;

 public:
  void SetDynamicResolutionScaleRatio(float ratio);
  void SetAutomatic();
  void SetSpriteScreenScale(float scale) { VantorSprite::SetScreenScale(scale); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Show();

  Ref<IDynamicResolutionService> _service;
  Ref<Slider> _slider, _sprites;
  Ref<Label> _state;
};

TYPE(DynamicResolutionContentTabUI, "Vantor.DynamicResolution.Debugging.DynamicResolutionContentTabUI") {
  type.Base<Component>();
  type.Field("Slider", &DynamicResolutionContentTabUI::_slider);
  type.Field("Sprites", &DynamicResolutionContentTabUI::_sprites);
  type.Field("State", &DynamicResolutionContentTabUI::_state);
  type.Method("SetDynamicResolutionScaleRatio", &DynamicResolutionContentTabUI::SetDynamicResolutionScaleRatio);
  type.Method("SetSpriteScreenScale", &DynamicResolutionContentTabUI::SetSpriteScreenScale);
  type.Method("SetAutomatic", &DynamicResolutionContentTabUI::SetAutomatic);
}

void DynamicResolutionContentTabUI::OnEnabled() {
  _service = CoreServices::Get<IDynamicResolutionService>();
  if (_service) _service->ScaleChanged.Add(this, &DynamicResolutionContentTabUI::Show);
  _slider->SetQuietly(_service ? _service->Scale() : 1);
  Show();
}

void DynamicResolutionContentTabUI::OnDisabled() {
  if (_service) _service->ScaleChanged.Remove(this, &DynamicResolutionContentTabUI::Show);
}

void DynamicResolutionContentTabUI::SetDynamicResolutionScaleRatio(float ratio) {
  if (_service) Preferences::Set(DynamicResolutionService::RatioKey, ratio);  // it follows in the next frame
  Show();
}

void DynamicResolutionContentTabUI::SetAutomatic() {
  Preferences::Delete(DynamicResolutionService::RatioKey);
  Show();
}

void DynamicResolutionContentTabUI::Show() {
  const float ratio = _service ? _service->Scale() : 1;
  const bool isHeld = Preferences::Find(DynamicResolutionService::RatioKey).Get<float>();
  if (!isHeld) _slider->SetQuietly(ratio);
  _sprites->SetQuietly(VantorSprite::ScreenScale());
  _state->SetText((isHeld ? "Held at " : "Automatic, now ") + FixedText(ratio, 2));
}
