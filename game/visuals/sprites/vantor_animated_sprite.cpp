#include "game/visuals/sprites/vantor_animated_sprite.h"

#include <algorithm>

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
TYPE(VantorSpriteAnimationClip, "Vantor.Sprites.Animations.VantorSpriteAnimationClip") {
  type.Field("ClipName", &VantorSpriteAnimationClip::ClipName);
  type.Field("Sprites", &VantorSpriteAnimationClip::Sprites);
  type.Field("Events", &VantorSpriteAnimationClip::Events);
  type.Field("FPS", &VantorSpriteAnimationClip::FPS).NonNegative();
  type.Field("WrapMode", &VantorSpriteAnimationClip::WrapMode);
}
TYPE(VantorAnimatedSprite, "Vantor.Sprites.Animations.VantorAnimatedSprite") {
  type.Base<VantorSprite>();
  type.Field("AnimationClips", &VantorAnimatedSprite::_animationClips);
  type.Field("ClipId", &VantorAnimatedSprite::_clipIdOnStart);
  type.Field("PlayAutomaticallyOnStart", &VantorAnimatedSprite::_playAutomaticallyOnStart);
  type.Field("PlayReverseOnStart", &VantorAnimatedSprite::_isReversed);
  type.Event("AnimationEvent", &VantorAnimatedSprite::AnimationEvent);
  type.Event("AnimationComplete", &VantorAnimatedSprite::AnimationComplete);
}

// Back and forth, each turn begins beside the frame where the last one ended.
VantorSpriteAnimationClip::Moment VantorSpriteAnimationClip::At(float time, bool isReversed) const {
  const int count = int(Sprites.size()), last = count - 1, frame = int(time);
  const auto shown = [&](int forward) { return isReversed ? last - forward : forward; };
  switch (WrapMode) {
    case VantorSpriteAnimationWrapMode::Single: return {0, true};
    case VantorSpriteAnimationWrapMode::Loop: return {shown(frame % count), false};
    case VantorSpriteAnimationWrapMode::Once: {
      const bool hasEnded = isReversed ? frame >= last : frame > last;
      return {shown(std::min(frame, last)), hasEnded};
    }
    default: break;
  }
  if (frame <= last) return {shown(frame), false};
  if (last == 0) return {0, WrapMode == VantorSpriteAnimationWrapMode::PingPongOnce};
  const int turn = (frame - count) / last, place = (frame - count) % last + 1;
  if (WrapMode == VantorSpriteAnimationWrapMode::PingPongOnce && turn > 0) return {shown(0), true};
  return {shown(turn % 2 == 0 ? last - place : place), false};
}

int VantorAnimatedSprite::GetClipIdByName(const std::string& clipName) const {
  const auto found = std::ranges::find(_animationClips, clipName, &VantorSpriteAnimationClip::ClipName);
  return found == _animationClips.end() ? -1 : int(found - _animationClips.begin());
}

void VantorAnimatedSprite::OnStart() {
  if (_playAutomaticallyOnStart) Play(_clipIdOnStart, _isReversed);
}

void VantorAnimatedSprite::Play(int clipId, bool isReversed) {
  const bool isThere = clipId >= 0 && size_t(clipId) < _animationClips.size();
  _clipId = isThere && !_animationClips[size_t(clipId)].Sprites.empty() ? clipId : -1;
  if (_clipId < 0) return AnimationComplete(this);
  _isReversed = isReversed;
  _isPaused = false;
  _clipTime = 0;
  _previousFrame = -1;
  ShowFrame(0);
}

void VantorAnimatedSprite::OnUpdate() {
  if (!IsPlaying() || (!PauseManager::IsInstanceNull() && PauseManager::Instance().IsPaused())) return;
  const VantorSpriteAnimationClip& clip = _animationClips[size_t(_clipId)];
  _clipTime += Time::Delta() * clip.FPS;
  const auto [frame, hasEnded] = clip.At(_clipTime, _isReversed);
  ShowFrame(frame);
  if (!hasEnded) return;
  Stop();
  AnimationComplete(this);
}

void VantorAnimatedSprite::ShowFrame(int frame) {
  if (frame == _previousFrame) return;
  const VantorSpriteAnimationClip& clip = _animationClips[size_t(_clipId)];
  const int count = int(clip.Sprites.size());
  SwitchSprite(clip.Sprites[size_t(frame)]);
  for (int passed = std::exchange(_previousFrame, frame); passed != frame;) {
    passed = (passed + 1) % count;
    const auto event = clip.Events.find(passed);
    if (event != clip.Events.end()) AnimationEvent(this, event->second);
  }
}
