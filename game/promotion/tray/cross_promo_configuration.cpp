/*
 * Reads the drawer's settings from a server's table and answers what the drawer should do at a
 * place and which games it shows in which order. LoadFromJsonFile takes over the plain values,
 * replaces the named locations while keeping their counts of this run, and builds the list of
 * games before FilterAppsByCycleType turns it to the game whose turn it is. SaveAppCycleSettings
 * stores that position for PlaceInCycle under the same key. StartState then decides for a location
 * from its thresholds, its limit for this run and the frequency.
 */
#include "game/promotion/tray/cross_promo_configuration.h"

#include <algorithm>

#include "game/ads/configurations/ad_config.h"
#include "game/persistence/saves/save_manager.h"
#include "game/promotion/apps/creative.h"
#include "game/serialization/json/typed_reads.h"
#include "object/type.h"

TYPE(eAdTextPosition, "Vantor.CrossPromo.eAdTextPosition") {
  type.Member("LEFT", eAdTextPosition::LEFT);
  type.Member("RIGHT", eAdTextPosition::RIGHT);
}
TYPE(eScreenPosition, "Vantor.CrossPromo.CrossPromoUI.eScreenPosition") {
  type.Member("BOTTOM", eScreenPosition::BOTTOM);
  type.Member("TOP", eScreenPosition::TOP);
}
TYPE(FrequencyType, "Vantor.CrossPromo.FrequencyType") {
  type.Member("LAUNCHES", FrequencyType::LAUNCHES);
  type.Member("GAME_LOOPS", FrequencyType::GAME_LOOPS);
}
TYPE(TrayState, "Vantor.CrossPromo.CrossPromoController.eState") {
  using enum TrayState;
  type.Member("HIDE_WITH_TRAY_BUTTON", HIDE_WITH_TRAY_BUTTON);
  type.Member("HIDE_IMMEDIATE_WITH_TRAY_BUTTON", HIDE_IMMEDIATE_WITH_TRAY_BUTTON);
  type.Member("HIDE_WITHOUT_TRAY_BUTTON", HIDE_WITHOUT_TRAY_BUTTON);
  type.Member("HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON", HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON);
  type.Member("SHOW", SHOW);
}

namespace {
constexpr float LongestFade = 5;  // seconds, whatever a server says
}  // namespace

CrossPromoLocation CrossPromoLocation::FromTable(const ValueMap& table) {
  CrossPromoLocation location;
  // The value already in the location serves as the fallback, so a key the table lacks keeps the
  // struct's initial value: TrayHiddenUntilCount stays 2.
  const auto read = [&](const char* key, auto& value) { value = GetValue(table, key, value); };
  read("Enabled", location.Enabled);
  read("SkipUntilSessionCount", location.SkipUntilSessionCount);
  read("FrequencyCountType", location.FrequencyCountType);
  read("TrayClosedUntilCount", location.TrayClosedUntilCount);
  read("TrayHiddenUntilCount", location.TrayHiddenUntilCount);
  read("TrayOpenFrequency", location.TrayOpenFrequency);
  read("MaxCountTrayOpenPerSession", location.MaxCountTrayOpenPerSession);
  read("MaxCountTrayAvailablePerSession", location.MaxCountTrayAvailablePerSession);
  read("AllowTrayToClose", location.AllowTrayToClose);
  read("TrayOrientation", location.TrayOrientation);
  return location;
}

bool CrossPromoLocation::TrayIsAvailable() const {
  return MaxCountTrayAvailablePerSession == 0 || CurrentCountTrayWasAvailable < MaxCountTrayAvailablePerSession;
}

// With a limit of 2 the drawer may start open while the count is 0 or 1, and no more once it has
// reached 2.
bool CrossPromoLocation::TrayCanStartOpen() const {
  return MaxCountTrayOpenPerSession == 0 || CurrentCountTrayStartedOpen < MaxCountTrayOpenPerSession;
}

// The hidden stage is tested first and wins where the two overlap. With TrayHiddenUntilCount 2 and
// TrayClosedUntilCount 5, counts 0 and 1 hide the drawer with its button, 2 to 4 leave the button,
// and from 5 on the limit and the frequency decide.
std::optional<TrayState> CrossPromoLocation::StartState(int32_t count) const {
  if (count < TrayHiddenUntilCount) return TrayState::HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON;
  if (count < TrayClosedUntilCount) return TrayState::HIDE_WITH_TRAY_BUTTON;
  // Counted from the end of the closed stage, so the first start after it is 0. The wider type
  // keeps the subtraction from overflowing if a server sends a large negative threshold.
  const int64_t since = int64_t(count) - TrayClosedUntilCount;
  if (TrayCanStartOpen() && AdConfig::IsFrequencyValid(TrayOpenFrequency, since)) return TrayState::SHOW;
  return {};
}

void CrossPromoConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  // An empty table changes nothing; the settings of the last load stay.
  if (values.empty()) return;
  // A key missing from a table that has others falls back to the default written here, not to the
  // value of an earlier load.
  Enabled = GetValue(values, "Enabled", true);
  SkipLandingPage = GetValue(values, "SkipLandingPage", false);
  ShowAgeGate = GetValue(values, "ShowAgeGate", true);  // one forgotten line must not open stores to children
  ShowAgeGateImage = GetValue(values, "ShowAgeGateImage", true);
  SuppressExitGate = GetValue(values, "SuppressExitGateOnSuccess", false);
  // Held between 0 and LongestFade, like the two other times below: 9 becomes 5, and a negative
  // number 0.
  AgeGateMessageDisplayDelay = std::clamp(GetValue(values, "AgeGateMessageDisplayDelay", 1.0f), 0.0f, LongestFade);
  AutoOpenTime = GetValue(values, "AutoOpenTime", 15.0f);
  CrossPromoSceneFadeInTime = std::clamp(GetValue(values, "CrossPromoSceneFadeInTime", 1.0f), 0.0f, LongestFade);
  TrayTargetAspectRatio = GetValue(values, "TrayTargetAspectRatio", 4 / 3.0f);
  TrayScaler = GetValue(values, "TrayScaler", 1.0f);
  AdTextLocalizationKey = GetValue(values, "AdTextLocalizationKey", "AD_WORD");
  AdText = GetValue(values, "AdText", "AD");
  AdTextPosition = GetValue(values, "AdTextPosition", eAdTextPosition::LEFT);
  HideTrayIfNoContent = GetValue(values, "HideTrayIfNoContent", false);
  TrayPopUpTime = std::clamp(GetValue(values, "TrayPopUpTime", 0.3f), 0.0f, LongestFade);
  AutoScrollingEnabled = GetValue(values, "AutoScrollingEnabled", true);
  DestroyCrossPromoOnDisable = GetValue(values, "DestroyCrossPromoOnDisable", true);
  MaskImagePath = GetValue(values, "Mask", "");
  HighlightImagePath = GetValue(values, "Highlight", "");

  // Those that it no longer names stay as they were.
  for (const auto& [key, value] : GetValue<ValueMap>(values, "Locations")) {
    const std::string* name = key.Get<std::string>();
    const ValueMap* table = value.Get<ValueMap>();
    // An entry whose name is no text or whose value is no table is passed over, and the rest are
    // still read.
    if (!name || !table) continue;
    // Each load makes a new object. Whoever kept a pointer from LocationAt goes on seeing the old
    // settings and counts until asking again.
    auto location = std::make_shared<CrossPromoLocation>(CrossPromoLocation::FromTable(*table));
    if (const auto old = std::exchange(_locations[*name], location)) {
      // The counts belong to the run, not to the server's table. Without this a second load would
      // lift the limits per session.
      location->CurrentCountTrayStartedOpen = old->CurrentCountTrayStartedOpen;
      location->CurrentCountTrayWasAvailable = old->CurrentCountTrayWasAvailable;
    }
  }

  // 0 means no limit of the server's own; a larger number than AppLists::Most is cut down to it.
  const int most = GetValue(values, "MaxNbIconToShow", 0);
  _apps = AppLists::ForTray(GetValue(values, "AppDetails", std::vector<std::string>()),
                            {.MovesInstalled = GetValue(values, "ReprioritizeInstalledApps", true),
                             .ShowsInstalled = GetValue(values, "ShowInstalledApps", false),
                             .MaxNbIconToShow = most == 0 ? AppLists::Most : std::min(most, AppLists::Most)});
  _cycle = CycleNamed(GetValue(values, "CycleType", ""));
  FilterAppsByCycleType();
}

float CrossPromoConfiguration::TrayScale(Vec2 screen) const {
  // A 0 in either setting keeps the authored size, and a target of 0 would otherwise be a divisor
  // below.
  if (TrayScaler == 0 || TrayTargetAspectRatio == 0) return 1;
  // Longer side by shorter, so both orientations get the same scale. With TrayScaler 1 and a
  // target of 4:3, a screen of 1920 by 1080 gives 1.78 / 1.33, about 1.33; one of 2048 by 1536
  // gives 1.
  const float aspect = std::max(screen.x, screen.y) / std::min(screen.x, screen.y);
  return std::clamp(TrayScaler * aspect / TrayTargetAspectRatio, 0.3f, 2.0f);
}

void CrossPromoConfiguration::FilterAppsByCycleType() {
  // The list is compared and remembered as it came, before the rotation below; compared
  // afterwards, the same content would look new.
  const bool isNew = std::exchange(_listed, _apps) != _apps;  // content may come twice, and turns once
  if (_apps.empty()) return;
  const int32_t count = int32_t(_apps.size());
  // A changed list moves on by one game, an unchanged one by none. The remainder wraps the
  // position and also brings it back into range when the list has become shorter: with 3 games, 2
  // is followed by 0. The return above keeps count from being 0 here.
  if (_cycle == AppCycle::SessionCycle) _appIndex = (_appIndex + int(isNew)) % count;
  _appIndex = PlaceInCycle(_cycle, PositionKey, _appIndex, count);
  // Brings the chosen game to the front and keeps the order of the circle: position 1 turns A, B,
  // C into B, C, A. The guest is placed afterwards, as the rotation would move it.
  std::ranges::rotate(_apps, _apps.begin() + _appIndex);
  AppLists::PlaceGuest(_apps);
}

void CrossPromoConfiguration::SaveAppCycleSettings() {
  // With ResumeCycle the position moves on by one game at each save and wraps at the end; an empty
  // list sets it to 0 instead of dividing by its size. For other cycles it is saved unchanged.
  if (_cycle == AppCycle::ResumeCycle) _appIndex = _apps.empty() ? 0 : (_appIndex + 1) % int32_t(_apps.size());
  SaveManager::Instance().Save(PositionKey, _appIndex);
}

bool CrossPromoConfiguration::IsListed(const std::string& app) const { return std::ranges::count(_apps, app) > 0; }

// Gives out the stored object itself, not a copy, so a count raised through the pointer is the one
// that the limits are tested against and that the next load carries over.
std::shared_ptr<CrossPromoLocation> CrossPromoConfiguration::LocationAt(const std::string& name) const {
  const auto found = _locations.find(name);
  return found == _locations.end() ? nullptr : found->second;
}

std::vector<std::string> CrossPromoConfiguration::GetRemoteTextureUris() const {
  return IconAddresses(_apps, {MaskImagePath, HighlightImagePath});
}
