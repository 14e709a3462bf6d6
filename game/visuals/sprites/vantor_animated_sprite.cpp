#include "game/visuals/sprites/vantor_animated_sprite.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "game/core/time/pause_manager.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(VantorSpriteAnimationWrapMode, "Vantor.Sprites.Animations.VantorSpriteAnimationWrapMode") {
  type.Member("Loop", VantorSpriteAnimationWrapMode::Loop);
  type.Member("Once", VantorSpriteAnimationWrapMode::Once);
  type.Member("PingPong", VantorSpriteAnimationWrapMode::PingPong);
  type.Member("PingPongOnce", VantorSpriteAnimationWrapMode::PingPongOnce);
  type.Member("Single", VantorSpriteAnimationWrapMode::Single);
}
TYPE(VantorSpriteAnimationFrame, "Vantor.Sprites.Animations.VantorSpriteAnimationFrame") {
  type.ShortForm("SpriteName", &VantorSpriteAnimationFrame::SpriteName);
  type.Field("SpriteAtlas", &VantorSpriteAnimationFrame::SpriteAtlas);
  type.Field("TriggerEvent", &VantorSpriteAnimationFrame::TriggerEvent);
  type.Field("EventInfo", &VantorSpriteAnimationFrame::EventInfo);
  type.Field("EventInt", &VantorSpriteAnimationFrame::EventInt);
  type.Field("EventFloat", &VantorSpriteAnimationFrame::EventFloat);
}
TYPE(VantorSpriteAnimationClip, "Vantor.Sprites.Animations.VantorSpriteAnimationClip") {
  type.Field("ClipName", &VantorSpriteAnimationClip::ClipName);
  type.Field("ClipFrames", &VantorSpriteAnimationClip::ClipFrames);
  type.Field("FPS", &VantorSpriteAnimationClip::FPS).NonNegative();
  type.Field("WrapMode", &VantorSpriteAnimationClip::WrapMode);
  type.Field("LoopIndexStart", &VantorSpriteAnimationClip::LoopIndexStart);
  type.Field("NumberOfFrameToIncrementBy", &VantorSpriteAnimationClip::NumberOfFrameToIncrementBy);
}
TYPE(VantorSpriteAnimationData, "Vantor.Sprites.Animations.VantorSpriteAnimationData") {
  type.Base<Component>();
  type.Field("AnimationClips", &VantorSpriteAnimationData::AnimationClips);
}
TYPE(VantorAnimatedSprite, "Vantor.Sprites.Animations.VantorAnimatedSprite") {
  type.Base<VantorSprite>();
  type.Field("AnimationData", &VantorAnimatedSprite::AnimationData);
  type.Field("ClipId", &VantorAnimatedSprite::_clipIdOnStart);
  type.Field("PlayAutomaticallyOnStart", &VantorAnimatedSprite::_playAutomaticallyOnStart);
  type.Field("PlayReverseOnStart", &VantorAnimatedSprite::_isReversed);
  type.Event("AnimationStarted", &VantorAnimatedSprite::AnimationStarted);
  type.Event("AnimationEvent", &VantorAnimatedSprite::AnimationEvent);
  type.Event("AnimationComplete", &VantorAnimatedSprite::AnimationComplete);
  type.Method("Play", &VantorAnimatedSprite::PlayByName);
}
TYPE(VantorAnimationCurveSprite, "Vantor.Sprites.VantorAnimationCurveSprite") {
  type.Base<VantorSprite>();
  type.Field("EnabledThreshold", &VantorAnimationCurveSprite::EnabledThreshold);
  type.Field("AnimationSpriteId", &VantorAnimationCurveSprite::AnimationSpriteId,
             &VantorAnimationCurveSprite::SetAnimationSpriteId);
  type.Field("IsRendererEnabled", &VantorAnimationCurveSprite::IsRendererEnabled,
             &VantorAnimationCurveSprite::SetRendererEnabled);
}

// ---- Which frame ----

namespace {
struct WrapBehaviour : VantorSpriteAnimationBehaviour {
  explicit WrapBehaviour(VantorSpriteAnimationWrapMode mode) : Mode(mode) {}
  Moment GetNextFrame(int frames, float time, bool isReversed) const override;
  VantorSpriteAnimationWrapMode Mode;
};
}  // namespace

// Back and forth, each turn begins beside the frame where the last one ended.
VantorSpriteAnimationBehaviour::Moment WrapBehaviour::GetNextFrame(int frames, float time, bool isReversed) const {
  const int last = frames - 1, frame = int(time);
  const auto shown = [&](int forward) { return isReversed ? last - forward : forward; };
  switch (Mode) {
    case VantorSpriteAnimationWrapMode::Single: return {0, true};
    case VantorSpriteAnimationWrapMode::Loop: return {shown(frame % frames), false};
    case VantorSpriteAnimationWrapMode::Once: {
      const bool hasEnded = isReversed ? frame >= last : frame > last;
      return {shown(std::min(frame, last)), hasEnded};
    }
    default: break;
  }
  if (frame <= last) return {shown(frame), false};
  if (last == 0) return {0, Mode == VantorSpriteAnimationWrapMode::PingPongOnce};
  const int turn = (frame - frames) / last, place = (frame - frames) % last + 1;
  if (Mode == VantorSpriteAnimationWrapMode::PingPongOnce && turn > 0) return {shown(0), true};
  return {shown(turn % 2 == 0 ? last - place : place), false};
}

std::shared_ptr<const VantorSpriteAnimationBehaviour> VantorSpriteAnimationBehaviour::For(
    VantorSpriteAnimationWrapMode wrapMode) {
  static std::map<VantorSpriteAnimationWrapMode, std::shared_ptr<const WrapBehaviour>> s_known;  // they keep nothing
  std::shared_ptr<const WrapBehaviour>& behaviour = s_known[wrapMode];
  if (!behaviour) behaviour = std::make_shared<WrapBehaviour>(wrapMode);
  return behaviour;
}

// ---- Playing ----

int VantorSpriteAnimationData::GetClipIdByName(const std::string& clipName) const {
  const auto found = std::ranges::find(AnimationClips, clipName, &VantorSpriteAnimationClip::ClipName);
  return found == AnimationClips.end() ? -1 : int(found - AnimationClips.begin());
}

const VantorSpriteAnimationClip* VantorAnimatedSprite::ClipOf(int clipId) const {
  if (!AnimationData || clipId < 0 || size_t(clipId) >= AnimationData->AnimationClips.size()) return nullptr;
  const VantorSpriteAnimationClip& clip = AnimationData->AnimationClips[size_t(clipId)];
  return clip.ClipFrames.empty() ? nullptr : &clip;
}

void VantorAnimatedSprite::OnStart() {
  if (_playAutomaticallyOnStart) Play(_clipIdOnStart, _isReversed);
}

void VantorAnimatedSprite::PlayFromFrame(const std::string& clipName, int frame, bool isReversed) {
  PlayFromFrame(AnimationData ? AnimationData->GetClipIdByName(clipName) : -1, frame, isReversed);
}

void VantorAnimatedSprite::PlayFromFrame(int clipId, int frame, bool isReversed) {
  const VantorSpriteAnimationClip* clip = ClipOf(clipId);
  _clipId = clip ? clipId : -1;
  AnimationStarted(this, clipId);
  if (!clip) return AnimationComplete(this, clipId);
  if (_clipId != clipId || ClipOf(clipId) != clip) return;  // whoever heard of it wants something else
  _behaviour = GetBehaviour(clip->WrapMode);
  _isReversed = isReversed;
  _isPaused = false;
  _previousFrame = -1;
  _clipTime = float(std::clamp(frame, 0, int(clip->ClipFrames.size()) - 1));
  GoTo(_clipTime);
}

void VantorAnimatedSprite::SetRatio(float ratio) {
  const VantorSpriteAnimationClip* clip = ClipOf(_clipId);
  if (!clip) return;
  const float count = float(clip->ClipFrames.size()), time = std::clamp(ratio, 0.0f, 1.0f) * count;
  const float shown = std::min(time, count - 1);
  const int played = _clipId;
  GoTo(shown);
  if (_clipId == played && _clipTime == shown) _clipTime = time;  // else whoever heard of it wants something else
}

void VantorAnimatedSprite::OnUpdate() {
  if (!IsPlaying() || (!PauseManager::IsInstanceNull() && PauseManager::Instance().IsPaused())) return;
  const VantorSpriteAnimationClip* clip = ClipOf(_clipId);
  if (!clip) return Stop();
  const int played = _clipId;
  if (!GoTo(_clipTime + Time::Delta() * clip->FPS)) return;
  Stop();
  AnimationComplete(this, played);
}

// Frame by frame, so that none goes untold in a long step. True: that was the end.
bool VantorAnimatedSprite::GoTo(float time) {
  const int played = _clipId, count = int(ClipOf(played)->ClipFrames.size());
  const Behaviour behaviour = _customBehaviour ? _customBehaviour : _behaviour;
  for (int next = int(std::exchange(_clipTime, time)) + 1;; ++next) {
    const auto [frame, hasEnded] = behaviour->GetNextFrame(count, std::min(float(next), time), _isReversed);
    ShowFrame(frame);
    if (_clipId != played || _clipTime != time) return false;  // whoever heard of it wants something else
    if (hasEnded || float(next) >= time) return hasEnded;
  }
}

void VantorAnimatedSprite::ShowFrame(int frame) {
  if (std::exchange(_previousFrame, frame) == frame) return;
  const VantorSpriteAnimationClip& clip = *ClipOf(_clipId);
  const VantorSpriteAnimationFrame& shown = clip.ClipFrames[size_t(frame)];
  if (shown.SpriteAtlas) {
    if (!_ownAtlas) _ownAtlas = AtlasData();
    SwitchCollection(shown.SpriteAtlas);
  } else if (_ownAtlas) {
    SwitchCollection(std::exchange(_ownAtlas, {}));
  }
  SwitchSprite(shown.SpriteName);
  if (shown.TriggerEvent) AnimationEvent(this, clip, shown, frame);
}

// ---- By curves ----

void VantorAnimationCurveSprite::SetAnimationSpriteId(float id) {
  _animationSpriteId = id;
  SetSpriteId(int(std::nearbyint(id)));
}
