/*
 * Holds the session's test configuration and describes it to the data server. Initialize creates
 * and loads the configuration, adds a provider under the key "ab" and then tells the data server
 * client that testing has started. From then on the provider builds its value anew from the
 * current configuration whenever it is asked. Both objects live in s_abTest, which a session reset
 * empties, so that Initialize can run again.
 */
#include "game/telemetry/ab_testing/ab_testing.h"

#include "game/core/services/format.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/serialization/json/vantor_json.h"
#include "game/telemetry/vantor_telemetry.h"
#include "net/url.h"

TYPE(ABTestingInitializer, "Vantor.ABTesting.ABTestingInitializer") { type.Base<ModuleInitializer<>>(); }

namespace {
class ABTestParameterProvider : public Object, public IParameterProvider {
 public:
  std::string Key() const override { return "ab"; }
  std::optional<std::string> Value() const override { return ABTest::ParameterUriContent(false, false); }
};

struct {
  Handle<ABTestConfiguration> Configuration;
  std::unique_ptr<ABTestParameterProvider> Provider;
} s_abTest;
const SessionReset s_abTestingReset([] { s_abTest = {}; });
}  // namespace

// The provider is made after the configuration has been loaded, so its presence stands for both.
bool ABTest::IsInitialized() { return bool(s_abTest.Provider); }
Handle<ABTestConfiguration> ABTest::Configuration() { return s_abTest.Configuration; }

void ABTest::SetIsUserEligible(bool isEligible) {
  if (s_abTest.Configuration) s_abTest.Configuration->SetUserEligible(isEligible);
}

bool ABTest::IsAbInformationAvailable() {
  return s_abTest.Configuration && s_abTest.Configuration->IsAbInformationAvailable();
}

void ABTest::Initialize() {
  if (IsInitialized()) return;
  s_abTest.Configuration = DynamicConfiguration::Create<ABTestConfiguration>();
  // Has to come before Load: run afterwards, it would put the device's values and the saved flags
  // over what the load has brought.
  s_abTest.Configuration->SetLocalValues();
  s_abTest.Configuration->Load();
  s_abTest.Provider = std::make_unique<ABTestParameterProvider>();
  if (!DataServerClient::IsInstanceNull()) DataServerClient::Instance().Add(s_abTest.Provider);
  // Told last, when the provider has been added, so that the requests this lets through can carry
  // the "ab" parameter.
  DataServerClient::SetABTestingInitialized(true);
}

std::string ABTest::ParameterJsonContent(bool humanReadable, bool alphabetical) {
  // Needs Initialize to have run, as the configuration is used without asking whether there is
  // one.
  const ABTestConfiguration& user = *Configuration();
  // Of several groups the first one is told. With none, an empty group stands in: the event gets
  // empty texts, and the JSON an empty "UserGroups" list because IsComplete fails.
  const ABTestUserGroup group = user.UserGroups().empty() ? ABTestUserGroup() : user.UserGroups()[0];
  VantorTelemetry::LogEvent("ABTest_DetailsSent",
                            {{"StoreLocation", user.StoreLocation()},
                             {"Language", user.Language()},
                             {"IsUserNew", Format("{0}", user.IsUserNew())},
                             {"IsUserEligible", Format("{0}", user.IsUserEligible())},
                             {"IsInternal", Format("{0}", user.IsInternal())},
                             {"IsUserReinstall", Format("{0}", user.IsUserReinstall())},
                             {"UserGroupName", group.Name},
                             {"UserGroupVariant", group.Variant},
                             {"ConfigsAffected", group.ConfigsText()}},
                            true);
  ValueList groups;
  if (group.IsComplete())
    groups.push_back(ValueMap{{"Name", group.Name},
                              {"Variant", group.Variant},
                              {"Configs", ValueList(group.ConfigsAffected.begin(), group.ConfigsAffected.end())}});
  const ValueMap content{{"StoreLocation", user.StoreLocation()},
                         {"Language", user.Language()},
                         {"IsUserNew", user.IsUserNew()},
                         {"IsUserEligible", user.IsUserEligible()},
                         {"IsInternal", user.IsInternal()},
                         {"IsUserReinstall", user.IsUserReinstall()},
                         {"UserGroups", groups}};
  // Content that cannot be encoded gives an empty text, though the event above has been logged by
  // then.
  return VantorJson::JSONEncode(content, humanReadable, alphabetical).value_or("");
}

std::string ABTest::ParameterUriContent(bool humanReadable, bool alphabetical) {
  // The quotes and braces of JSON may not stand bare in a URI.
  return Url::Escape(ParameterJsonContent(humanReadable, alphabetical));
}

void ABTestingInitializer::InitializeModule() {
  ABTest::Initialize();
  OnSuccess();
}
