// PooledPropSFXPlayer: a sound that many things make and that is heard once: two running taps sound like one, and the
// last one ends it. It comes from the first.
#include "audio/audio_source.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/sounds/audio_asset.h"
#include "object/type.h"
#include "scene/component.h"

class PooledPropSFXPlayer : public Component {
  DESCRIBED;

 public:
  void Play() {
    if (!_audioAsset || _isPlaying) return;
    _isPlaying = true;
    if (Count()++ == 0) _audioAsset->Play(HeardAt(OwnObject()));
  }
  void Stop() {
    if (!_isPlaying) return;
    _isPlaying = false;
    if (--Count() == 0) _audioAsset->Stop();
  }

 protected:
  void OnEnabled() override {
    if (std::exchange(_wasPlaying, false)) Play();
  }
  void OnDisabled() override {
    _wasPlaying = _isPlaying;
    Stop();
  }

 private:
  int& Count() const {  // of those who play it
    static std::map<int32_t, int> s_players;
    return s_players[_audioAsset->InstanceId()];
  }

  Handle<AudioAsset> _audioAsset;
  bool _isPlaying = false, _wasPlaying = false;
};

TYPE(PooledPropSFXPlayer, "Vantor.VIX.Props.PooledPropSFXPlayer") {
  type.Base<Component>();
  type.Field("AudioAsset", &PooledPropSFXPlayer::_audioAsset);
  type.Method("Play", &PooledPropSFXPlayer::Play);
  type.Method("Stop", &PooledPropSFXPlayer::Stop);
}
