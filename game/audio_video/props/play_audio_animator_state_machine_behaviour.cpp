// PlayAudioAnimatorStateMachineBehaviour: a sound at a state of an animator: at its beginning, a while after that, or
// at its end.
//
//   "behaviours": [{ "type": "PlayAudioAnimatorStateMachineBehaviour", "AudioResource": "sounds/dolls/munch", "Delay":
//   0.7 }]
//
// The delay is counted in the state: one that is left before makes no sound.
#include "game/audio_video/sounds/audio_asset.h"
#include "game/visuals/animators/animator_state_event_invoker.h"
#include "object/type.h"

class PlayAudioAnimatorStateMachineBehaviour : public AnimatorBehaviour {
  DESCRIBED;

 public:
  enum class Operations { Play = 1, Stop = 2 };

  void OnEntered(Animator& animator, const StateInfo& state, int layer) override {
    AnimatorBehaviour::OnEntered(animator, state, layer);
    _isDue = Has(StateMachineBehaviourFlags::OnStateEnter);
  }
  void OnUpdated(Animator& animator, const StateInfo& state, int layer) override {
    AnimatorBehaviour::OnUpdated(animator, state, layer);
    if (!_isDue || state.Time * double(state.Length) < double(_delay)) return;
    _isDue = false;
    Perform();
  }
  void OnExited(Animator&, const StateInfo&, int) override {
    _isDue = false;
    if (Has(StateMachineBehaviourFlags::OnStateExit)) Perform();
  }

 private:
  bool Has(StateMachineBehaviourFlags flag) const { return int32_t(_flags) & int32_t(flag); }
  void Perform() const {
    if (!_audioResource) return;
    const Handle<AudioAsset> sound = _audioResource;
    if (_operation == Operations::Play) {
      sound->Play({});
    } else {
      sound->Stop();
    }
  }

  Handle<AudioAsset> _audioResource;
  Operations _operation = Operations::Play;
  StateMachineBehaviourFlags _flags = StateMachineBehaviourFlags::OnStateEnter;
  float _delay = 0;  // seconds
  bool _isDue = false;
};

using PlayAudioBehaviour = PlayAudioAnimatorStateMachineBehaviour;
TYPE(PlayAudioBehaviour::Operations, "Vantor.VIX.Audio.PlayAudioAnimatorStateMachineBehaviour.Operations") {
  type.Member("Play", PlayAudioBehaviour::Operations::Play);
  type.Member("Stop", PlayAudioBehaviour::Operations::Stop);
}
TYPE(PlayAudioBehaviour, "Vantor.VIX.Audio.PlayAudioAnimatorStateMachineBehaviour") {
  type.Base<AnimatorBehaviour>();
  type.Field("AudioResource", &PlayAudioBehaviour::_audioResource);
  type.Field("Operation", &PlayAudioBehaviour::_operation);
  type.Field("Flags", &PlayAudioBehaviour::_flags);
  type.Field("Delay", &PlayAudioBehaviour::_delay).NonNegative();
}
