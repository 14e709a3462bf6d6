#pragma once
// VantorNetworkHubAdService: the shop window of the maker's other games. One hub at a time is made ready, then shown:
//
//   const auto hubs = CoreServices::Get<VantorNetworkHubAdService>();
//   hubs->HubAdStatusUpdated.Add(this, &Button::OnHubStatus);
//   hubs->CacheAd(entry);                            // AdCacheSucess or AdCacheFailed; later, or inside the call
//   ...
//   if (hubs->IsAdCached(entry)) hubs->PlayAd();     // AdDisplayed, and at the end AdDismissed
//
// It stands while the server allows hubs. Whoever makes the next one ready throws out the one before.
#include "game/ads/services/ad_status_listener.h"
#include "game/promotion/apps/cross_promotion_service.h"
#include "game/promotion/apps/exit_gate.h"
#include "game/promotion/apps/kept_pictures.h"
#include "game/promotion/hub/cached_ad.h"
#include "loop/request.h"
#include "scene/component.h"

class Locale;
class MoreVantorView;
class Template;
class VantorNetworkHubMoreVantor;

// Who has opened the hub in progress.
enum class HubTrigger { None, Automatic, HubButtonTapped };

class VantorNetworkHubAdService : public Component {
  DESCRIBED;

 public:
  static HubTrigger Trigger;  // the more-apps button says so when it is tapped; back to None with its hub

  Event<> OnIntialized;  // all icons have been fetched, or cannot be
  Event<AdvertisementServiceStatus> HubAdStatusUpdated;

  void CacheAd(const AdConfig::AdEntry& entry);
  // One for another kind of place, or a screen that was turned since, is thrown away.
  bool IsAdCached(const AdConfig::AdEntry& entry);
  bool PlayAd();  // false: there is none
  void Close();   // the one that is shown
  void ClearAdCache();
  bool MoreVantorHubIsShowing() const;

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void InitiateCreativesDownload();
  std::vector<std::shared_ptr<AppMetadata>> PromotedApps() const;  // each once
  Routine Prepare();
  Routine LoadHeader();
  void OnViewCached(bool isReady);
  void OnTapped(const TappedApp& app);
  void OnGateClosed(AgeGateChallengeResult result);
  void OpenProductStorePage();
  void OnStoreViewOpened(bool isOpen);
  void OnDismissed();
  void CacheHeader();

  Handle<VantorNetworkHubCampaignConfiguration> _configuration;
  KeptPictures _keptPictures;
  PictureDownloads _icons;
  std::string _headerAddress;

  std::shared_ptr<CachedAd> _hub;
  Ref<VantorNetworkHubMoreVantor> _window;
  Ref<MoreVantorView> _view;
  Handle<Texture> _header;
  RunningRoutine _preparing;
  std::string _madeFor;  // the shape of screen
  bool _isReady = false;

  ExitGate _gate;
  TappedApp _tapped{};
};
