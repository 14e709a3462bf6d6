// PlayAudioAnimatorStateMachineBehaviour: plays or stops a sound at the moments of an animator's state, or a little
// later:
//
//   "behaviours": [{ "type": "PlayAudioAnimatorStateMachineBehaviour", "AudioResource": "sounds/hands/turn" }]
//
// AudioMoment hits a moment within the clip.
#include "game/audio_video/sounds/audio_asset.h"
#include "game/core/time/timer.h"
#include "game/visuals/animators/animator_state_event_invoker.h"
#include "object/type.h"

class PlayAudioAnimatorStateMachineBehaviour : public StateBehaviour {
  DESCRIBED;

 public:
  enum class Operations { Play = 1, Stop = 2 };
  using Flags = StateMachineBehaviourFlags;

  void OnWake() override {
    _delayTimer.SetDuration(_delay);
    _delayTimer.Completed.Add(this, &PlayAudioAnimatorStateMachineBehaviour::Perform);
  }
  void OnDestroyed() override { _delayTimer.Dispose(); }

  void OnEntered(Animator&, const StateInfo&, int) override { PerformAt(Flags::OnStateEnter); }
  void OnUpdated(Animator&, const StateInfo&, int) override { PerformAt(Flags::OnStateUpdate); }
  void OnExited(Animator&, const StateInfo&, int) override { PerformAt(Flags::OnStateExit); }
  void OnMoved(Animator&, const StateInfo&, int) override { PerformAt(Flags::OnStateMove); }
  void OnIK(Animator&, const StateInfo&, int) override { PerformAt(Flags::OnStateIK); }
  void OnMachineEntered(Animator&, NameHash) override { PerformAt(Flags::OnStateMachineEnter); }
  void OnMachineExited(Animator&, NameHash) override { PerformAt(Flags::OnStateMachineExit); }

 private:
  void PerformAt(Flags moment) {
    if (!(int32_t(_flags) & int32_t(moment))) return;
    _delay > 0 ? _delayTimer.Start() : Perform();
  }
  void Perform() {
    if (!_audioResource) return;
    _operation == Operations::Play ? _audioResource->Play({}) : _audioResource->Stop();
  }

  Handle<AudioAsset> _audioResource;
  Operations _operation = Operations::Play;
  Flags _flags = Flags::OnStateEnter;
  float _delay = 0;  // seconds
  AutoTimer _delayTimer{this};
};

TYPE(PlayAudioAnimatorStateMachineBehaviour::Operations, "Vantor.VIX.Audio.Operations") {
  using Operations = PlayAudioAnimatorStateMachineBehaviour::Operations;
  type.Member("Play", Operations::Play);
  type.Member("Stop", Operations::Stop);
}
TYPE(PlayAudioAnimatorStateMachineBehaviour, "Vantor.VIX.Audio.PlayAudioAnimatorStateMachineBehaviour") {
  using Behaviour = PlayAudioAnimatorStateMachineBehaviour;
  type.Base<StateBehaviour>();
  type.Field("AudioResource", &Behaviour::_audioResource);
  type.Field("Operation", &Behaviour::_operation);
  type.Field("Flags", &Behaviour::_flags);
  type.Field("Delay", &Behaviour::_delay).NonNegative();
}
