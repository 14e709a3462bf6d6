#include "game/promotion/tray/cross_promo_ui.h"

#include <algorithm>

#include "game/core/values/colors.h"
#include "game/promotion/tray/cross_promo_configuration.h"
#include "game/promotion/tray/drawer_user_activity.h"
#include "game/touch/widgets/bounded_text.h"
#include "game/touch/widgets/ui_button.h"
#include "game/touch/widgets/ui_panel.h"
#include "game/ui/styles/vui_style_resource.h"
#include "game/visuals/cameras/camera_manager.h"
#include "game/visuals/sprites/vantor_sprite.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"

TYPE(CrossPromoUI, "Vantor.CrossPromo.CrossPromoUI") {
  type.Base<Component>();
  type.Field("Root", &CrossPromoUI::_root);
  type.Field("Bar", &CrossPromoUI::_bar);
  type.Field("Panel", &CrossPromoUI::_panel);
  type.Field("Begin", &CrossPromoUI::_begin);
  type.Field("End", &CrossPromoUI::_end);
  type.Field("Label", &CrossPromoUI::_label);
  type.Field("AdvertisementText", &CrossPromoUI::_advertisementText);
  type.Field("Knob", &CrossPromoUI::_knob);
  type.Field("Arrow", &CrossPromoUI::_arrow);
  type.Field("Background", &CrossPromoUI::_background);
  type.Field("DarkenedBackgrounds", &CrossPromoUI::_darkenedBackgrounds);
}

namespace {
constexpr float LeastWidth = 860;  // of a screen, for icons of their full size
constexpr float Margin = 20;       // between the screen's edge and the icons
}  // namespace

void CrossPromoUI::OnWake() {
  _knob->ButtonFiredResponse.Add(this, &CrossPromoUI::OnKnobFired);
  SetupBackground();
  Hide({.Immediately = true, .HidesButton = true});
}

void CrossPromoUI::SetupBackground() {
  const Ref<VUIStyle> style = VUIStyle::Instance();
  if (!style || !style->Style()) return;
  const Color color = style->Style()->PrimaryColor;
  for (const Ref<VantorSprite>& part : _background) part->Tint = color;
  for (const Ref<VantorSprite>& part : _darkenedBackgrounds) part->Tint = Darken(color, 0.5f);
}

void CrossPromoUI::SetVisible(bool visible, bool instant) {
  _isVisible = visible;
  _root->SetActive(visible);
  for (const Ref<UIPanel>& panel : {_bar, _panel}) {
    if (!visible || instant || panel->IsHidden()) continue;
    panel->HideImmediate();
    panel->Show({.PlaySFX = false});
  }
  visible ? Visible(instant) : Invisible(instant);
}

void CrossPromoUI::SetToAnchor(eScreenPosition edge) {
  const float sign = edge == eScreenPosition::BOTTOM ? 1 : -1;
  const Ref<Camera> camera = CameraManager::Instance().GUICamera();
  _root->SetLocalPosition({0, -sign * (camera ? camera->OrthographicSize : 384), 0});
  for (const Ref<UIPanel>& panel : {_bar, _panel})
    panel->HiddenPositionDiff.y = -sign * std::abs(panel->HiddenPositionDiff.y);
  // At the upper edge it hangs the other way up, but for what one reads and looks at.
  for (int i = 0; i < _panel->OwnObject().ChildCount(); ++i) {
    SceneObject& part = _panel->OwnObject().Child(i);
    const Vec3 position = part.LocalPosition(), scale = part.LocalScale();
    const bool staysUpright = _label == part || _begin->Parent() == part;
    part.SetLocalPosition({position.x, sign * std::abs(position.y), position.z});
    if (!staysUpright) part.SetLocalScale({scale.x, sign * std::abs(scale.y), scale.z});
  }
  Hide({.Immediately = true, .HidesButton = true});
}

void CrossPromoUI::Configure(const CrossPromoConfiguration& configuration) {
  _configuration = configuration;
  _bar->AnimationDuration = _panel->AnimationDuration = configuration.TrayPopUpTime;
  _advertisementText->DefaultText = configuration.AdText;
  _advertisementText->SetKey(configuration.AdTextLocalizationKey);
  UpdateTrayScale();
}

// Narrow screens have less room.
void CrossPromoUI::UpdateTrayScale() {
  const Ref<Camera> camera = CameraManager::Instance().GUICamera();
  if (!camera || !_configuration) return;
  _screen = Vec2(Screen::Size());
  const float width = 2 * camera->OrthographicSize * camera->Aspect();
  const float shown = _configuration->TrayScale(_screen) * std::min(1.0f, width / LeastWidth);
  const float half = width / shown / 2;
  _root->SetLocalScale({shown, shown, 1});
  const auto moveTo = [](const Ref<SceneObject>& object, float x) {
    Vec3 position = object->LocalPosition();
    position.x = x;
    object->SetLocalPosition(position);
  };
  moveTo(_begin, Margin - half);
  moveTo(_end, half - Margin);
  const float side = _configuration->AdTextPosition == eAdTextPosition::RIGHT ? 1 : -1;
  moveTo(_label, (half - 100) * side);
  moveTo(_knob->OwnObject(), (half - 130) * -side);  // clear of what stands in the middle
  TrayScaleChange();
}

void CrossPromoUI::ShowKnob(bool isShown) {
  _knob->OwnObject().SetActive(isShown);
  _arrow->SwitchSprite(_isTrayOpen ? "down" : "up");
}

void CrossPromoUI::Show(bool mayClose) {
  if (std::exchange(_isTrayOpen, true)) return;
  DrawerUserActivity::OpenVNDrawer();
  DrawerUserActivity::AddTelemetry("drawer_displayed", "true");
  _second = 0;
  TrayOpened();
  ShowKnob(mayClose);
  _bar->Show({.PlaySFX = false});
  _panel->Show();
}

void CrossPromoUI::Hide(const Closing& closing) {
  const bool wasOpen = std::exchange(_isTrayOpen, false);
  if (wasOpen) TrayClosed();
  ShowKnob(true);
  if (closing.Immediately) {
    _panel->HideImmediate();
  } else if (wasOpen) {
    _panel->Hide();
  }
  if (!closing.HidesButton) return _bar->Show({.PlaySFX = false});
  closing.Immediately ? _bar->HideImmediate() : _bar->Hide({.PlaySFX = false});
}

void CrossPromoUI::OnUpdate() {
  if (_screen != Vec2(Screen::Size())) UpdateTrayScale();
  if (!_isTrayOpen || (_second += Time::Delta()) < 1) return;
  _totalTimeSpent += std::exchange(_second, 0.0f);
  DrawerUserActivity::AddTelemetry("duration", std::to_string(int(_totalTimeSpent)));
}
