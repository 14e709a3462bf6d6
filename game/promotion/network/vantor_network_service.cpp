/*
 * Holds the network's parts for the session and brings them up in two steps. LoadProfile makes the
 * user and takes the first list of installed apps; Initialize then fills the user's record, makes
 * the store distributor and loads the configuration. All parts lie in s_network, which the static
 * methods read, so other code needs no service object to reach them. When the configuration
 * changes, the list is taken again, because it may have added packages.
 */
#include "game/promotion/network/vantor_network_service.h"

#include "game/core/project/project_settings.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/module_initializer.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/user_data_manager.h"
#include "game/promotion/network/vantor_network_telemetry.h"
#include "game/telemetry/ab_testing/total_installs.h"
#include "game/telemetry/vantor_telemetry.h"
#include "loop/session.h"
#include "object/type.h"

namespace {
// The player's number, in each question for configurations.
class VantorNetworkParameterProvider : public Object, public IParameterProvider {
 public:
  std::string Key() const override { return "uuid"; }
  std::optional<std::string> Value() const override { return VantorUserData::Instance().PrivateId(); }
};

// Owns the parts; the accessors below hand out references only, which are empty before the
// matching step has run.
struct {
  std::unique_ptr<VantorNetworkUser> User;
  bool IsInitialized = false;
  std::unique_ptr<AppDistributor> Distributor;
  Handle<VantorNetworkConfiguration> Configuration;
  std::unique_ptr<VantorNetworkParameterProvider> ParameterProvider;
} s_network;
// Emptying it also clears IsInitialized, so the next session can initialize again.
const SessionReset s_networkReset([] { s_network = {}; });
}  // namespace

bool VantorNetworkService::IsReady() { return s_network.IsInitialized && s_network.User; }
Ref<VantorNetworkUser> VantorNetworkService::User() { return s_network.User; }
Ref<IAppDistributor> VantorNetworkService::Distributor() { return s_network.Distributor; }
Ref<VantorNetworkConfiguration> VantorNetworkService::Configuration() { return s_network.Configuration; }

// Must come before Initialize, which uses the user made here and binds a handler to it.
void VantorNetworkService::LoadProfile() {
  s_network.User = std::make_unique<VantorNetworkUser>();
  VantorUserData::Instance().Load();
  // The user data has to be loaded before it can tell whether the number is new.
  UserTelemetry().VantorIDCreated = VantorUserData::Instance().NewPrivateId();
  TakeInstalledApps(_appsQuery.GetListOfInstalledApps());
}

// The record and the age gate's reports each keep the list, so both are set here to stay the same.
void VantorNetworkService::TakeInstalledApps(const std::string& list) {
  UserTelemetry().ListOfInstalledApps = list;
  AgeGateTelemetry::SetListOfInstalledApps(list);
}

void VantorNetworkService::SaveUserData() {
  // Saving may be asked for before LoadProfile; there is nothing to save then.
  if (s_network.User) s_network.User->SaveTelemetry();
}

void VantorNetworkService::Initialize() {
  // A second call does nothing, so handlers and providers are not added twice. The flag is set
  // first, which means that IsReady is already true for code called by the steps below.
  if (std::exchange(s_network.IsInitialized, true)) return;
  s_network.User->InitializeUserTelemetry(VantorProjectSettings::ProjectShortCode());
  // Asks the record at each call and so gives the current number, not that of this moment.
  TotalInstalls = [] { return UserTelemetry().TotalNbInstall; };
  VantorTelemetry::OnAttributionTokenReceived.Add(s_network.User.get(),
                                                  &VantorNetworkTelemetry::PostAttributionTokenEvent);

  s_network.Distributor = AppDistributor::Make();
  s_network.Configuration = DynamicConfiguration::Create<VantorNetworkConfiguration>();
  // Added before Load, so that an update during loading is heard too.
  s_network.Configuration->Updated.Add(this, [this](Ref<DynamicConfiguration>) { OnConfigUpdated(); });
  s_network.Configuration->Load();
  // Without a data server there are no questions to add the number to. Everything else is set up
  // by this point.
  if (DataServerClient::IsInstanceNull()) return;
  s_network.ParameterProvider = std::make_unique<VantorNetworkParameterProvider>();
  DataServerClient::Instance().Add(s_network.ParameterProvider);
}

void VantorNetworkService::OnConfigUpdated() {
  // Asks with the shared table, which by now contains the configuration's packages: a device with
  // "org.new" goes from "" to "NEW" once that package is named.
  TakeInstalledApps(_appsQuery.QuerySchemeToAppAcronym(VantorStudiosAndroidPackageIds::DefaultPackageMapping()));
}

class VantorNetworkInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override {
    // CoreServices takes ownership and returns the service, on which the two steps are then run in
    // their required order.
    auto& service = CoreServices::Own<IVantorNetworkService>(std::make_unique<VantorNetworkService>());
    service.LoadProfile();
    service.Initialize();
    OnSuccess();
  }
  // A registered service counts as initialized, whoever registered it.
  bool IsModuleInitialized() const override { return bool(CoreServices::Get<IVantorNetworkService>()); }
};

TYPE(VantorNetworkInitializer, "Vantor.VantorNetwork.VantorNetworkInitializer") { type.Base<ModuleInitializer<>>(); }
