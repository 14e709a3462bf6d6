#pragma once
// CharacterPreviewRotator: turns the doll that stands before its wardrobe. A slider says how far: from 0 to 1 it is
// once round, and further on begins anew.
//
//   "CharacterPreviewRotator": { "CharacterAnchor": "/Stage/Anchor", "Slider": "Slider" }
//   "wire": [{ "on": "Slider.ValueChanged", "call": "CharacterPreviewRotator.OnSliderValueChanged" }]
#include "animation/tween.h"
#include "game/core/time/timer.h"
#include "scene/component.h"

class Slider;

class ICharacterPreviewRotator {
 public:
  virtual ~ICharacterPreviewRotator() = default;
  Event<Ref<ICharacterPreviewRotator>> GameRotationDone;  // also when a finger has broken it off
  virtual void ResetRotation() = 0;                       // back to where it looks at the child
  virtual void Spin() = 0;                                // once round
};

class CharacterPreviewRotator : public Component, public ICharacterPreviewRotator {
  DESCRIBED;

 public:
  CharacterPreviewRotator();

  void ResetRotation() override;
  void Spin() override;
  void TurnTowards(Vec3 place);    // until this place on the doll can be seen; not at all if it can be already
  void ToggleStatus(bool active);  // whether a finger turns it
  void OnQuit();                   // the screen is being left: it turns back, and stays so
  float GetRotation() const;
  void SetRotation(float value);
  void OnSliderValueChanged(float value);

 protected:
  void OnDestroyed() override;

 private:
  void Rotate(float to, float seconds, Ease ease);
  void OnGameRotationCompleted() { GameRotationDone(*this); }
  void OnPlayerRotationStopped() { _rotationStopped(); }

  Ref<SceneObject> _characterAnchor;
  Ref<Slider> _slider;
  float _rotationDuration = 0.3f, _spinDuration = 1;
  Event<> _playerRotationStarted, _rotationStopped;

  bool _isGameRotation = false, _hasQuit = false;
  AutoTimer _rotationRelease;  // a finger that has rested so long has let go
  Tween _gameRotation;
};
