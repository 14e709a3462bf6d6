// CharacterVoiceover: what is said when a tap on a doll brings the button that dresses it.
//
//   "CharacterVoiceover": { "CharacterMenu": "Menu/CharacterMenu", "DressUpBtnShowVO": "Line/VoiceoverPlayer" }
//   { "on": "PointerTrigger.Clicked", "call": "CharacterVoiceover.OnCharacterClicked" }     // after CharacterMenu.Show
#include "game/audio_video/voiceovers/voiceover_player.h"
#include "game/stage_characters/character_menu.h"
#include "object/type.h"

class CharacterVoiceover : public Component {
  DESCRIBED;

 public:
  void OnCharacterClicked() {
    if (_characterMenu && _characterMenu->IsShowing() && _dressUpBtnShowVO) _dressUpBtnShowVO->Play();
  }

 private:
  Ref<CharacterMenu> _characterMenu;
  Ref<VoiceoverPlayer> _dressUpBtnShowVO;
};

TYPE(CharacterVoiceover, "Vantor.VIX.Characters.Voiceover.CharacterVoiceover") {
  type.Base<Component>();
  type.Field("CharacterMenu", &CharacterVoiceover::_characterMenu);
  type.Field("DressUpBtnShowVO", &CharacterVoiceover::_dressUpBtnShowVO);
  type.Method("OnCharacterClicked", &CharacterVoiceover::OnCharacterClicked);
}
