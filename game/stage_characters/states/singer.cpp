// Singer: the voice in which a doll sings into a microphone; SongMoment: when it begins a verse.
//
//   "Singer": { "First": { "Clip": "voices/howlina/singing_1", "MixerGroupID": "VOMaster" }, "Second": ... }
//   "behaviours": [{ "type": "SongMoment", "NormalizedTime": 0.5, "IsSecond": true }]
#include "animation/animator.h"
#include "audio/audio_source.h"
#include "game/audio_video/sounds/audio_resource.h"
#include "game/visuals/animators/animator_moment.h"
#include "object/type.h"

class Singer : public Component {
  DESCRIBED;

 public:
  void Sing(bool isSecond, Ref<AudioSource> settings) { (isSecond ? _second : _first).Play(settings); }
  void Stop() {
    _first.Stop();
    _second.Stop();
  }

 protected:
  void OnDisabled() override { Stop(); }

 private:
  AudioResource _first, _second;
};

class SongMoment : public AnimatorMoment {
  DESCRIBED;

 public:
  void OnExited(Animator& animator, const StateInfo& state, int layer) override {
    AnimatorMoment::OnExited(animator, state, layer);
    if (const auto singer = animator.GetAbove<Singer>()) singer->Stop();
  }

 protected:
  void OnTriggered(const AnimatorStateEventArgs& arguments) override {
    AnimatorMoment::OnTriggered(arguments);
    const auto singer = arguments.Animator->GetAbove<Singer>();
    if (singer) singer->Sing(_isSecond, arguments.Animator->GetComponent<AudioSource>());
  }

 private:
  bool _isSecond = false;
};

TYPE(Singer, "Vantor.VIX.Characters.Singer") {
  type.Base<Component>();
  type.Field("First", &Singer::_first);
  type.Field("Second", &Singer::_second);
}
TYPE(SongMoment, "Vantor.VIX.Characters.SongMoment") {
  type.Base<AnimatorMoment>();
  type.Field("IsSecond", &SongMoment::_isSecond);
}
