#include "game/core/services/dynamic_attribute_provider.h"
#include "game/persistence/data_server/data_server_client.h"

// Crash reports tell where the game is, as far as the configuration server knows.
class VantorConfigurationsDynamicAttributeProvider : public IVantorDynamicAttributeProvider {
 public:
  Attributes GetAttributes() const override {
    return {{"vantor.configurations.data_country", DataServerClient::ClientCountryCode()},
            {"vantor.configurations.data_region", DataServerClient::ClientRegionCode()}};
  }
};
TYPE(VantorConfigurationsDynamicAttributeProvider,
     "Vantor.Configurations.VantorConfigurationsDynamicAttributeProvider") {}
