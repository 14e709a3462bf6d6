#pragma once
// MainMenuButton: a room of the map. Of all rooms only the first one that is released counts, until the map asks anew.
//
//   "MainMenuButton": { "FlowAction": "GO_TO_MAIN_FLOOR", "DirectionTag": "MainFloor_Kitchen",
//                       "EnterVoiceoverResource": "Voiceovers/NarratorKitchen" }
#include "assets/asset.h"
#include "game/ui/buttons/vui_button_effect.h"

class VoiceoverResource;

class MainMenuButton : public VUIButtonEffect {
  DESCRIBED;

 public:
  Event<const std::string&, const std::string&> Released;  // with action and spawn point
  static inline bool IsReleased = false;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnButtonReleased(IVUIButton& button) override;

 private:
  std::string _flowAction;                            // opens the floor
  std::string _directionTag;                          // where its view begins; empty: where it likes
  Handle<VoiceoverResource> _enterVoiceoverResource;  // what the room is called
};
