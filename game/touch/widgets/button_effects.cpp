// What a UIButton on the same object does to an object while it is pressed, in data alone:
//
//   "UIButtonScaleEffect": { "DownScale": 0.92 }
#include <algorithm>

#include "game/core/time/delay_call.h"
#include "game/touch/widgets/ui_button.h"
#include "game/visuals/sprites/vantor_sprite.h"
#include "loop/time.h"
#include "object/type.h"

// Connects an effect to the button beside it. A derived class says what down and up look like;
// fire and cancel fall back to up. Its OnWake must call this one before it uses Target(), which
// has no object until then.
class UIButtonEffect : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;
  virtual void OnButtonDown() = 0;
  virtual void OnButtonUp() = 0;
  virtual void OnButtonFire() { OnButtonUp(); }
  // Up can run more than once for one press, so an override should set the state of rest and not
  // undo a step.
  virtual void OnButtonCancel() { OnButtonUp(); }

  SceneObject& Target() const { return *_sceneObjectToEffect; }

 private:
  Ref<SceneObject> _sceneObjectToEffect;  // none: its own
};

// Sets one of two fixed scales and does not multiply the present one, so repeated calls do not add
// up.
class UIButtonScaleEffect : public UIButtonEffect {
  DESCRIBED;

 protected:
  void OnWake() override;
  void OnButtonDown() override;
  void OnButtonUp() override;

 private:
  Vec3 _downScale{1, 1, 1};
  bool _useScaleByFactor = false;  // then a factor of its own scale takes the place of _downScale
  float _scaleByFactor = 1;
  Vec3 _initialScale{1, 1, 1};
};

// Moves the object as well as scaling it. The scale at rest is read on waking; the position can be
// read later, for objects that are still being placed by then.
class UIButtonScaleAndOffsetEffect : public UIButtonScaleEffect {
  DESCRIBED;

 public:
  enum class SetupTiming { OnWake = 0, OnStart = 1, LateStart = 2 };

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnButtonDown() override;
  void OnButtonUp() override;

 private:
  void ReadPosition();
  // The position at rest is zero until ReadPosition has run.
  Vec3 _offset, _initialPosition;
  SetupTiming _setupTiming = SetupTiming::OnWake;  // when the object stands where it rests
};

// Tints a VantorSprite, as buttons on canvases are tinted.
class UIButtonTintEffect : public UIButtonEffect {
  DESCRIBED;

 protected:
  void OnWake() override;
  void OnUpdate() override;
  // Down and up merely note the goal; OnUpdate does the fading.
  void OnButtonDown() override { _isDown = true; }
  void OnButtonUp() override { _isDown = false; }

 private:
  Color _downTint, _initialTint;
  float _fadeSeconds = 0.1f, _share = 0;  // unscaled; of the tint, at present
  bool _isDown = false;
  Ref<VantorSprite> _sprite;
};

TYPE(UIButtonEffect, "Vantor.UI.Components.UIButtonEffects.UIButtonEffect") {
  type.Base<Component>();
  type.Field("SceneObjectToEffect", &UIButtonEffect::_sceneObjectToEffect);
}
TYPE(UIButtonScaleEffect, "Vantor.UI.Components.UIButtonEffects.UIButtonScaleEffect") {
  type.Base<UIButtonEffect>();
  type.Field("DownScale", &UIButtonScaleEffect::_downScale);
  type.Field("UseScaleByFactor", &UIButtonScaleEffect::_useScaleByFactor);
  type.Field("ScaleByFactor", &UIButtonScaleEffect::_scaleByFactor);
}
TYPE(UIButtonScaleAndOffsetEffect::SetupTiming, "Vantor.UI.Components.UIButtonEffects.SetupTiming") {
  type.Member("OnWake", UIButtonScaleAndOffsetEffect::SetupTiming::OnWake);
  type.Member("OnStart", UIButtonScaleAndOffsetEffect::SetupTiming::OnStart);
  type.Member("LateStart", UIButtonScaleAndOffsetEffect::SetupTiming::LateStart);
}
TYPE(UIButtonScaleAndOffsetEffect, "Vantor.UI.Components.UIButtonEffects.UIButtonScaleAndOffsetEffect") {
  type.Base<UIButtonScaleEffect>();
  type.Field("Offset", &UIButtonScaleAndOffsetEffect::_offset);
  type.Field("SetupTiming", &UIButtonScaleAndOffsetEffect::_setupTiming);
}

TYPE(UIButtonTintEffect, "Vantor.UI.Components.UIButtonEffects.UIButtonTintEffect") {
  type.Base<UIButtonEffect>();
  type.Field("DownTint", &UIButtonTintEffect::_downTint);
  type.Field("FadeSeconds", &UIButtonTintEffect::_fadeSeconds).NonNegative();
}

void UIButtonEffect::OnWake() {
  // Comes before the early return, so that Target() is valid for derived classes even where there
  // is no button.
  if (!_sceneObjectToEffect) _sceneObjectToEffect = OwnObject();
  const Ref<UIButton> button = GetComponent<UIButton>();
  if (!button) return;
  // These point to virtual methods, so the overrides of the derived class are what gets called.
  button->ButtonDownResponse.Add(this, &UIButtonEffect::OnButtonDown);
  button->ButtonUpResponse.Add(this, &UIButtonEffect::OnButtonUp);
  button->ButtonFiredResponse.Add(this, &UIButtonEffect::OnButtonFire);
  button->ButtonCancelResponse.Add(this, &UIButtonEffect::OnButtonCancel);
}

void UIButtonScaleEffect::OnWake() {
  UIButtonEffect::OnWake();
  // Read once. A scale that others set later is lost with the next release.
  _initialScale = Target().LocalScale();
  // A scale of (2, 2, 1) with a factor of 0.5 gives (1, 1, 0.5); DownScale from data is
  // overwritten.
  if (_useScaleByFactor) _downScale = _initialScale * _scaleByFactor;
}
void UIButtonScaleEffect::OnButtonDown() { Target().SetLocalScale(_downScale); }
void UIButtonScaleEffect::OnButtonUp() { Target().SetLocalScale(_initialScale); }

void UIButtonScaleAndOffsetEffect::OnWake() {
  UIButtonScaleEffect::OnWake();
  if (_setupTiming == SetupTiming::OnWake) ReadPosition();
}
void UIButtonScaleAndOffsetEffect::OnStart() {
  if (_setupTiming == SetupTiming::OnStart) ReadPosition();
  // A frame later, so that a position set while other objects start is the one that is read.
  if (_setupTiming == SetupTiming::LateStart) DelayCall::ByOneFrame(this, &UIButtonScaleAndOffsetEffect::ReadPosition);
}
void UIButtonScaleAndOffsetEffect::ReadPosition() { _initialPosition = Target().LocalPosition(); }
void UIButtonScaleAndOffsetEffect::OnButtonDown() {
  // Counted from the position at rest and not from the present one: with an offset of -5, two
  // downs in a row still give -5.
  Target().SetLocalPosition(_initialPosition + _offset);
  UIButtonScaleEffect::OnButtonDown();
}
void UIButtonScaleAndOffsetEffect::OnButtonUp() {
  Target().SetLocalPosition(_initialPosition);
  UIButtonScaleEffect::OnButtonUp();
}

void UIButtonTintEffect::OnWake() {
  UIButtonEffect::OnWake();
  // Inactive objects are searched as well, so a sprite that is hidden on waking is found. If there
  // is none, OnUpdate does nothing.
  _sprite = Target().GetBelow<VantorSprite>(Inactive::Include);
  if (_sprite) _initialTint = _sprite->Tint;
}
void UIButtonTintEffect::OnUpdate() {
  const float wanted = _isDown ? 1 : 0;
  // Once the goal is reached the tint is no longer written, so others may change it until the next
  // press. The fade then starts from the tint read on waking.
  if (!_sprite || _share == wanted) return;
  // With 0.1 seconds and a frame of 0.02 the step is 0.2, which makes five frames. Zero seconds
  // give a step of 1, the whole way at once.
  const float step = _fadeSeconds > 0 ? Time::RawDelta() / _fadeSeconds : 1;
  // Goes towards the goal by one step at most and does not pass it: from 0.9 with a step of 0.2 it
  // lands on 1. A release halfway turns back from the share reached so far, without a jump.
  _share = std::clamp(wanted, _share - step, _share + step);
  _sprite->Tint = Mix(_initialTint, _downTint, _share);
}
