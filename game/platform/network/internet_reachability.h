#pragma once
// Whether the internet can be reached.
//
//   if (!VantorInternetReachability::Instance().IsInternetReachable()) return;
//   VantorInternetReachability::Instance().ReachabilityChanged.Add(this, &Shop::OnReachabilityChanged);
//
// A game without servers never finds out: for it the network is there, unless a play script or the preference says
// otherwise, and nobody is asked.
#include "game/core/services/singleton.h"

class VantorInternetReachability : public SingletonComponent<VantorInternetReachability> {
  DESCRIBED;

 public:
  Event<bool> ReachabilityChanged;

  bool IsInternetReachable() const;

  // 0: none, 1: through the carrier, 2: through a local network. Setting it stores a preference, for developers.
  int NetworkReachability() const;
  void SetNetworkReachability(int status);
  // How often IsInternetReachable says no at random, 0 to 1: a preference for developers.
  float FailRate() const;
  void SetFailRate(float rate);

 protected:
  void Initialize() override;
  void OnUpdate() override;

 private:
  void Report(bool isReachable);
  void OnNetworkReported();

  bool _isOffline = true;    // the build names no servers
  bool _isReported = false;  // what the system said last
};
