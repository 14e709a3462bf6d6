#pragma once
// Owns the network's record and keeps it among the texts that a device's backup saves.
#include <string>

#include "game/promotion/network/vantor_network_tracking.h"
#include "object/object.h"

class VantorNetworkUser : public Object {
 public:
  VantorNetworkUser();  // reads the record. One that cannot be read gives way to a fresh one

  VantorNetworkTracking& UserTelemetry() { return _tracking; }

  void InitializeUserTelemetry(const std::string& projectCode);  // counts this start
  void SaveTelemetry() const;

  // For the links to stores: where the player lives, "T1EN", and what was ever spent, "P00".
  std::string PlayerTierByLocale() const;
  std::string PlayerSpendingTier() const;

  // Once a start each, when telemetry runs.
  void BuildUserProperties();
  void LogInitEvents();

  void OnAdSeenByUser();  // a hub has opened by itself

 private:
  void LoadTelemetryData();

  VantorNetworkTracking _tracking;
};
