#pragma once
// UIPanel: slides between the place where it is seen and the one where it is hidden.
//
//   panel->Show();
//   panel->Hide({.PlaySFX = false});
//   panel->PanelAnimationComplete.Add(this, &HubButton::OnPanelRests);     // with IsHidden
//
// Called back half-way, it turns round where it is, and tells of its end at once and again when it has arrived. What
// shrinks under a finger is a child of the panel: while it slides, it writes its own scale.
#include "assets/asset_ref.h"
#include "game/core/services/observers.h"
#include "game/touch/widgets/interpolation_animation.h"
#include "object/event.h"

class AudioClip;

struct PanelSlide {
  bool PlaySFX = true;
  bool CanPause = true;  // holds while the whole game is paused
  bool UseUnscaledTime = false;
};

class UIPanel : public Observer {
  DESCRIBED;

 public:
  Event<bool> PanelAnimationComplete;

  virtual void Show(const PanelSlide& slide = {});
  virtual void Hide(const PanelSlide& slide = {});
  void Hide(float duration, const PanelSlide& slide);
  virtual void HideImmediate(bool stopAnimation = true);  // else a running slide goes on to its own end
  void Toggle(bool display);
  void Flip();                                 // to the other side, for buttons wired in data
  bool IsHidden() const { return _isHidden; }  // as asked for last

  Vec3 DisplayedPosition();  // local, unless it is not IsLocal
  Vec3 HiddenPositionDiff;   // from there
  float AnimationDuration = 0.3f;

 protected:
  void OnStart() override;
  virtual void InterpolationCompleteDelegate(Ref<SceneObject> animated);  // at the end of each slide

 private:
  void Initialize();
  void SlideTo(Vec3 position, float duration, const PanelSlide& slide);
  Vec3 Position() const;
  void SetPosition(Vec3 position);
  void StopSlide();

  bool _isLocal = true;
  bool _shouldHideOnStart = false;  // jumps away as soon as it exists
  bool _isHiddenAtStart = false;    // it stands where it is hidden
  Handle<AudioClip> _sfxShow, _sfxHide;
  InterpolationEaseInOutType _easeType = InterpolationEaseInOutType::Quad;
  Vec3 _displayedPosition;
  Ref<InterpolationAnimation> _currentAnimation;
  bool _isInitialized = false, _isHidden = false;
};
