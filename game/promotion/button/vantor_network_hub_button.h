#pragma once
// VantorNetworkHubButton: the round more-apps button, with the icons of the maker's other games, one after another. Its
// manager copies it from a template and tells it where it stands; it slides in as soon as its first icon is there.
//
//   button.StatusChanged.Add(this, &Tour::OnButtonStatus);
//   button.ShowButton(entry);
//   button.Hide();                               // it comes back by ShowButton
#include "game/promotion/apps/creative.h"
#include "game/promotion/button/hub_button_configuration.h"
#include "scene/component.h"

class RepositionToResizeCam;
class SpriteRenderer;
class UIButton;
class UIPanel;
class VantorNetworkHubButtonUISparkle;

enum class HubButtonStatus {
  Unknown,
  Displayed,
  Hidden,
  WillDisplay,  // as soon as its icon is there
  SlidingOut,
  SlidingIn,  // from here on it answers to fingers
  NoAppIconsFound,
  SwitchIcon
};

class VantorNetworkHubButton : public Component {
  DESCRIBED;

 public:
  Event<HubButtonStatus> StatusChanged;
  HubButtonStatus CurrentStatus() const { return _status; }
  bool IsShown() const;                                        // or on its way
  const std::string& GetCurrentImage() const { return _app; }  // the game whose icon it shows

  void ShowButton(const VantorNetworkHubButtonConfig::LocationEntry& entry);
  void Hide();

  // Pixels a side that an icon needs here. 0 on a screen that is coarser than all that we know.
  static int GetButtonResolution();

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  struct Choice {
    int Index = 0;  // in the list of games
    std::string App;
    Creative Icon;
  };
  static Choice ChooseApp(int from);
  void FitToScreen();
  Routine ShowIcons();
  void ShowIcon(const Choice& choice, const Handle<Texture>& icon);
  void SlideIn();
  void OnPanelRests(bool isHidden);
  void OnTapped();
  void SetStatus(HubButtonStatus status);
  void SaveCycle() const;

  Ref<UIPanel> _panel;
  Ref<UIButton> _button;
  Ref<RepositionToResizeCam> _place;  // upper right
  Ref<SpriteRenderer> _renderer;
  Ref<VantorNetworkHubButtonUISparkle> _effect;  // of what the renderer shows
  float _size = 96;                              // of an icon

  VantorNetworkHubButtonConfig::LocationEntry _entry;
  Vec3 _corner;  // its place, as authored
  std::string _app;
  HubButtonStatus _status = HubButtonStatus::Unknown;
};
