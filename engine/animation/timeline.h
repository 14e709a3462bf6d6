#pragma once
// TimelinePlayer: clips placed in time on several objects, over what animators have written.
//
//   for (TimelineTrack& track : player->Tracks) track.Muted = track.Name != "ZoomIn 16:9";
//   player->Stopped.Add(this, &Payoff::OnOver);
//   player->Play();
#include <memory>
#include <string>
#include <vector>

#include "animation/clip.h"
#include "object/event.h"
#include "scene/component.h"

class Puppet;

struct PlacedClip {
  Handle<AnimationClip> Clip;
  float At = 0;  // seconds
};

struct TimelineTrack {
  std::string Name;
  bool Muted = false;  // can change while it plays
  Ref<SceneObject> Target;
  std::vector<PlacedClip> Clips;  // after a clip its last pose stays until the next begins
};

class TimelinePlayer : public Component {
 public:
  std::vector<TimelineTrack> Tracks;

  void Play();  // goes on from Time(), after an end from 0; also before it has woken
  void Stop();
  float Time() const { return float(_time); }
  void SetTime(float seconds) { _time = seconds; }
  float Length() const;
  bool IsPlaying() const { return _isPlaying; }

  // Once for each time that it ends or is stopped; never because it is switched off or its scene closes.
  Event<Ref<TimelinePlayer>> Stopped;

 private:
  DESCRIBED;
  friend struct AnimationSteps;
  void Step(float seconds);
  void TellEvents();
  void TellEnd();
  void OnEnabled() override;
  void OnDisabled() override;
  void Show(size_t track, double from, bool isFirst);

  double _time = 0;
  bool _isPlaying = false, _hasBegun = false, _hasEnded = false;
  struct Shown {
    Ref<SceneObject> Target;
    Handle<AnimationClip> Clip;
    std::shared_ptr<Puppet> Moves;
  };
  std::vector<Shown> _shown;
  struct Passed {
    Ref<SceneObject> Target;
    ClipEvent Event;
  };
  std::vector<Passed> _passed;
};
