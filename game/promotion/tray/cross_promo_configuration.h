#pragma once
// What a server says about the drawer of the maker's other games ("VantorNetworkDrawer"): which games lie in it, and
// how it behaves at each of its places:
//
//   { "AppDetails": ["PUD", "BEE"], "Locations": { "LandingPage": { "TrayHiddenUntilCount": 0 } } }
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/promotion/apps/app_lists.h"
#include "object/maths.h"

enum class eAdTextPosition { LEFT = 0, RIGHT = 1 };
enum class eScreenPosition { BOTTOM = 0, TOP = 1 };
enum class FrequencyType { LAUNCHES = 0, GAME_LOOPS = 1 };

// With its tray button the drawer can be opened while it is closed.
enum class TrayState {
  HIDE_WITH_TRAY_BUTTON = 0,
  HIDE_IMMEDIATE_WITH_TRAY_BUTTON = 1,
  HIDE_WITHOUT_TRAY_BUTTON = 2,
  HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON = 3,
  SHOW = 4
};

// A place of the game that has the drawer. All counts are of starts, or of what else "FrequencyCountType" says.
struct CrossPromoLocation {
  bool Enabled = true;
  int32_t SkipUntilSessionCount = 0;
  FrequencyType FrequencyCountType = FrequencyType::LAUNCHES;
  int32_t TrayClosedUntilCount = 0;             // with its button
  int32_t TrayHiddenUntilCount = 2;             // without it
  int32_t TrayOpenFrequency = 1;                // from then on open each so many times (0: never), else without it
  int32_t MaxCountTrayOpenPerSession = 0;       // 0: any number
  int32_t MaxCountTrayAvailablePerSession = 0;  // 0: any number
  bool AllowTrayToClose = false;
  eScreenPosition TrayOrientation = eScreenPosition::BOTTOM;

  int32_t CurrentCountTrayStartedOpen = 0, CurrentCountTrayWasAvailable = 0;  // in this run

  static CrossPromoLocation FromTable(const ValueMap& table);
  bool TrayIsAvailable() const;
  bool TrayCanStartOpen() const;
  std::optional<TrayState> StartState(int32_t count) const;  // none: as it is
};

class CrossPromoConfiguration : public FilterableConfiguration {
 public:
  static constexpr const char *LandingPage = "LandingPage", *PositionKey = "VantorNetworkDrawerAppPosition";

  std::string Key() const override { return "VantorNetworkDrawer"; }

  bool Enabled = true, SkipLandingPage = false;
  bool ShowAgeGate = true, ShowAgeGateImage = true, SuppressExitGate = false;
  float AgeGateMessageDisplayDelay = 1;                    // seconds
  float AutoOpenTime = 15;                                 // seconds until it opens by itself; 0: never
  float CrossPromoSceneFadeInTime = 1;                     // seconds
  float TrayTargetAspectRatio = 4 / 3.0f, TrayScaler = 1;  // its size on a screen of that shape; 0: as authored on all
  float TrayScale(Vec2 screen) const;                      // longer screens have a larger one
  std::string AdTextLocalizationKey = "AD_WORD", AdText = "AD";
  eAdTextPosition AdTextPosition = eAdTextPosition::LEFT;
  bool HideTrayIfNoContent = false;
  float TrayPopUpTime = 0.3f;
  bool AutoScrollingEnabled = false;
  bool DestroyCrossPromoOnDisable = true;
  std::string MaskImagePath, HighlightImagePath;  // pictures that all icons wear

  const std::vector<std::string>& AppDetails() const { return _apps; }  // games in their order
  bool IsListed(const std::string& app) const;
  std::shared_ptr<CrossPromoLocation> LocationAt(const std::string& name) const;  // null: it has no drawer

  std::vector<std::string> GetRemoteTextureUris() const;  // of all pictures
  void SaveAppCycleSettings();                            // with "ResumeCycle" it is the next game's turn

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  void FilterAppsByCycleType();

  std::vector<std::string> _apps, _listed;  // from the first one on; as the server has them
  std::map<std::string, std::shared_ptr<CrossPromoLocation>> _locations;
  AppCycle _cycle = AppCycle::NoCycle;
  int32_t _appIndex = 0;  // of the game that comes first
};
