#include "data/version.h"
#include "device/host.h"
#include "game/core/services/dynamic_attribute_provider.h"
#include "object/type.h"

class VantorHardwareDynamicAttributeProvider : public IVantorDynamicAttributeProvider {
 public:
  Attributes GetAttributes() const override {
    const std::optional<Version> system = Version::Parse(Host::Current().Device->SystemRelease());
    const std::string kernel = system ? Version{{system->Numbers[0], system->Numbers[1], -1, -1}}.Text() : "";
    return {{"vantor.hardware.kernel_version", kernel}};
  }
};
TYPE(VantorHardwareDynamicAttributeProvider, "Vantor.Hardware.VantorHardwareDynamicAttributeProvider") {}
