#pragma once
// VantorAnimatedSprite: plays through pictures of atlases, frame by frame. Its clips stand in a component of their own,
// which several sprites may share.
//
//   "VantorSpriteAnimationData": { "AnimationClips": [{ "ClipName": "swing", "FPS": 12, "WrapMode": "PingPong",
//     "ClipFrames": ["tassel_1", { "SpriteName": "tassel_2", "TriggerEvent": true }] }] },
//   "VantorAnimatedSprite": { "AtlasData": "UI/Theatre", "AnimationData": "VantorSpriteAnimationData" }
//
//   sprite->Play("swing");
//
// It holds while the whole game is paused.
#include <memory>

#include "game/visuals/sprites/vantor_sprite.h"
#include "object/event.h"

enum class VantorSpriteAnimationWrapMode { Loop = 0, Once = 1, PingPong = 2, PingPongOnce = 3, Single = 4 };

struct VantorSpriteAnimationFrame {
  Handle<Template> SpriteAtlas;  // none: that of the sprite which plays it
  std::string SpriteName;
  bool TriggerEvent = false;  // it is told when it is passed, also if it was skipped
  std::string EventInfo;
  int EventInt = 0;
  float EventFloat = 0;
};

struct VantorSpriteAnimationClip {
  std::string ClipName;
  std::vector<VantorSpriteAnimationFrame> ClipFrames;
  float FPS = 24;
  VantorSpriteAnimationWrapMode WrapMode = VantorSpriteAnimationWrapMode::Loop;
  int LoopIndexStart = 0, NumberOfFrameToIncrementBy = 1;  // kept with the clip; all its frames are played
};

class VantorSpriteAnimationData : public Component {
 public:
  std::vector<VantorSpriteAnimationClip> AnimationClips;   // a clip's place here is its id
  int GetClipIdByName(const std::string& clipName) const;  // -1: there is none
};

// Which frame stands at a moment, in frames since the beginning, and whether that is the end.
class VantorSpriteAnimationBehaviour {
 public:
  struct Moment {
    int Frame = 0;
    bool HasEnded = false;
  };
  virtual ~VantorSpriteAnimationBehaviour() = default;
  virtual Moment GetNextFrame(int frames, float time, bool isReversed) const = 0;

  static std::shared_ptr<const VantorSpriteAnimationBehaviour> For(VantorSpriteAnimationWrapMode wrapMode);
};

class VantorAnimatedSprite : public VantorSprite {
  DESCRIBED;

 public:
  using Behaviour = std::shared_ptr<const VantorSpriteAnimationBehaviour>;

  // With the clip's id. One that there is not starts and is complete at once.
  Event<Ref<VantorAnimatedSprite>, int> AnimationStarted, AnimationComplete;
  // A frame that triggers one, and its place in the clip.
  Event<Ref<VantorAnimatedSprite>, const VantorSpriteAnimationClip&, const VantorSpriteAnimationFrame&, int>
      AnimationEvent;

  Ref<VantorSpriteAnimationData> AnimationData;
  // `frame`: so many of them are skipped, of the last ones if it goes backwards.
  void Play(int clipId, bool isReversed = false) { PlayFromFrame(clipId, 0, isReversed); }
  void Play(const std::string& clipName, bool isReversed = false) { PlayFromFrame(clipName, 0, isReversed); }
  void PlayFromFrame(int clipId, int frame, bool isReversed = false);
  void PlayFromFrame(const std::string& clipName, int frame, bool isReversed = false);
  void Pause() { _isPaused = true; }
  void Resume() { _isPaused = false; }
  void Stop() { _clipId = -1; }
  bool IsPlaying() const { return _clipId >= 0 && !_isPaused; }
  float ClipTime() const { return _clipTime; }  // in frames
  void SetRatio(float ratio);                   // to a part of the clip, 0 to 1

  // In place of what the clips' wrap modes say.
  void SetCustomBehaviourForAllAnimations(Behaviour behaviour) { _customBehaviour = std::move(behaviour); }
  void RemoveCustomBehaviour() { _customBehaviour = nullptr; }

 protected:
  void OnStart() override;
  void OnUpdate() override;
  virtual Behaviour GetBehaviour(VantorSpriteAnimationWrapMode wrapMode) const {
    return VantorSpriteAnimationBehaviour::For(wrapMode);
  }

 private:
  const VantorSpriteAnimationClip* ClipOf(int clipId) const;  // null if there is none, or nothing in it
  void PlayByName(const std::string& clipName) { Play(clipName); }
  bool GoTo(float time);
  void ShowFrame(int frame);

  int _clipIdOnStart = 0;
  bool _playAutomaticallyOnStart = false, _isReversed = false, _isPaused = false;
  int _clipId = -1, _previousFrame = -1;
  float _clipTime = 0;
  Behaviour _behaviour, _customBehaviour;
  Handle<Template> _ownAtlas;  // while a frame shows another one
};

// Clips of the animation system write its fields:
//
//   "Sparkle": { "VantorAnimationCurveSprite.AnimationSpriteId": { "0": 0, "0.3": 4 },
//                "VantorAnimationCurveSprite.IsRendererEnabled": { "0": 1, "0.4": 0 } }
class VantorAnimationCurveSprite : public VantorSprite {
  DESCRIBED;

 public:
  float EnabledThreshold = 0.5f;  // seen from there on

  float AnimationSpriteId() const { return _animationSpriteId; }
  void SetAnimationSpriteId(float id);  // shows the nearest
  float IsRendererEnabled() const { return IsEnabled() ? 1.0f : 0.0f; }
  void SetRendererEnabled(float isEnabled) { SetEnabled(isEnabled >= EnabledThreshold); }

 private:
  float _animationSpriteId = 0;
};
