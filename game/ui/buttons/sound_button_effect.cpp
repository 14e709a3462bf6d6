/*
 * Plays one clip on the button's press and another on its release, both through the AudioManager;
 * the base class brings the events here while the effect is enabled.
 */
#include "audio/audio_clip.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/ui/buttons/vui_button_effect.h"
#include "object/type.h"

// Plays a sound when the finger comes down, and one when it lets go.
class SoundButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 protected:
  void OnButtonPressed(IVUIButton& button) override { PlaySoundEffect(_pressedSoundEffect); }
  void OnButtonReleased(IVUIButton& button) override { PlaySoundEffect(_releasedSoundEffect); }

 private:
  static void PlaySoundEffect(const Handle<AudioClip>& clip);
  Handle<AudioClip> _pressedSoundEffect, _releasedSoundEffect;
};

TYPE(SoundButtonEffect, "Vantor.VUI.SoundButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("PressedSoundEffect", &SoundButtonEffect::_pressedSoundEffect);
  type.Field("ReleasedSoundEffect", &SoundButtonEffect::_releasedSoundEffect);
}

void SoundButtonEffect::PlaySoundEffect(const Handle<AudioClip>& clip) {
  // Either clip may be left empty: that event is then silent and does not ask for the
  // AudioManager.
  if (clip) AudioManager::Instance().PlayUISFX(clip);
}
