// The narrator greets whoever comes to the map: at length the first time, later with a word. A child that has gone on
// by then is not called back.
//
//   "wire": [{ "on": "MainMenuView.Entered", "call": "MainMenuVoiceovers.PlayEntry" }]
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/ui/flow/view.h"
#include "loop/session.h"
#include "object/type.h"

class MainMenuVoiceovers : public ViewComponent {
  DESCRIBED;

 public:
  static inline int s_entranceCount = 0;  // in this run

  void PlayEntry() {
    if (!VoiceoverManager::IsInstanceNull())
      VoiceoverManager::Instance().Play(s_entranceCount++ == 0 ? _enterVOFirst : _enterVO);
  }
  void LoseFocus(const FlowParameters&) override { Cancel(); }
  void CloseView(const FlowParameters&) override { Cancel(); }

 private:
  void Cancel() {
    if (VoiceoverManager::IsInstanceNull()) return;
    for (const Handle<VoiceoverResource>& line : {_enterVOFirst, _enterVO})
      if (line) VoiceoverManager::Instance().Cancel(*line);
  }

  Handle<VoiceoverResource> _enterVOFirst, _enterVO;
};

TYPE(MainMenuVoiceovers, "Vantor.VIX.Audio.MainMenuVoiceovers") {
  type.Base<ViewComponent>();
  type.Field("EnterVOFirst", &MainMenuVoiceovers::_enterVOFirst);
  type.Field("EnterVO", &MainMenuVoiceovers::_enterVO);
  type.Method("PlayEntry", &MainMenuVoiceovers::PlayEntry);
}

static const SessionReset s_entranceReset([] { MainMenuVoiceovers::s_entranceCount = 0; });
