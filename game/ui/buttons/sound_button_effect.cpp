#include "game/ui/buttons/sound_button_effect.h"

#include "game/audio_video/manager/audio_manager.h"
#include "object/type.h"

TYPE(SoundButtonEffect, "Vantor.VUI.SoundButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("PressedSoundEffect", &SoundButtonEffect::_pressedSoundEffect);
  type.Field("ReleasedSoundEffect", &SoundButtonEffect::_releasedSoundEffect);
}

void SoundButtonEffect::PlaySoundEffect(const Handle<AudioClip>& clip) {
  if (clip) AudioManager::Instance().PlayUISFX(clip);
}
