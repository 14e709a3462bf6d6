#include "game/core/services/core_services.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/persistence/filters/configuration_filter.h"
#include "game/platform/system/authentication_service.h"
#include "object/type.h"

namespace {
// On the studio's own devices. What is known about that may change once, soon after the start: then the configuration
// is loaded again.
class InternalDeviceFilter : public ConfigurationFilter {
 public:
  void Process(FilterableConfiguration& configuration, const ValueList& entries) override {
    if (const auto staff = CoreServices::Get<IAuthenticationService>()) {
      // Outlives this filter, whose life ends with the run of the filters.
      auto check = std::make_shared<NextCheck>();
      check->Configuration = configuration;
      check->WasInternal = staff->IsAuthenticated();
      staff->Updated.Add(check.get(), [check](Ref<IAuthenticationService> service) { check->OnUpdated(*service); });
    }
    ConfigurationFilter::Process(configuration, entries);
  }

 protected:
  bool AreRequirementsMet(const ValueMap&) const override { return IsStaffDevice(); }

 private:
  struct NextCheck : Object {
    Ref<FilterableConfiguration> Configuration;
    bool WasInternal = false;

    void OnUpdated(IAuthenticationService& service) {
      service.Updated.RemoveAll(this);
      if (Configuration && service.IsAuthenticated() != WasInternal) Configuration->Load();
    }
  };
};
}  // namespace

TYPE(InternalDeviceFilter, "Vantor.Configurations.Filters.InternalDeviceFilter") {}
