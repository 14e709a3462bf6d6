#pragma once
// What a UIButton on the same object does to an object while it is pressed, in data alone:
//
//   "UIButtonScaleEffect": { "DownScale": 0.92 }
#include "game/touch/widgets/ui_button.h"

class UIButtonEffect : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;
  virtual void OnButtonDown() = 0;
  virtual void OnButtonUp() = 0;
  virtual void OnButtonFire() { OnButtonUp(); }
  virtual void OnButtonCancel() { OnButtonUp(); }

  SceneObject& Target() const { return *_sceneObjectToEffect; }

 private:
  Ref<SceneObject> _sceneObjectToEffect;  // none: its own
};

class UIButtonScaleEffect : public UIButtonEffect {
  DESCRIBED;

 public:
  void ResetSize() { OnButtonUp(); }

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
  Vec3 _offset, _initialPosition;
  SetupTiming _setupTiming = SetupTiming::OnWake;  // when the object stands where it rests
};

// Tints a VantorSprite, as buttons on canvases are tinted.
class UIButtonTintEffect : public UIButtonEffect {
  DESCRIBED;

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnButtonDown() override { _isDown = true; }
  void OnButtonUp() override { _isDown = false; }

 private:
  Color _downTint, _initialTint;
  float _fadeSeconds = 0.1f, _share = 0;  // unscaled; of the tint, at present
  bool _isDown = false;
  Ref<VantorSprite> _sprite;
};
