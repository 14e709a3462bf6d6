#pragma once
// MainMenuView: the map of the house. A room that is released opens behind a loading screen; until the map is gone
// nothing else on it answers.
#include "game/ui/flow/view.h"

class EntryInterstitialComponent;
class MainMenuButton;
class RatingsMonitor;

class MainMenuView : public View {
  DESCRIBED;

 public:
  static inline bool s_haveEnteredView = false;  // before, in this run
  Event<> Entered;                               // it can be seen, and not only again after the settings

  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;
  void OnFocusGain() override;
  void LoseFocus(const FlowParameters& parameters) override;
  void CloseView(const FlowParameters& parameters) override;
  void OnViewClosed() override;

  void SetTouch(bool enabled);

 private:
  void OnMapOpened();
  void CheckForPopups();
  void ListenToButtons(bool listens);
  void OnWorldMapButtonReleased(const std::string& flowAction, const std::string& spawnPoint);
  void GoToRoom();
  void OnStayed();
  void StopWaitingForLoadingScreen();
  // The picture says the game's name in one language; a ribbon below it does in the others.
  void ShowName();

  std::vector<Ref<MainMenuButton>> _mainMenuButtons;
  Ref<SceneObject> _settingsButton;
  Ref<RatingsMonitor> _ratingsMonitor;
  Ref<EntryInterstitialComponent> _entryInterstitialComponent;
  Ref<SceneObject> _nameRibbon;
  std::string _nameOnPicture;
  std::string _chosenAction, _chosenSpawnPoint;  // of the released room
};
