#pragma once
// ABTest: tells the configuration server with each request who asks, and keeps the test groups that it answers with.
// Until this has started, the configuration client sends nothing.
#include <string>

#include "game/core/startup/module_initializer.h"
#include "game/telemetry/ab_testing/ab_test_configuration.h"

namespace ABTest {
void Initialize();  // once, after the configurations have started
bool IsInitialized();
Handle<ABTestConfiguration> Configuration();  // none before
void SetIsUserEligible(bool isEligible);      // does nothing before
bool IsAbInformationAvailable();              // whether all that is told is known by now

// What is told, as JSON. Each call is reported as the event "ABTest_DetailsSent".
std::string ParameterJsonContent(bool humanReadable, bool alphabetical);
std::string ParameterUriContent(bool humanReadable, bool alphabetical);  // the same, escaped
}  // namespace ABTest

class ABTestingInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return ABTest::IsInitialized(); }
};
