// What is heard of dressing up: cloth, and the moments at which a narrator may say something.
#include "game/audio_video/sounds/audio_player.h"
#include "game/characters/dress_up/dress_up_carousel.h"
#include "game/characters/editor/appearance_editor.h"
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
    const Ref<AudioPlayer>* own = editor ? _overrideDressUpSFX.Find(editor->CharacterID()) : nullptr;
    if (const Ref<AudioPlayer> player = own ? *own : _defaultDressUpSFX) player->PlaySequential();
  }

 private:
  Ref<AudioPlayer> _defaultDressUpSFX;
  StringDictionary<Ref<AudioPlayer>> _overrideDressUpSFX;  // by the doll's id
};

class DressUpVoiceovers : public ViewComponent {
  DESCRIBED;

 public:
  void OnViewOpened() override {
    ViewComponent::OnViewOpened();
    _viewOpened();
  }

 protected:
  void OnEnabled() override {
    if (_carousel) _carousel->CarouselItemTapped.Add(this, &DressUpVoiceovers::OnItemTapped);
    if (_confirmButton) _confirmButton->Clicked.Add(this, &DressUpVoiceovers::OnConfirmed);
  }
  void OnDisabled() override {
    if (_carousel) _carousel->CarouselItemTapped.Remove(this, &DressUpVoiceovers::OnItemTapped);
    if (_confirmButton) _confirmButton->Clicked.Remove(this, &DressUpVoiceovers::OnConfirmed);
  }

 private:
  void OnItemTapped(Ref<ICarouselItem> item, const PointerPtr&) {
    if (!item) return Log::Warning("Carousel item was null; aborting VO.", this);
    const Ref<ICarouselTab> tab = _carousel->CurrentTab();
    (tab && tab->Id() == "ClothesAndAccessories" ? _dressSelected : _nonDressSelected)();
  }
  void OnConfirmed() { _dressConfirm(); }

  Ref<DressUpCarousel> _carousel;
  Ref<VUIButton> _confirmButton;
  Event<> _viewOpened, _dressSelected, _nonDressSelected, _dressConfirm;
};

TYPE(DressUpAudioPlayer, "Vantor.VIX.DressUp.DressUpAudioPlayer") {
  type.Base<Component>();
  type.Field("DefaultDressUpSFX", &DressUpAudioPlayer::_defaultDressUpSFX);
  type.Field("OverrideDressUpSFX", &DressUpAudioPlayer::_overrideDressUpSFX);
  type.Method("Play", &DressUpAudioPlayer::Play);
}
TYPE(DressUpVoiceovers, "Vantor.VIX.DressUp.DressUpVoiceovers") {
  type.Base<ViewComponent>();
  type.Field("Carousel", &DressUpVoiceovers::_carousel);
  type.Field("ConfirmButton", &DressUpVoiceovers::_confirmButton);
  type.Event("ViewOpened", &DressUpVoiceovers::_viewOpened);
  type.Event("DressSelected", &DressUpVoiceovers::_dressSelected);
  type.Event("NonDressSelected", &DressUpVoiceovers::_nonDressSelected);
  type.Event("DressConfirm", &DressUpVoiceovers::_dressConfirm);
}
