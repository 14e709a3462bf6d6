#pragma once
// Opens a game's page in the device's store, and says where the network's pictures lie.
//
//   VantorNetworkService::Distributor()->OpenProductPage(
//       app->StoreKey, {{"utm_campaign", campaign}, {"utm_medium", "Icon"}, {"utm_source", "Hub"}});
#include <map>
#include <string>
#include <vector>

#include "object/object.h"

struct ConfigURIs;

using StoreParameters = std::map<std::string, std::string>;

class IAppDistributor {
 public:
  virtual ~IAppDistributor() = default;
  // ArgumentError without an identifier.
  virtual void OpenProductPage(const std::string& appIdentifier, const StoreParameters& parameters) = 0;
  // For stores that can make a page ready beforehand.
  virtual void OpenPreloadedProductPage(const std::string& appIdentifier, const StoreParameters& parameters) {
    OpenProductPage(appIdentifier, parameters);
  }
  virtual void PreloadProductPage(const std::string& appIdentifier, const StoreParameters& parameters) {}
};

// Needs "utm_campaign", "utm_medium" and "utm_source", which stand in the address as they are.
class GooglePlay : public Object, public IAppDistributor {
 public:
  void OpenProductPage(const std::string& appIdentifier, const StoreParameters& parameters) override;
};

// The whole addresses of pictures and films that the configurations only name. Nothing while there is no network, and
// for names that make no address.
namespace UriExtensions {
std::string BuildAssetUri(const std::string& name);
void BuildAssetUri(const ConfigURIs& creatives, std::vector<std::string>& uris);  // adds them
}  // namespace UriExtensions
