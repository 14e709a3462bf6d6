#pragma once
// The settings "VantorNetworkCreatives": names, icons, pictures and films of the maker's games.
//
//   if (const auto app = VantorNetworkCreativesConfiguration::GetAppMetadata("PUD"))
//     images.Download(UriExtensions::BuildAssetUri(AppMetadata::SetWeightSelectedURI(*app->IconURIInfo)));
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/persistence/configurations/dynamic_configuration.h"

struct CreativeInfo {
  std::string URI;
  int32_t Weight = 100;
};

// Addresses to choose from, those with more weight more often.
struct ConfigURIs {
  std::vector<CreativeInfo> Creatives;
  std::string WeightSelectedURI;  // the last choice; empty before the first

  void CalculateWeightedCreative();  // chooses anew; without any weight nothing changes
};

struct AppMetadata {
  std::string Name;  // its letters, "PUD"
  std::string Brand, StoreKey, EndCardText, AppNameLine1, AppNameLine2, Url;
  std::optional<ConfigURIs> VideoURIInfo, IconURIInfo, ImageURIInfo;
  bool CheckUserInterest = false, HideVantorBranding = false;

  bool HasPage() const { return !StoreKey.empty() || !Url.empty(); }  // a tap on it leads somewhere

  // What was chosen last, without choosing; empty if there is none.
  std::string IconURI() const { return Selected(IconURIInfo); }
  std::string ImageURI() const { return Selected(ImageURIInfo); }
  std::string VideoURI() const { return Selected(VideoURIInfo); }

  static std::string SetWeightSelectedURI(ConfigURIs& uris);  // chooses anew, and returns it

 private:
  static std::string Selected(const std::optional<ConfigURIs>& uris) { return uris ? uris->WeightSelectedURI : ""; }
};

class VantorNetworkCreativesConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "VantorNetworkCreatives"; }

  // What the last content said, whoever holds the configuration. New content makes all apps anew.
  static const std::string& HubUIAssetPath();
  static std::shared_ptr<AppMetadata> GetAppMetadata(const std::string& app);  // null if it is unknown
  static const std::vector<std::shared_ptr<AppMetadata>>& AppNames();          // all, in the order of the content

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;
};

// The film's address for a resolution: "clip_720.mp4" becomes "clip_1080.mp4".
std::string WithResolution(const std::string& address, const std::string& resolution);
