#include <gmock/gmock.h>

#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/save_manager.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/telemetry/vantor_telemetry.h"
#include "tests/servers/attribution_server.h"
#include "tests/servers/eventually.h"

TEST(Attribution, IsAskedForUntilItWasAnsweredOnce) {
  GameRun game;
  AttributionServer server;
  Host::Current().Settings.Set("attribution_server", server.Url());
  VantorNetworkService& service = CoreServices::Own<IVantorNetworkService>(std::make_unique<VantorNetworkService>());
  service.LoadProfile();
  service.Initialize();

  const auto isAnswered = [] { return SaveManager::Instance().Load("AttributionTokenSent", 0) == 1; };
  server.Set("<html>Sign in to this network</html>");
  VantorTelemetry::OnAttributionTokenReceived("token");
  EXPECT_TRUE(Eventually([&] { return server.Bodies().size() == 1; }));
  GameRun::Frames(30);
  EXPECT_FALSE(isAnswered());
  server.Set(R"({"campaign":"Test","number":5})");
  VantorTelemetry::OnAttributionTokenReceived("token");
  EXPECT_TRUE(Eventually(isAnswered));
  VantorTelemetry::OnAttributionTokenReceived("token");
  ASSERT_EQ(server.Bodies().size(), 2);
  EXPECT_THAT(server.Bodies()[0], testing::HasSubstr("\"token\":\"token\", \"is_dev\":\"False\""));
}
