// AudioMoment: what is heard at a certain moment of an animator's state: a bite, a gulp. A state that ends before stays
// silent.
//
//   "behaviours": [{ "type": "AudioMoment", "NormalizedTime": 0.2, "Sound": "sounds/dolls/munch" }]
#include "animation/animator.h"
#include "audio/audio_source.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/sounds/audio_asset.h"
#include "game/visuals/animators/animator_moment.h"
#include "object/type.h"

class AudioMoment : public AnimatorMoment {
  DESCRIBED;

 protected:
  void OnTriggered(const AnimatorStateEventArgs& arguments) override {
    AnimatorMoment::OnTriggered(arguments);
    if (!_sound || !AudioListener::Sees(arguments.Animator->OwnObject().Position())) return;
    const Ref<AudioSource> own = arguments.Animator->GetComponent<AudioSource>();
    _sound->Play(own ? own : HeardAt(arguments.Animator->OwnObject()));
  }

 private:
  Handle<AudioAsset> _sound;
};

TYPE(AudioMoment, "Vantor.VIX.Props.AudioMoment") {
  type.Base<AnimatorMoment>();
  type.Field("Sound", &AudioMoment::_sound);
}
