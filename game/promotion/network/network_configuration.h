#pragma once
// The settings "VantorNetwork": where pictures of the maker's games lie, and by which packages a device's apps are
// known.
#include <string>

#include "game/persistence/configurations/dynamic_configuration.h"

class VantorNetworkConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "VantorNetwork"; }

  std::string ProviderToken;
  std::string BaseUri;              // "https://content.example.org/prod/{0}"
  double ResumeLaunchInterval = 0;  // seconds in the background after which coming back is reported
  // Packages with the letters of their apps: those that the game knows, and what this configuration has added to them.
  const ValueMap& PackageIdMap() const;
  static std::string CampaignTokenPrefix();  // "VN_VIX"

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  bool _hasPackages = false;
};

// The build setting "content_server" without a slash at its end.
std::string NetworkContentServer();
