// SFX3DPlayer: a sound that begins, goes on and ends, each part on a source that stands in the room:
//
//   "SFX3DPlayer": { "Begin": "Click", "Loop": "Ticking", "End": "Bell" }         // begin and end may be missing
#include "game/audio_video/manager/looping_sfx.h"
#include "object/type.h"

class SFX3DPlayer : public Component {
  DESCRIBED;

 public:
  void Play() {
    if (!_loop) return;
    _hasBegun = true;
    Sound().Play();
  }
  void Stop() {
    if (std::exchange(_hasBegun, false)) Sound().Stop();
  }

 protected:
  void OnDestroyed() override { Sound().Kill(); }

 private:
  LoopingSFX Sound() const { return {_begin, _loop, _end}; }
  Ref<AudioSource> _begin, _loop, _end;
  bool _hasBegun = false;
};

TYPE(SFX3DPlayer, "Vantor.VIX.Audio.SFX3DPlayer") {
  type.Base<Component>();
  type.Field("Begin", &SFX3DPlayer::_begin);
  type.Field("Loop", &SFX3DPlayer::_loop);
  type.Field("End", &SFX3DPlayer::_end);
  type.Method("Play", &SFX3DPlayer::Play);
  type.Method("Stop", &SFX3DPlayer::Stop);
}
