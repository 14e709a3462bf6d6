#pragma once
// For tests: a run of the game that knows the maker's network, and which of its games the device has.
#include <string>

#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/save_manager.h"
#include "game/promotion/network/vantor_network_service.h"

struct NetworkRun : GameRun {
  NetworkRun() {
    SaveManager::PrewarmInstance();
    auto& network = CoreServices::Own<IVantorNetworkService>(std::make_unique<VantorNetworkService>());
    network.LoadProfile();
    network.Initialize();
  }
  static void Install(const std::string& apps) { VantorNetworkService::UserTelemetry().ListOfInstalledApps = apps; }
};
