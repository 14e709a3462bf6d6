#include "game/dollhouse/map/main_menu_button.h"

#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "loop/session.h"
#include "object/type.h"

TYPE(MainMenuButton, "Vantor.VIX.UI.MainMenuButton") {
  type.Base<VUIButtonEffect>();
  type.Field("FlowAction", &MainMenuButton::_flowAction);
  type.Field("DirectionTag", &MainMenuButton::_directionTag);
  type.Field("EnterVoiceoverResource", &MainMenuButton::_enterVoiceoverResource);
}

static const SessionReset s_mapButtonReset([] { MainMenuButton::IsReleased = false; });

void MainMenuButton::OnEnabled() {
  VUIButtonEffect::OnEnabled();
  IsReleased = false;
}

void MainMenuButton::OnDisabled() {
  VUIButtonEffect::OnDisabled();
  IsReleased = false;
}

void MainMenuButton::OnButtonReleased(IVUIButton&) {
  if (IsReleased || Released.IsEmpty()) return;
  IsReleased = true;
  if (!VoiceoverManager::IsInstanceNull()) VoiceoverManager::Instance().Play(_enterVoiceoverResource);
  Released(_flowAction, _directionTag);
}
