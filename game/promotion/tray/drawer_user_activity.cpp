#include "game/promotion/tray/drawer_user_activity.h"

#include <algorithm>

#include "game/promotion/apps/activity_collector.h"
#include "game/promotion/apps/app_lists.h"
#include "game/promotion/network/vantor_network_telemetry.h"
#include "loop/session.h"

namespace DrawerUserActivity {
namespace {
ActivityCollector s_activity;
const SessionReset s_activityReset([] { s_activity.Clear(); });

constexpr const char* NoApps = "NoApps";

void SetDisplayed(const char* apps, const char* count) {
  s_activity.Set("list_icons_displayed", apps);
  s_activity.Set("nb_icons_displayed", count);
}

std::vector<std::string> SetOwned() {
  std::vector<std::string> owned = ActivityCollector::Split(AppLists::ListOfInstalledApps());
  s_activity.Set("nb_apps_owned", std::to_string(owned.size()));
  s_activity.Set("list_apps_owned", ActivityCollector::Join(owned, NoApps));
  return owned;
}
}  // namespace

void AddTelemetry(const std::string& key, std::string value) { s_activity.Set(key, std::move(value)); }
void IconTapped(const std::string& app, const std::string& icon) { s_activity.Tap(app, icon); }
void AddDrawerAppTappedPosition(int position) {
  s_activity.Set("app_position", std::to_string(position));
  s_activity.AddPosition(position);
}
void PromptStore(const std::string& campaign) { s_activity.PromptStore(campaign); }

void OpenVNDrawer() {
  if (!s_activity.Has("list_icons_displayed")) SetDisplayed(NoApps, "0");
  SetOwned();
  s_activity.Log("OpenVNDrawer",
                 {"entry_point", "list_icons_displayed", "nb_icons_displayed", "nb_apps_owned", "list_apps_owned"});
}

void OpenVNPromptDrawer() {
  const bool isInstalled = s_activity.Has("app_name") &&
                           AppLists::ListOfInstalledApps().find(s_activity.Get("app_name")) != std::string::npos;
  s_activity.Set("app_currently_installed", isInstalled ? "true" : "false");
  s_activity.Log("OpenVNPromptDrawer", {"entry_point", "app_name", "app_name_details", "app_position",
                                        "list_icons_displayed", "nb_icons_displayed", "app_currently_installed"});
}

void CloseVNLandingPage() {
  const auto& tapped = s_activity.Tapped();
  const std::vector<std::string> owned = SetOwned();
  const auto isOwned = [&](const auto& tap) { return std::ranges::count(owned, tap.first) > 0; };
  s_activity.SetTappedPositions();
  s_activity.SetCampaignName();
  s_activity.Set("nb_icons_tapped", std::to_string(tapped.size()));
  s_activity.Set("list_icons_tapped", tapped.empty() ? ActivityCollector::NoTap : tapped.back().first);
  s_activity.Set("list_icons_tapped_details", tapped.empty() ? ActivityCollector::NoTap : tapped.back().second);
  s_activity.Set("nb_icons_tapped_owned", std::to_string(std::ranges::count_if(tapped, isOwned)));
  s_activity.SetMissing("close_reason", "Play");
  s_activity.SetMissing("early_concept_response", "N/A");
  s_activity.SetMissing("duration", "0");
  s_activity.SetMissing("drawer_displayed", "false");
  if (!s_activity.Has("list_icons_displayed") || s_activity.Get("drawer_displayed") == "false")
    SetDisplayed(NoApps, "0");
  for (const auto& [key, value] : VantorNetworkTelemetry::Connection()) s_activity.Set(key, value);
  s_activity.Log("CloseLandingPage",
                 {"list_apps_owned", "entry_point", "nb_icons_tapped", "list_icons_displayed", "nb_icons_displayed",
                  "nb_apps_owned", "list_icons_tapped", "list_icons_tapped_details", "campaign_name",
                  "nb_icons_tapped_owned", "duration", "drawer_displayed", "close_reason", "early_concept_response",
                  "position_game_tapped", "connection_status", "connection_type"});
  s_activity.Clear();
}
}  // namespace DrawerUserActivity
