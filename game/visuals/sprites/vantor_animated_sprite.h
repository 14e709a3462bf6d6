#pragma once
// VantorAnimatedSprite: plays through pictures of an atlas, frame by frame.
//
//   "VantorAnimatedSprite": { "AnimationClips": [{ "ClipName": "swing", "FPS": 12, "WrapMode": "PingPong",
//                                                  "Sprites": ["tassel_1", "tassel_2"] }] }
//   sprite->Play("swing");
//
// It holds while the whole game is paused.
#include "game/visuals/sprites/vantor_sprite.h"
#include "object/event.h"

enum class VantorSpriteAnimationWrapMode { Loop = 0, Once = 1, PingPong = 2, PingPongOnce = 3, Single = 4 };

struct VantorSpriteAnimationClip {
  std::string ClipName;
  std::vector<std::string> Sprites;
  std::map<int, std::string> Events;  // told when these frames are passed, also those that were skipped
  float FPS = 24;
  VantorSpriteAnimationWrapMode WrapMode = VantorSpriteAnimationWrapMode::Loop;

  // The frame at a moment, in frames since the beginning, and whether that is the end.
  struct Moment {
    int Frame = 0;
    bool HasEnded = false;
  };
  Moment At(float time, bool isReversed) const;
};

class VantorAnimatedSprite : public VantorSprite {
  DESCRIBED;

 public:
  Event<Ref<VantorAnimatedSprite>, const std::string&> AnimationEvent;
  Event<Ref<VantorAnimatedSprite>> AnimationComplete;

  void Play(int clipId, bool isReversed = false);
  void Play(const std::string& clipName) { Play(GetClipIdByName(clipName)); }  // one that there is not ends at once
  void Pause() { _isPaused = true; }
  void Resume() { _isPaused = false; }
  void Stop() { _clipId = -1; }
  bool IsPlaying() const { return _clipId >= 0 && !_isPaused; }
  int GetClipIdByName(const std::string& clipName) const;  // -1: there is none

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  void ShowFrame(int frame);

  std::vector<VantorSpriteAnimationClip> _animationClips;
  int _clipIdOnStart = 0;
  bool _playAutomaticallyOnStart = false, _isReversed = false, _isPaused = false;
  int _clipId = -1, _previousFrame = -1;
  float _clipTime = 0;
};
