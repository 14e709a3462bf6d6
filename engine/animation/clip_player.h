#pragma once
// ClipPlayer: plays clips by name, one at a time, without states.
//
//   if (auto clip = player->Find("Start")) timer.SetDuration(clip->Length / clip->Speed);
//   player->Play("Start");
//
// Switched off it holds, and goes on when it is switched on again; an inactive object stops it. At the end of a clip
// that does not loop its last pose stays.
#include <memory>
#include <optional>
#include <set>
#include <string_view>
#include <vector>

#include "animation/clip.h"
#include "scene/component.h"

class Puppet;

struct PlayableClip {
  float Length, Speed;
};

class ClipPlayer : public Component {
 public:
  std::vector<Handle<AnimationClip>> Clips;
  Handle<AnimationClip> Default;
  bool PlaysAutomatically = true;  // the default clip, when it is switched on
  float Speed = 1;

  std::optional<PlayableClip> Find(std::string_view name) const;
  // From its start, instead of what plays. Without a name the default clip. False if there is none; an unknown
  // name is warned of once.
  bool Play(std::string_view name = {});
  void Stop();
  bool IsPlaying() const { return bool(_playing); }  // also while it is held

 private:
  DESCRIBED;
  friend struct AnimationSteps;
  void PlayNamed(const std::string& name) { Play(name); }
  Handle<AnimationClip> Known(std::string_view name) const;
  void Step(float seconds);
  void TellEvents();
  void OnEnabled() override;
  void OnDisabled() override;

  Handle<AnimationClip> _playing;
  double _time = 0;
  bool _hasBegun = false;  // its first moment has been shown
  std::shared_ptr<Puppet> _puppet;
  std::vector<ClipEvent> _passed;
  std::set<std::string> _warned;
};
