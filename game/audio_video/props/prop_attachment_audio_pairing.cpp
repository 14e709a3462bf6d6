// PropAttachmentAudioPairing: a thing that sounds when it is hung up, and otherwise when it is taken down again; the
// two sounds go together.
//
//   "AudioPlayer": {},
//   "PropAttachmentAudioPairing": {
//     "AnchorTag": "Hook",
//     "AudioAssetPairs": [{ "AttachAudio": "sounds/hands/snap_on", "DetachAudio": "sounds/hands/take_off" }]
//   }

#include "authored/authoring.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "object/random.h"
#include "object/type.h"

class PropAttachmentAudioPairing : public Component {
  DESCRIBED;

 public:
  struct AudioAssetPair {
    Handle<AudioAsset> AttachAudio, DetachAudio;
  };
  void OnAttached(Ref<IAttachment>, Ref<IAnchor> anchor) {
    if (!IsHeard(anchor)) return;
    _audioIndex = Random::Range(0, int(_audioAssetPairs.size()));
    Play(_audioAssetPairs[_audioIndex].AttachAudio);
  }
  void OnDetached(Ref<IAttachment>, Ref<IAnchor> anchor) {
    if (IsHeard(anchor)) Play(_audioAssetPairs[_audioIndex].DetachAudio);
  }

 protected:
  void OnWake() override {
    if (!_audioAssetPairs.empty()) _audioIndex = Random::Range(0, int(_audioAssetPairs.size()));
    const auto attachment = GetComponent<IAttachment>();
    if (!attachment) return;
    attachment->Attached.Add(this, &PropAttachmentAudioPairing::OnAttached);
    attachment->Detached.Add(this, &PropAttachmentAudioPairing::OnDetached);
  }

 private:
  bool IsHeard(const Ref<IAnchor>& anchor) const {
    if (!anchor || !_audioPlayer || _audioAssetPairs.empty()) return false;
    return AttachmentsExtensions::IsPlaceOfKind(*anchor, _anchorTag);
  }
  void Play(const Handle<AudioAsset>& sound) const {
    if (sound) _audioPlayer->PlayResource(*sound);
  }
  void Author(Authoring& authoring) { authoring.Default(_audioPlayer, GetComponent<AudioPlayer>()); }

  Ref<AudioPlayer> _audioPlayer;  // left out: the one beside it
  std::vector<AudioAssetPair> _audioAssetPairs;
  Tag _anchorTag;
  int _audioIndex = 0;  // of the pair in use
};

TYPE(PropAttachmentAudioPairing::AudioAssetPair, "Vantor.VIX.Audio.AudioAssetPair") {
  type.Field("AttachAudio", &PropAttachmentAudioPairing::AudioAssetPair::AttachAudio);
  type.Field("DetachAudio", &PropAttachmentAudioPairing::AudioAssetPair::DetachAudio);
}
TYPE(PropAttachmentAudioPairing, "Vantor.VIX.Audio.PropAttachmentAudioPairing") {
  type.Base<Component>();
  type.Field("AudioPlayer", &PropAttachmentAudioPairing::_audioPlayer);
  type.Field("AudioAssetPairs", &PropAttachmentAudioPairing::_audioAssetPairs);
  type.Field("AnchorTag", &PropAttachmentAudioPairing::_anchorTag);
  type.Authoring(&PropAttachmentAudioPairing::Author);
}
