#include "game/platform/network/internet_reachability.h"

#include "data/preferences.h"
#include "device/host.h"
#include "net/network.h"
#include "object/random.h"
#include "object/type.h"

TYPE(VantorInternetReachability, "VantorInternetReachability") { type.Base<SubjectObserver>(); }

namespace {
constexpr const char* NetworkStatusKey = "VantorInternetReachability:NetworkStatus";
constexpr const char* FailRateKey = "VantorInternetReachability:FailRate";
}  // namespace

void VantorInternetReachability::Initialize() {
  SingletonComponent::Initialize();
  _isOffline = Host::Current().Settings.Get("configuration_server").empty();
  if (_isOffline) return;
  Network::Reported.Add(this, &VantorInternetReachability::OnNetworkReported);
  Network::Watch();
}

void VantorInternetReachability::OnUpdate() {
  if (_isOffline) OnNetworkReported();
}

void VantorInternetReachability::OnNetworkReported() { Report(NetworkReachability() != 0); }

void VantorInternetReachability::Report(bool isReachable) {
  if (std::exchange(_isReported, isReachable) != isReachable) ReachabilityChanged(isReachable);
}

bool VantorInternetReachability::IsInternetReachable() const {
  const float failRate = FailRate();
  if (failRate > 0 && Random::Unit() <= failRate) return false;
  return _isReported || NetworkReachability() != 0;
}

int VantorInternetReachability::NetworkReachability() const {
  if (const Value forced = Preferences::Find(NetworkStatusKey); forced.Get<int32_t>()) return *forced.Get<int32_t>();
  if (_isOffline) return int(Network::IsCutOff() ? NetworkStatus::None : NetworkStatus::Local);
  return int(Network::Status());
}

void VantorInternetReachability::SetNetworkReachability(int status) {
  Preferences::Set(NetworkStatusKey, status);
  Report(status != 0);
}

float VantorInternetReachability::FailRate() const { return Preferences::Get(FailRateKey, 0.0f); }
void VantorInternetReachability::SetFailRate(float rate) { Preferences::Set(FailRateKey, rate); }
