#pragma once
// CrossPromoDrawer: the drawer of the maker's other games, at the edge of the screens that have it. It exists once the
// server has named some games, and its pictures are fetched then.
//
//   if (CrossPromoDrawer::IsReady()) CrossPromoDrawer::Instance().Enable("LandingPage");
//   else CrossPromoDrawer::ConfigurationUpdated.Add(this, &Page::OnDrawerReady);
//   ...
//   if (!CrossPromoDrawer::IsInstanceNull())
//     CrossPromoDrawer::Instance().Disable();        // usually for the rest of the run
//
// It also leads the first way to the map through the landing page, where that has something to show.
#include "assets/template.h"
#include "game/core/services/singleton.h"
#include "game/promotion/apps/kept_pictures.h"
#include "game/promotion/tray/cross_promo_configuration.h"
#include "loop/request.h"

class CrossPromoController;
struct ActionNode;

class CrossPromoDrawer : public SingletonComponent<CrossPromoDrawer> {
  DESCRIBED;

 public:
  static constexpr const char *LaunchCountKey = "CrossPromoLaunchCount",
                              *GameLoopsCountKey = "CrossPromoGameLoopsCount";

  static Event<> ConfigurationUpdated;  // once: it is ready
  static Event<> TrayOpened, TrayClosed;
  static Event<const std::vector<std::string>&> OnCrossPromoControllerCloseAction;  // games tapped while it was open
  static bool IsReady() { return !IsInstanceNull() && Instance()._isReady; }
  CrossPromoConfiguration& Configuration() const { return *_configuration; }

  void Load();                                             // counts a start
  bool ShouldSkipLocation(const std::string& name) const;  // this early there is none
  bool HasFetchedIcons() const;                            // one at least lies on the device

  void Enable(const std::string& location);
  void Disable();
  void CloseGate();  // that a tap has opened
  void SetVisible(bool visible, bool instant = false);
  void GameLoopCompleted() { IncrementAndSaveCounter(GameLoopsCountKey); }  // for places that count in "GAME_LOOPS"
  Ref<CrossPromoController> Controller() const { return _controller; }      // none before the first place

  void FetchPictures() const;
  static int32_t IncrementAndSaveCounter(const std::string& key);

 private:
  void OnConfigurationUpdated();
  void OnTemplateLoaded(const Request<>& loaded);
  void LeadToLandingPage(const ActionNode& action, std::string& viewKey);

  Handle<CrossPromoConfiguration> _configuration;
  KeptPictures _keptPictures;
  Ref<CrossPromoController> _controller;  // from the first place on that has the drawer
  std::string _location;                  // that waits for it
  bool _isReady = false, _hasLedToMap = false;
};
