#pragma once
// UserActivity: what families do in the hub, collected while it is open and reported in five events. In the order of a
// hub's life: values by whoever knows them, OpenHub or OpenInterstitial, TapCTAVNHub for each game, CloseHub or
// CloseInterstitial, which forgets it all.
//
//   UserActivity::AddToHubTelemetry("icon_button_tapped", "PUD_icon.png");
#include <string>

#include "game/telemetry/vantor_telemetry.h"

class CachedDownloadRequest;

namespace UserActivity {
void AddToHubTelemetry(const std::string& key, std::string value);

void CreativesDisplayed(const std::string& app, const std::string& creative);
void CreativesTapped(const std::string& app, const std::string& creative);
void AddHubButtonAppTappedPosition(int position);
void PromptStore(const std::string& campaign);

void NoteDownload(const CachedDownloadRequest& request);  // of a picture or a film
void SetCDNAnalytics();                                   // how the last one of this run came that was not there yet

void OpenHub();           // for the more-apps button
void OpenInterstitial();  // by itself
void TapCTAVNHub();
void CloseHub();
void CloseInterstitial();
std::string GetCurrentSessionInterstitialCount();
std::string PlaceOf(std::string location);  // "MainMenu" of "MainMenuHubButton"
}  // namespace UserActivity
