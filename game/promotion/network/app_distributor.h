#pragma once
// Opens a game's page in the device's store, and says where the network's pictures lie.
//
//   VantorNetworkService::Distributor()->OpenProductPage(
//       app->StoreKey, {{"utm_campaign", campaign}, {"utm_medium", "Icon"}, {"utm_source", "Hub"}});
//
// From then on the family looks at that page, until the game has the focus again.
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "object/event.h"

struct ConfigURIs;

using StoreParameters = std::map<std::string, std::string>;

class IAppDistributor {
 public:
  virtual ~IAppDistributor() = default;
  Event<bool> StoreViewOpened;               // false: the family is back
  virtual bool StoreViewActive() const = 0;  // also while the game hears that it comes back from the background
  virtual void OpenUrl(const std::string& address) = 0;  // a page outside of the store
  // ArgumentError without an identifier.
  virtual void OpenProductPage(const std::string& appIdentifier, const StoreParameters& parameters) = 0;
  // For stores that can make a page ready beforehand.
  virtual void OpenPreloadedProductPage(const std::string& appIdentifier, const StoreParameters& parameters) {
    OpenProductPage(appIdentifier, parameters);
  }
  virtual void PreloadProductPage(const std::string& appIdentifier, const StoreParameters& parameters) {}
  virtual void CloseStore() {}  // for stores whose page lies over the game, and cannot go on without a network
};

class AppDistributor : public Object, public IAppDistributor {
 public:
  static std::unique_ptr<AppDistributor> Make();  // for the store that this game comes from
  bool StoreViewActive() const override { return _isStoreViewActive; }
  void OpenUrl(const std::string& address) override;

 private:
  void Watch();
  void OnFocusChanged(bool hasFocus);

  bool _isStoreViewActive = false;
  float _secondsInFront = 0;  // of the game, although a page was opened
};

// Needs "utm_campaign", "utm_medium" and "utm_source", which stand in the address as they are.
class GooglePlay : public AppDistributor {
 public:
  void OpenProductPage(const std::string& appIdentifier, const StoreParameters& parameters) override;
};

class AmazonAppStore : public AppDistributor {
 public:
  void OpenProductPage(const std::string& appIdentifier, const StoreParameters& parameters) override;
};

// Takes the app's number from "id", if it is there.
class AppleAppStore : public AppDistributor {
 public:
  void OpenProductPage(const std::string& appIdentifier, const StoreParameters& parameters) override;
};

// The whole addresses of pictures and films that the configurations only name. Nothing while there is no network, and
// for names that make no address.
namespace UriExtensions {
std::string BuildAssetUri(const std::string& name);
void BuildAssetUri(const ConfigURIs& creatives, std::vector<std::string>& uris);  // adds them
}  // namespace UriExtensions
