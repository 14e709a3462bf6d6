#pragma once
// CachedAd: one hub that is made ready, or shown: for which place, with which games, and what has been tapped in it.
#include <memory>

#include "game/ads/configurations/ad_config.h"
#include "game/promotion/hub/hub_configurations.h"
#include "game/promotion/hub/hub_layouts.h"
#include "game/promotion/network/creatives_configuration.h"
#include "render/texture.h"

struct CachedAd {
  AdConfig::AdEntry Entry;
  std::shared_ptr<HubCampaign> Campaign;
  std::shared_ptr<AppMetadata> App;  // whose turn it is
  HubLayout Layout = HubLayout::VideoPopup;
  int NbDownloadTapped = 0;

  bool IsForButton() const { return Entry.Kind() == AdConfig::AdType::HubButton; }
};

struct TappedApp {
  std::shared_ptr<AppMetadata> App;
  std::string Creative;  // what was tapped
  const char* Medium;    // its kind: "Ico", "Img", "Vid"
  Handle<Texture> Icon;  // may be none
  int Position = 1;
};
