#pragma once
// CrossPromoController: the drawer at one place of the game. It is gone, closed with its knob, or open, by itself or by
// the family's finger; it shows the games whose icons are on the device, and asks a grown-up before any page opens.
#include <map>
#include <string>
#include <vector>

#include "assets/template.h"
#include "game/platform/clock/timestamp.h"
#include "game/promotion/apps/creative.h"
#include "game/promotion/apps/exit_gate.h"
#include "game/promotion/tray/cross_promo_configuration.h"
#include "game/touch/widgets/lists/scroll_data.h"

class CrossPromoUI;
class ScrollItemController;
class ScrollTouchController;
class SpriteRenderer;

// An icon in the drawer. It lies there while its object is switched on.
class CrossPromoItem : public ScrollDataItem {
  DESCRIBED;

 public:
  Creative Icon;

  void SetTextures(const Handle<Texture>& icon, const Handle<Texture>& mask, const Handle<Texture>& highlight);
  const Handle<Texture>& AgeGateImage() const { return _ageGateImage; }

 private:
  Ref<SpriteRenderer> _image;
  float _size = 128;
  Handle<Texture> _ageGateImage;
};

class CrossPromoScrollData : public ScrollData {
 public:
  void RefreshComponentList() override;
};

class CrossPromoController : public Component {
  DESCRIBED;

 public:
  void Enable(const std::string& locationName);
  void Disable();
  void CloseGate() { _gate.Close(); }

  Event<const std::vector<std::string>&> OnCrossPromoControllerCloseAction;  // games that were tapped while it was open
  bool IsActive() const { return bool(_currentLocation); }                   // it is enabled somewhere
  TrayState CurrentState() const { return _state; }
  CrossPromoUI& Ui() const { return *_crossPromoUI; }

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void ChangeState(TrayState state);
  void EvaluateStartState(TrayState otherwise);  // when it is not its turn
  void Open(const char* reason);                 // for reports: who opens it
  void Close(const char* reason, TrayState state);
  void ShowPanels();
  bool TrayHasContent() const;

  void DownloadTextures();
  Routine ShowIcons();
  void UpdateScrollData();

  void StopScrolling();
  Routine ScrollByItself();

  void OnTrayButtonFired();
  void OnTrayScaleChange();
  void OnListTouched(Ref<ScrollTouchController>) { StopScrolling(); }
  void OnInternetReachabilityChanged(bool isReachable);
  void OnIconItemFired(const std::string& app);
  void OnGateClosed(AgeGateChallengeResult result);
  void OpenProductPage();

  Ref<CrossPromoUI> _crossPromoUI;
  Ref<ScrollItemController> _scrollItemController;
  Handle<Template> _itemTemplate;
  float _scrollSpeed = 50;  // units a second, when it scrolls by itself

  std::shared_ptr<CrossPromoLocation> _currentLocation;  // null: it is enabled nowhere
  std::string _currentLocationName;
  TrayState _state = TrayState::HIDE_WITHOUT_TRAY_BUTTON;
  bool _pauseAutoOpen = true;
  float _autoOpenTimer = 0, _scrollTimer = 0;  // seconds closed, and without a finger on the list
  RunningRoutine _scrolling, _showingIcons;

  std::vector<std::pair<std::string, Ref<CrossPromoItem>>> _items;  // apps, in the order in which they came
  bool _hasIcons = false;
  int _numberOfActiveItems = 0;

  DurationTracker _openTime;
  std::string _openReason;
  std::vector<std::string> _tappedApps;  // since it closed last

  ExitGate _gate;
  std::string _tappedApp;
};
