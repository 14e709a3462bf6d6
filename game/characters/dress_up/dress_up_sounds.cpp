// What is heard of dressing up: cloth, and the moments at which a narrator may say something.
#include <algorithm>

#include "game/audio_video/sounds/audio_player.h"
#include "game/audio_video/voiceovers/voiceover_player.h"
#include "game/characters/dress_up/dress_up_carousel.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/core/services/core_services.h"
#include "game/core/values/dictionaries.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/flow/view.h"
#include "object/log.h"
#include "object/type.h"

class DressUpAudioPlayer : public Component {
  DESCRIBED;

 public:
  void Play() {
    const auto editor = CoreServices::Get<IAppearanceEditorService>();
    // Find gives a pointer to the entry, or null if the doll has none. An entry that holds no
    // player therefore means silence for that doll and not the default sound. Without an editor
    // the default is played.
    const Ref<AudioPlayer>* own = editor ? _overrideDressUpSFX.Find(editor->CharacterID()) : nullptr;
    if (const Ref<AudioPlayer> player = own ? *own : _defaultDressUpSFX) player->PlaySequential();
  }

 private:
  Ref<AudioPlayer> _defaultDressUpSFX;
  StringDictionary<Ref<AudioPlayer>> _overrideDressUpSFX;  // by the doll's id
};

// Turns what happens on the screen into four events, to which voiceovers can be tied by the names
// registered below: the opening, a tapped piece of clothing, any other tapped tile, and the
// confirmation.
class DressUpVoiceovers : public ViewComponent {
  DESCRIBED;

 public:
  void OnViewOpened() override {
    ViewComponent::OnViewOpened();
    StartRoutine(TellOpened());
  }

 protected:
  // OnDisabled takes off the same two listeners, so a component that is switched off and on again
  // hears each tap once. Carousel and button may both be absent.
  void OnEnabled() override {
    if (_carousel) _carousel->CarouselItemTapped.Add(this, &DressUpVoiceovers::OnItemTapped);
    // Its click never comes: by then the button has closed the screen.
    if (_confirmButton) _confirmButton->Released.Add(this, &DressUpVoiceovers::OnConfirmed);
  }
  void OnDisabled() override {
    if (_carousel) _carousel->CarouselItemTapped.Remove(this, &DressUpVoiceovers::OnItemTapped);
    if (_confirmButton) _confirmButton->Released.Remove(this, &DressUpVoiceovers::OnConfirmed);
  }

 private:
  void OnItemTapped(Ref<ICarouselItem> item, const PointerPtr&) {
    if (!item) return Log::Warning("Carousel item was null; aborting VO.", this);
    // _carousel needs no check here, since this handler is only ever added through it. If no tab
    // is open, the tap counts as not being a dress.
    const Ref<ICarouselTab> tab = _carousel->CurrentTab();
    (tab && tab->Id() == "ClothesAndAccessories" ? _dressSelected : _nonDressSelected)();
  }
  void OnConfirmed() { _dressConfirm(); }
  // The screen opens in the frame in which it comes, and who speaks has not started by then.
  Routine TellOpened() {
    co_await NextFrame();
    _viewOpened();
  }

  Ref<DressUpCarousel> _carousel;
  Ref<VUIButton> _confirmButton;
  Event<> _viewOpened, _dressSelected, _nonDressSelected, _dressConfirm;
};

// What the doll itself has to say about its clothes.
class DressUpVoiceoversCharacters : public ViewComponent {
  DESCRIBED;

 public:
  struct VoiceoverCharacter {
    std::string CharacterId;
    Handle<VoiceoverResource> Voiceover;
  };
  // Unlike DressUpAudioPlayer it asks ICharacterEditorService for the doll's id, and without that
  // service it says nothing at all, not even the fallback.
  void Play() {
    const auto editor = CoreServices::Get<ICharacterEditorService>();
    if (!editor || !_voiceoverPlayer) return;
    // The first entry with the doll's id wins, so a second one for the same doll is never reached.
    const auto own = std::ranges::find(_voiceoversCharacter, editor->CharacterID(), &VoiceoverCharacter::CharacterId);
    // The end has to be ruled out before the entry is read. An entry without a voiceover counts as
    // none, and the doll gets the fallback.
    const bool hasOwn = own != _voiceoversCharacter.end() && own->Voiceover;
    _voiceoverPlayer->Play(hasOwn ? own->Voiceover : _fallbackVO);
  }

 private:
  std::vector<VoiceoverCharacter> _voiceoversCharacter;
  Ref<VoiceoverPlayer> _voiceoverPlayer;  // its rules count
  Handle<VoiceoverResource> _fallbackVO;  // of whoever has none
};

TYPE(DressUpAudioPlayer, "Vantor.VIX.DressUp.DressUpAudioPlayer") {
  type.Base<Component>();
  type.Field("DefaultDressUpSFX", &DressUpAudioPlayer::_defaultDressUpSFX);
  type.Field("OverrideDressUpSFX", &DressUpAudioPlayer::_overrideDressUpSFX);
  type.Method("Play", &DressUpAudioPlayer::Play);
}
// The quoted names are what data refers to, and they differ from the members' names. A member can
// be renamed freely, but a changed string has to be changed in the data as well.
TYPE(DressUpVoiceovers, "Vantor.VIX.DressUp.DressUpVoiceovers") {
  type.Base<ViewComponent>();
  type.Field("Carousel", &DressUpVoiceovers::_carousel);
  type.Field("ConfirmButton", &DressUpVoiceovers::_confirmButton);
  type.Event("ViewOpened", &DressUpVoiceovers::_viewOpened);
  type.Event("DressSelected", &DressUpVoiceovers::_dressSelected);
  type.Event("NonDressSelected", &DressUpVoiceovers::_nonDressSelected);
  type.Event("DressConfirm", &DressUpVoiceovers::_dressConfirm);
}
// The entries of VoiceoversCharacter are of this type, so it is described with fields of its own.
TYPE(DressUpVoiceoversCharacters::VoiceoverCharacter,
     "Vantor.VIX.DressUp.DressUpVoiceoversCharacters.VoiceoverCharacter") {
  type.Field("CharacterId", &DressUpVoiceoversCharacters::VoiceoverCharacter::CharacterId);
  type.Field("Voiceover", &DressUpVoiceoversCharacters::VoiceoverCharacter::Voiceover);
}
TYPE(DressUpVoiceoversCharacters, "Vantor.VIX.DressUp.DressUpVoiceoversCharacters") {
  type.Base<ViewComponent>();
  type.Field("VoiceoversCharacter", &DressUpVoiceoversCharacters::_voiceoversCharacter);
  type.Field("VoiceoverPlayer", &DressUpVoiceoversCharacters::_voiceoverPlayer);
  type.Field("FallbackVO", &DressUpVoiceoversCharacters::_fallbackVO);
  type.Method("Play", &DressUpVoiceoversCharacters::Play);
}
