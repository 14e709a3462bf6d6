/*
 * Prepares one hub of promoted games at a time, shows it, and leads a tap on a game to its store
 * page, through an exit gate where the entry asks for one. CacheAd picks campaign and layout and
 * starts Prepare, which builds window and view; OnViewCached then sets _isReady, without which
 * PlayAd refuses. _hub carries entry, campaign and tap count along until ClearAdCache drops it
 * after a failure, a dismissal or a replacement. Waking up also starts the campaign configuration,
 * whose answer sets off the icon downloads, and fetches the header picture.
 */
#include "game/promotion/hub/vantor_network_hub_ad_service.h"

#include <algorithm>

#include "assets/assets.h"
#include "assets/provider.h"
#include "assets/template.h"
#include "data/text.h"
#include "device/app.h"
#include "game/content/localization/localization_service.h"
#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/promotion/apps/app_page.h"
#include "game/promotion/apps/creative.h"
#include "game/promotion/hub/hub_templates.h"
#include "game/promotion/hub/user_activity.h"
#include "game/promotion/hub/vantor_network_hub_more_vantor.h"
#include "game/promotion/network/vantor_network_service.h"
#include "loop/session.h"
#include "net/url.h"
#include "object/type.h"

TYPE(VantorNetworkHubAdService, "Vantor.VantorNetwork.VantorNetworkHubAdService") { type.Base<Component>(); }

HubTrigger VantorNetworkHubAdService::Trigger = HubTrigger::None;

namespace {
// The static outlives any one service, so a session reset has to put it back.
const SessionReset s_triggerReset([] { VantorNetworkHubAdService::Trigger = HubTrigger::None; });
}  // namespace

void VantorNetworkHubAdService::OnWake() {
  _gate.Closed.Add(this, &VantorNetworkHubAdService::OnGateClosed);
  if (const Ref<IAppDistributor> store = VantorNetworkService::Distributor())
    store->StoreViewOpened.Add(this, &VantorNetworkHubAdService::OnStoreViewOpened);
  _icons.Completed.Add(this, [this] { OnIntialized(); });
  _keptPictures.Announce();
  if (const auto localization = CoreServices::Get<ILocalizationService>())
    localization->LocaleUpdated.Add(this, &VantorNetworkHubAdService::CacheHeader);
  CacheHeader();
  _configuration = DynamicConfiguration::Create<VantorNetworkHubCampaignConfiguration>();
  // Subscribed before Load, so that an answer arriving inside the call is not missed.
  _configuration->ServerResponseReceived.Add(this, &VantorNetworkHubAdService::InitiateCreativesDownload);
  _configuration->Load();
}

void VantorNetworkHubAdService::OnDestroyed() { ClearAdCache(); }

// Keeps the order of the campaigns and, for an app named by several, its first place. Names
// without metadata are skipped. InitiateCreativesDownload relies on this order when it cuts off
// the icons.
std::vector<std::shared_ptr<AppMetadata>> VantorNetworkHubAdService::PromotedApps() const {
  std::vector<std::shared_ptr<AppMetadata>> apps;
  for (const std::shared_ptr<HubCampaign>& campaign : _configuration->Campaigns())
    for (const std::string& name : campaign->Apps)
      if (const auto app = VantorNetworkCreativesConfiguration::GetAppMetadata(name);
          app && std::ranges::count(apps, app) == 0)
        apps.push_back(app);
  return apps;
}

void VantorNetworkHubAdService::InitiateCreativesDownload() {
  std::vector<std::string> icons, all;
  for (const std::shared_ptr<AppMetadata>& app : PromotedApps()) {
    for (const auto* creatives : {&app->IconURIInfo, &app->VideoURIInfo, &app->ImageURIInfo})
      if (*creatives) UriExtensions::BuildAssetUri(**creatives, all);
    // The limit is checked against addresses gathered so far, before each app adds its own. Apps
    // past it still have their icon in the full list told to _keptPictures.
    if (app->IconURIInfo && icons.size() < size_t(AppLists::Most))
      UriExtensions::BuildAssetUri(*app->IconURIInfo, icons);
  }
  _keptPictures.Tell(all);
  _icons.Fetch(icons);
}

// ---- Making a hub ready ----

void VantorNetworkHubAdService::CacheAd(const AdConfig::AdEntry& entry) {
  // A hub on show is left untouched: the request fails before anything is cleared. Past this line
  // the earlier hub is gone, even if the new entry turns out to have no campaign.
  if (MoreVantorHubIsShowing()) return HubAdStatusUpdated(AdvertisementServiceStatus::AdCacheFailed);
  ClearAdCache();
  const std::shared_ptr<HubCampaign> campaign = _configuration->CampaignAt(entry.Location);
  if (!campaign || campaign->Apps.empty()) return HubAdStatusUpdated(AdvertisementServiceStatus::AdCacheFailed);
  _hub = std::make_shared<CachedAd>(CachedAd{entry, campaign,
                                             VantorNetworkCreativesConfiguration::GetAppMetadata(campaign->GetApp()),
                                             VantorNetworkHubLayoutConfiguration::GetRandomLayout(entry)});
  if (!_hub->IsForButton() && Trigger != HubTrigger::HubButtonTapped)
    UserActivity::AddToHubTelemetry("button_animation", "Automatic");
  _preparing = StartRoutine(Prepare());
}

// Each template comes in a version for the exact aspect and one for the orientation. Locate tells
// whether the first exists; an empty result means falling back to the second. ClearAdCache stops
// this routine, which is why _hub can be used after every wait.
Routine VantorNetworkHubAdService::Prepare() {
  // Remembers the screen's shape at the start, so that IsAdCached can tell if it was turned during
  // or after the preparation.
  _madeFor = HubTemplates::Window().OfAspect;
  const HubTemplates::Paths windows = HubTemplates::Window(),
                            views = HubTemplates::View(
                                VantorNetworkHubLayoutConfiguration::GetLayoutFromType(_hub->Layout).Sections.front());
  const auto windowPlaces = Assets::Locate(windows.OfAspect);
  const auto viewPlaces = Assets::Locate(views.OfAspect);
  co_await windowPlaces;
  co_await viewPlaces;
  const auto windowLoad =
      Assets::Load<Template>(windowPlaces.Result().empty() ? windows.OfOrientation : windows.OfAspect);
  const auto viewLoad = Assets::Load<Template>(viewPlaces.Result().empty() ? views.OfOrientation : views.OfAspect);
  const Handle<Template> window = co_await windowLoad;
  const Handle<Template> view = co_await viewLoad;
  co_await LoadHeader();
  if (!window || !view) {
    OnViewCached(false);
    co_return;
  }
  _window = Copy(window->Root(), {.Parent = OwnObject()}).GetComponent<VantorNetworkHubMoreVantor>();
  _window->AdDismissed.Add(this, &VantorNetworkHubAdService::OnDismissed);
  _view = Copy(view->Root(), {.Parent = _window->LayoutContainer()}).GetComponent<MoreVantorView>();
  // Comes after the view was copied into the window, so that one recursive call moves both to the
  // hub's layer.
  ChangeLayersRecursively(_window->OwnObject(), HouseLayers::VantorNetworkHub);
  // All handlers are in place before Cache, which may report its result inside the call.
  _view->Cached.Add(this, &VantorNetworkHubAdService::OnViewCached);
  _view->Failed.Add(this, &VantorNetworkHubAdService::Close);
  _view->ButtonTapped.Add(this, &VantorNetworkHubAdService::OnTapped);
  _view->Cache(_hub);
}

// Runs as part of Prepare, and again on its own when the picture arrives for a hub that is already
// ready. A hub not meant for the button shows no header if its app hides the branding.
Routine VantorNetworkHubAdService::LoadHeader() {
  const auto load = Creative{.Name = {}, .Address = _headerAddress}.LoadTexture();
  _header = co_await load;
  if (!_hub->IsForButton() && _hub->App && _hub->App->HideVantorBranding) _header = nullptr;
}

// State is settled before the status goes out: a listener may call PlayAd at once on success, or
// CacheAd on failure, without its new hub being cleared afterwards.
void VantorNetworkHubAdService::OnViewCached(bool isReady) {
  _isReady = isReady;
  if (!isReady) ClearAdCache();
  HubAdStatusUpdated(isReady ? AdvertisementServiceStatus::AdCacheSucess : AdvertisementServiceStatus::AdCacheFailed);
}

// More than a question: a hub that no longer fits is cleared here, so the caller has to ask
// CacheAd for another.
bool VantorNetworkHubAdService::IsAdCached(const AdConfig::AdEntry& entry) {
  if (!_isReady || MoreVantorHubIsShowing()) return false;
  if (!VantorNetworkHubLayoutConfiguration::IsValidLayout(_hub->Layout, entry) ||
      _madeFor != HubTemplates::Window().OfAspect) {
    ClearAdCache();
    return false;
  }
  // A hub made for one entry may serve another that allows its layout. Gate and store page then
  // use the new entry, while the campaign remains the one chosen in CacheAd.
  _hub->Entry = entry;
  return true;
}

void VantorNetworkHubAdService::ClearAdCache() {
  // Stopped first, because the routine reads _hub after its waits.
  _preparing.Stop();
  _isReady = false;
  _gate.SuppressUntilLeft(false);
  _hub = nullptr;
  _header = nullptr;
  // Destroyed later, not now, since this may run inside the window's own AdDismissed event. The
  // window clears that event when it is destroyed, so clearing an open hub sends no AdDismissed
  // status.
  if (_window) DestroyLater(Ref<SceneObject>(_window->OwnObject()));
  _window = nullptr;
  _view = nullptr;
}

// ---- Showing it ----

bool VantorNetworkHubAdService::MoreVantorHubIsShowing() const { return _window && _window->IsOpen(); }

bool VantorNetworkHubAdService::PlayAd() {
  if (!_isReady || MoreVantorHubIsShowing()) return false;
  UserActivity::AddToHubTelemetry("hub_type", std::string(Types::NameOf(_hub->Layout)));
  _window->Open(_view, _header);
  // Open can fail to lay out the view and close again within the call. OnDismissed has then
  // already cleared _window and reported AdDismissed, so AdDisplayed is left out, though the
  // result is still true.
  if (MoreVantorHubIsShowing()) HubAdStatusUpdated(AdvertisementServiceStatus::AdDisplayed);
  return true;
}

void VantorNetworkHubAdService::Close() {
  if (MoreVantorHubIsShowing()) _window->OnClosePressed();
}

void VantorNetworkHubAdService::OnDismissed() {
  UserActivity::AddToHubTelemetry("nb_download_tapped", std::to_string(_hub->NbDownloadTapped));
  if (!_hub->IsForButton()) UserActivity::SetCDNAnalytics();
  // Read before ClearAdCache, which sets _hub to null.
  const bool wasForButton = _hub->IsForButton();
  ClearAdCache();
  // Should the gate report Closed from here, OnGateClosed finds no hub showing and returns.
  _gate.Close();
  // Reset before the status goes out, so that a listener which caches the next hub at once does
  // not find the old trigger.
  if (wasForButton) Trigger = HubTrigger::None;
  HubAdStatusUpdated(AdvertisementServiceStatus::AdDismissed);
}

// ---- A tap on a game ----

void VantorNetworkHubAdService::OnTapped(const TappedApp& app) {
  if (_gate.IsOpen()) return;
  // Kept because the store page may open much later, when the gate has closed.
  _tapped = app;
  ++_hub->NbDownloadTapped;
  UserActivity::CreativesTapped(app.App->Name, app.Creative);
  UserActivity::AddToHubTelemetry("cross_promo_type", app.Medium);
  UserActivity::AddToHubTelemetry("app_name", app.App->Name);
  UserActivity::AddToHubTelemetry("app_postion", std::to_string(app.Position));
  if (_hub->IsForButton()) {
    UserActivity::AddHubButtonAppTappedPosition(app.Position);
    AgeGateTelemetry::AddProperty(AgeGateTelemetry::ParentPositionNumber, std::to_string(app.Position));
  }
  // Follows the values above, which belong to the event it reports.
  UserActivity::TapCTAVNHub();
  if (!_hub->Entry.ShowExitGate || _gate.IsSuppressed()) return OpenProductStorePage();

  // Gives up touches and the back key before the gate appears; OnGateClosed takes them again.
  _window->SetTouchable(false);
  _view->SetPaused(true);
  _gate.Show({.EntryPoint = _hub->Entry.EntryPoint,
              .EntryPointDetails = UserActivity::PlaceOf(_hub->Entry.Location),
              .HubType = std::string(Types::NameOf(_hub->Layout)),
              .AppName = app.App->Name,
              .CreativeName = app.Creative,
              .Icon = app.Icon,
              .Title = app.App->EndCardText,
              .IsAddress = !app.App->Url.empty(),
              .Layer = HouseLayers::VantorNetworkHub.Name});
}

void VantorNetworkHubAdService::OnGateClosed(AgeGateChallengeResult result) {
  if (!MoreVantorHubIsShowing()) return;
  _window->SetTouchable(true);
  // A challenge that was not passed leaves the family in the hub, with the view running again.
  if (result != AgeGateChallengeResult::Success) return _view->SetPaused(false);
  _gate.SuppressUntilLeft(_hub->Campaign->SuppressExitGate);
  OpenProductStorePage();
  const Ref<IAppDistributor> store = VantorNetworkService::Distributor();
  // If a page did open, the view stays paused until OnStoreViewOpened(false) resumes it.
  if (!store || !store->StoreViewActive()) _view->SetPaused(false);  // there was no page
}

void VantorNetworkHubAdService::OnStoreViewOpened(bool isOpen) {
  // While the gate is open the view's pause belongs to the gate, so the store's events must not
  // end it.
  if (MoreVantorHubIsShowing() && !_gate.IsOpen()) _view->SetPaused(isOpen);
}

void VantorNetworkHubAdService::OpenProductStorePage() {
  // The layout decides here, not IsForButton: for an EntryPoint of "MainMenu", LargeIcons gives
  // "But_MainMenu" with source "Hub", any other layout "Int_MainMenu" with "HubInterstitial".
  const bool isRow = _hub->Layout == HubLayout::LargeIcons;
  const AppPage page{.StoreKey = _tapped.App->StoreKey,
                     .Url = _tapped.App->Url,
                     .Medium = _tapped.Medium,
                     .Place = (isRow ? "But_" : "Int_") + _hub->Entry.EntryPoint,
                     .Source = isRow ? "Hub" : "HubInterstitial"};
  UserActivity::PromptStore(page.CampaignName());
  page.Open();
}

// ---- The hub's name, as a picture in the player's language ----

void VantorNetworkHubAdService::CacheHeader() {
  const auto promotion = CoreServices::Get<ICrossPromotionService>();
  const std::string& folder = VantorNetworkCreativesConfiguration::HubUIAssetPath();
  // Without a valid folder the former address stays as it was.
  if (!promotion || !Url::Parse(folder)) return;
  const auto localization = CoreServices::Get<ILocalizationService>();
  std::string language = localization ? Upper(localization->GetLocale().GetLanguage().GetTag()) : "";
  if (language.empty()) language = "EN";
  // The folder must end in a slash, as nothing is put between. The tag "fr" gives
  // "MoreVantor_FR.png"; an empty tag gives "MoreVantor_EN.png".
  _headerAddress = folder + "Localization/MoreVantorBanner/MoreVantor_" + language + ".png";
  // The download may outlast the service, hence the Ref that is tested before use.
  promotion->MediaProvider().Download(_headerAddress, [self = Ref<VantorNetworkHubAdService>(this)] {
    if (self && self->_isReady) self->_preparing = self->StartRoutine(self->LoadHeader());  // a hub waits already
  });
}
