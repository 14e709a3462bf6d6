/*
 * Collects what the hub and interstitials showed and what was tapped, and logs it as telemetry
 * when they open, are tapped or close. Callers add facts at any time; the open, tap and close
 * functions turn them into values under named keys and log a fixed list of these. All of it lives
 * in s_activity, shared by hub and interstitial. Closing either one forgets its games and taps, so
 * displays must be noted before the report that is to count them.
 */
#include "game/promotion/hub/user_activity.h"

#include <algorithm>

#include "data/text.h"
#include "game/content/images/cached_download_request.h"
#include "game/core/values/texts.h"
#include "game/promotion/apps/activity_collector.h"
#include "game/promotion/apps/app_lists.h"
#include "loop/session.h"

namespace UserActivity {
namespace {
constexpr const char* Unknown = "Unknown";

// Collected holds the keyed values and the taps, Displayed one entry per game in the order of
// first showing. The count and the download figures outlast a single window; the rest is emptied
// at each close.
struct {
  ActivityCollector Collected;
  std::vector<std::pair<std::string, std::string>> Displayed;  // app, creative
  int InterstitialCount = 0;                                   // of this run
  // How its last picture or film came from the server; at first none has.
  TelemetryParameters Download = {{"KB_size", "0"},          {"KB_speed", "0"},      {"download_time", "0"},
                                  {"serving_info", "Local"}, {"response_time", "0"}, {"loaded_from_cache", "True"}};
} s_activity;
// A new session starts from the initial values, the count and the download figures included.
const SessionReset s_activityReset([] { s_activity = {}; });

using Creatives = std::vector<std::pair<std::string, std::string>>;

std::vector<std::string> AppsOf(const Creatives& creatives) {
  std::vector<std::string> apps;
  for (const auto& [app, creative] : creatives) apps.push_back(app);
  return apps;
}

std::vector<std::string> NamesOf(const Creatives& creatives) {
  std::vector<std::string> names;
  for (const auto& [app, creative] : creatives) names.push_back(creative);
  return names;
}

// "Banner_Feature_v2.png" is "Banner_Feature", of the format "v2.png". Shorter names are left out.
std::vector<std::string> WithoutFormats(const std::vector<std::string>& creatives) {
  // Splits at '_' and '.', so the example gives Banner, Feature, v2 and png. The last two are the
  // format and are taken out, and the rest is joined again. "icon.png" has two parts, fewer than
  // four, and is skipped.
  std::vector<std::string> names;
  for (const std::string& creative : creatives) {
    std::vector<std::string> parts{""};
    for (const char c : creative) {
      if (c == '_' || c == '.') {
        parts.emplace_back();
      } else {
        parts.back() += c;
      }
    }
    if (parts.size() < 4) continue;
    // Copies, because the erasing below moves or destroys the parts themselves.
    const std::string last = parts[parts.size() - 1], before = parts[parts.size() - 2];
    // A name that ends in a separator has an empty last part; then nothing is taken out.
    if (!last.empty() && !before.empty()) {
      parts.erase(std::ranges::find(parts, last));
      if (const auto found = std::ranges::find(parts, before); found != parts.end()) parts.erase(found);
    }
    names.push_back(Joined(parts, "_"));
    // A side effect that CloseInterstitial relies on for its creative_format. The last name
    // handled wins, and SumUp handles tapped creatives after displayed ones, so a tapped one
    // decides.
    s_activity.Collected.Set("creative_format", before + '.' + last);
  }
  return names;
}

void CountDisplayed() { s_activity.Collected.Set("nb_icons_displayed", std::to_string(s_activity.Displayed.size())); }

enum class Formats { Kept, Removed };

// Writes the lists that the tap and close reports share. Empty lists of taps read as NoTap, empty
// lists of displayed games as Unknown. With Formats::Removed it also sets creative_format, through
// WithoutFormats.
void SumUp(Formats formats) {
  ActivityCollector& collected = s_activity.Collected;
  const std::vector<std::string> tapped = AppsOf(collected.Tapped());
  const std::vector<std::string> installed = ActivityCollector::Split(AppLists::ListOfInstalledApps());
  const auto isTapped = [&](const std::string& app) { return std::ranges::count(tapped, app) > 0; };
  collected.Set("list_download_tapped", ActivityCollector::Join(tapped, ActivityCollector::NoTap));
  // Goes through the installed games and asks which were tapped, so several taps on one game count
  // once. With ABC and VIX installed and ABC tapped, it is 1.
  collected.Set("nb_icons_tapped_owned", std::to_string(std::ranges::count_if(installed, isTapped)));
  collected.Set("list_games_displayed", ActivityCollector::Join(AppsOf(s_activity.Displayed), Unknown));
  const auto names = [&](const Creatives& creatives) {
    return formats == Formats::Removed ? WithoutFormats(NamesOf(creatives)) : NamesOf(creatives);
  };
  collected.Set("list_creatives_displayed", ActivityCollector::Join(names(s_activity.Displayed), Unknown));
  collected.Set("list_creatives_tapped", ActivityCollector::Join(names(collected.Tapped()), ActivityCollector::NoTap));
}

// Leaves InterstitialCount and Download alone, since they describe the run and not one window.
void Forget() {
  s_activity.Collected.Clear();
  s_activity.Displayed.clear();
}
}  // namespace

void AddToHubTelemetry(const std::string& key, std::string value) { s_activity.Collected.Set(key, std::move(value)); }

// Keeps one entry per game. Showing a game again replaces its creative but not its place in the
// list, so nb_icons_displayed counts games and not pictures.
void CreativesDisplayed(const std::string& app, const std::string& creative) {
  const auto known = std::ranges::find(s_activity.Displayed, app, &std::pair<std::string, std::string>::first);
  if (known == s_activity.Displayed.end()) {
    s_activity.Displayed.emplace_back(app, creative);
  } else {
    known->second = creative;
  }
}
void CreativesTapped(const std::string& app, const std::string& creative) { s_activity.Collected.Tap(app, creative); }
void AddHubButtonAppTappedPosition(int position) { s_activity.Collected.AddPosition(position); }
void PromptStore(const std::string& campaign) { s_activity.Collected.PromptStore(campaign); }

void NoteDownload(const CachedDownloadRequest& request) {
  // A creative from the cache says nothing about the network, so the figures of the last real
  // download stay.
  if (request.LoadedFromCache()) return;
  s_activity.Download = {
      {"KB_size", std::to_string(request.KBsDownloaded())},  {"KB_speed", NumberText(request.DataTransferSpeed())},
      {"download_time", NumberText(request.DownloadTime())}, {"serving_info", request.ServerInfo()},
      {"response_time", NumberText(request.ResponseTime())}, {"loaded_from_cache", "False"}};
}

// Copies the figures into the coming report. CloseInterstitial logs them and then clears the
// collected values, so this is needed again before each close.
void SetCDNAnalytics() {
  for (const auto& [key, value] : s_activity.Download) s_activity.Collected.Set(key, value);
}

void OpenHub() {
  // Counted just before logging, as games may have been added since the last report.
  CountDisplayed();
  // Keys in the list that nobody has set are logged as Unknown, such as hub_type if the caller
  // never gave one.
  s_activity.Collected.Log("OpenHub",
                           {"open_reason", "icon_button_tapped", "button_animation", "nb_icons_displayed",
                            "entry_point", "entry_point_details", "hub_type"},
                           Unknown);
}

void OpenInterstitial() {
  // Counted at opening and read at closing, so the first interstitial of a session reports 1.
  ++s_activity.InterstitialCount;
  CountDisplayed();
  s_activity.Collected.Log(
      "OpenInterstitial",
      {"open_reason", "icon_button_tapped", "nb_icons_displayed", "entry_point", "entry_point_details", "hub_type"},
      Unknown);
}

// Sums up in the middle of a visit and does not forget: the hub is still open, and CloseHub has to
// report the same games and taps again.
void TapCTAVNHub() {
  SumUp(Formats::Kept);
  CountDisplayed();
  s_activity.Collected.Log("TapCTAVNHub",
                           {"open_reason", "icon_button_tapped", "entry_point", "hub_type", "app_name", "app_postion",
                            "list_download_tapped", "list_creatives_displayed", "list_creatives_tapped",
                            "list_games_displayed", "nb_icons_displayed", "nb_icons_tapped_owned", "button_animation"},
                           Unknown);
}

void CloseHub() {
  ActivityCollector& collected = s_activity.Collected;
  collected.SetCampaignName();
  collected.SetTappedPositions();
  SumUp(Formats::Kept);
  CountDisplayed();
  // Fills in a reason only if the caller gave none.
  collected.SetMissing("close_reason", "Play");
  collected.Log(
      "CloseHub",
      {"nb_icons_tapped_owned", "icon_button_tapped", "button_animation", "entry_point", "entry_point_details",
       "hub_type", "close_reason", "total_duration", "nb_icons_displayed", "nb_download_tapped", "list_games_displayed",
       "list_creatives_displayed", "list_download_tapped", "list_creatives_tapped", "campaign_name",
       "position_game_tapped", "connection_status", "connection_type"},
      Unknown);
  // Last, because the report above still reads what this clears.
  Forget();
}

void CloseInterstitial() {
  ActivityCollector& collected = s_activity.Collected;
  collected.SetCampaignName();
  collected.Set("position_number_session", GetCurrentSessionInterstitialCount());
  // Creative names go without their formats here, unlike in the hub's reports, and the format has
  // a key of its own.
  SumUp(Formats::Removed);
  collected.SetMissing("close_reason", "Play");
  collected.Log("CloseInterstitial",
                {"nb_icons_tapped_owned",
                 "creative_format",
                 "entry_point",
                 "entry_point_details",
                 "hub_type",
                 "close_reason",
                 "total_duration",
                 "nb_download_tapped",
                 "list_games_displayed",
                 "list_creatives_displayed",
                 "list_download_tapped",
                 "list_creatives_tapped",
                 "campaign_name",
                 "connection_status",
                 "connection_type",
                 "position_number_session",
                 "loaded_from_cache",
                 "response_time",
                 "download_time",
                 "KB_size",
                 "KB_speed",
                 "serving_info"},
                Unknown);
  Forget();
}

// Takes out every "HubButton": "InGameHubButton" becomes "InGame", and "HubButton" alone becomes
// empty. The search starts from the front each time, so one that forms when its surroundings close
// up is removed too.
std::string PlaceOf(std::string location) {
  constexpr std::string_view Button = "HubButton";
  for (size_t at = location.find(Button); at != location.npos; at = location.find(Button))
    location.erase(at, Button.size());
  return location;
}

std::string GetCurrentSessionInterstitialCount() { return std::to_string(s_activity.InterstitialCount); }
}  // namespace UserActivity
