#include "game/touch/widgets/ui_panel.h"

#include "game/audio_video/manager/audio_manager.h"
#include "object/type.h"

TYPE(UIPanel, "Vantor.UI.Components.UIPanel") {
  type.Base<Observer>();
  type.Field("HiddenPositionDiff", &UIPanel::HiddenPositionDiff);
  type.Field("AnimationDuration", &UIPanel::AnimationDuration).NonNegative();
  type.Field("IsLocal", &UIPanel::_isLocal);
  type.Field("ShouldHideOnStart", &UIPanel::_shouldHideOnStart);
  type.Field("IsHiddenAtStart", &UIPanel::_isHiddenAtStart);
  type.Field("SfxShow", &UIPanel::_sfxShow);
  type.Field("SfxHide", &UIPanel::_sfxHide);
  type.Field("EaseType", &UIPanel::_easeType);
  type.Event("PanelAnimationComplete", &UIPanel::PanelAnimationComplete);
  type.Method("Toggle", &UIPanel::Toggle);
  type.Method("Flip", &UIPanel::Flip);
}

namespace {
void Play(const Handle<AudioClip>& clip, const PanelSlide& slide) {
  if (slide.PlaySFX && clip && !AudioManager::IsInstanceNull()) AudioManager::Instance().PlaySFX(clip);
}
}  // namespace

Vec3 UIPanel::Position() const { return _isLocal ? OwnObject().LocalPosition() : OwnObject().Position(); }
void UIPanel::SetPosition(Vec3 position) {
  _isLocal ? OwnObject().SetLocalPosition(position) : OwnObject().SetPosition(position);
}

void UIPanel::OnStart() {
  Observer::OnStart();
  Initialize();
}

Vec3 UIPanel::DisplayedPosition() {
  Initialize();
  return _displayedPosition;
}

void UIPanel::Initialize() {
  if (_isInitialized) return;
  _isInitialized = true;
  _displayedPosition = Position();
  if (_isHiddenAtStart) {
    _displayedPosition -= HiddenPositionDiff;
    _isHidden = true;
  } else if (_shouldHideOnStart) {
    Hide(0, {.PlaySFX = false});
  }
}

void UIPanel::Show(const PanelSlide& slide) {
  Initialize();
  Play(_sfxShow, slide);
  _isHidden = false;
  SlideTo(_displayedPosition, AnimationDuration, slide);
}

void UIPanel::Hide(const PanelSlide& slide) { Hide(AnimationDuration, slide); }

void UIPanel::Hide(float duration, const PanelSlide& slide) {
  Initialize();
  Play(_sfxHide, slide);
  _isHidden = true;
  SlideTo(_displayedPosition + HiddenPositionDiff, duration, slide);
}

void UIPanel::HideImmediate(bool stopAnimation) {
  Initialize();
  if (stopAnimation) StopSlide();
  SetPosition(_displayedPosition + HiddenPositionDiff);
  _isHidden = true;
}

void UIPanel::Toggle(bool display) { display ? Show() : Hide(); }
void UIPanel::Flip() { Toggle(_isHidden); }

void UIPanel::SlideTo(Vec3 position, float duration, const PanelSlide& slide) {
  StopSlide();
  if (duration <= 0) return SetPosition(position);
  Pose target = _isLocal ? OwnObject().LocalPose() : OwnObject().WorldPose();
  target.Position = position;
  target.Scale = OwnObject().LocalScale();
  _currentAnimation = InterpolationAnimation::InterpolateObject(OwnObject(), target, duration, _isLocal);
  _currentAnimation->EaseInOutType = _easeType;
  _currentAnimation->CanPause = slide.CanPause;
  _currentAnimation->UseUnscaledTime = slide.UseUnscaledTime;
  _currentAnimation->InterpolationCompleted.Add(this, &UIPanel::InterpolationCompleteDelegate);
  _currentAnimation->StartAnimation();
}

void UIPanel::StopSlide() {
  if (const Ref<InterpolationAnimation> running = std::exchange(_currentAnimation, nullptr))
    running->StopAnimation(true);
}

void UIPanel::InterpolationCompleteDelegate(Ref<SceneObject>) {
  _currentAnimation = nullptr;
  PanelAnimationComplete(_isHidden);
}
