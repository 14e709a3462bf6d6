#pragma once
// The maker's games as a network: which of them this device has, and how to lead to the others.
//
//   if (!VantorNetworkService::IsReady()) return;
//   VantorNetworkService::UserTelemetry().TotalNbInstall ...
//
// It knows no advertising: whoever shows some tells the record.
#include <memory>

#include "game/promotion/network/app_distributor.h"
#include "game/promotion/network/installed_apps.h"
#include "game/promotion/network/network_configuration.h"
#include "game/promotion/network/vantor_network_user.h"

class IVantorNetworkService {
 public:
  virtual ~IVantorNetworkService() = default;
  virtual void LoadProfile() = 0;
  virtual void SaveUserData() = 0;
  virtual void Initialize() = 0;  // once, after LoadProfile
};

class VantorNetworkService : public Object, public IVantorNetworkService {
 public:
  static bool IsReady();  // the record is there, and this start is counted
  static Ref<VantorNetworkUser> User();
  static VantorNetworkTracking& UserTelemetry() { return User()->UserTelemetry(); }  // MissingObjectError before
  static Ref<IAppDistributor> Distributor();
  static Ref<VantorNetworkConfiguration> Configuration();

  void LoadProfile() override;
  void SaveUserData() override;
  void Initialize() override;

 private:
  void OnConfigUpdated();
  static void TakeInstalledApps(const std::string& list);

  AppsQueryService _appsQuery;
};
