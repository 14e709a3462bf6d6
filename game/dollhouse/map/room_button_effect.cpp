#include "animation/tween.h"
#include "game/ui/buttons/vui_button_effect.h"
#include "object/type.h"

// The room behind a button of the map lights up and comes forward under the finger.
class RoomButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 protected:
  void OnButtonPressed(IVUIButton& button) override;
  void OnButtonDeselected(IVUIButton& button) override;

 private:
  Ref<SceneObject> _room;  // grows forward, away from its back wall
  Ref<SceneObject> _light;
  Tween _back;
  bool _isForward = false;
};

TYPE(RoomButtonEffect, "Vantor.VIX.UI.RoomButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("Room", &RoomButtonEffect::_room);
  type.Field("Light", &RoomButtonEffect::_light);
}

void RoomButtonEffect::OnButtonPressed(IVUIButton&) {
  constexpr float Forward = 1.13f;
  _isForward = true;
  _back.Stop();
  _light->SetActive(true);
  Tweens::Scale(_room, Vec3(Forward), 0.22f).With(Ease::OutBack);
}

void RoomButtonEffect::OnButtonDeselected(IVUIButton&) {
  if (!std::exchange(_isForward, false)) return;
  constexpr float Seen = 0.3f;  // even if the finger was quick
  _back = Tweens::Scale(_room, Vec3(1), 0.25f).After(Seen).Then({this, [this] { _light->SetActive(false); }});
}
