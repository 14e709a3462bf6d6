/*
 * Takes a module through its checks before InitializeModule: dependencies, earlier success, then
 * whether it is enabled. Fail throws, so the first check that fails ends the row, and the catch
 * turns the error into one log entry and a Failed report.
 */
#include "game/core/startup/module_initializer.h"

#include "object/log.h"
#include "object/type.h"

TYPE(ModuleInitializer<>, "Vantor.Initialization.ModuleInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("Dependencies", &ModuleInitializer<>::Dependencies);
}

void ModuleInitializer<>::Initialize() {
  try {
    std::string missing;
    for (const Handle<ModuleInitializer<>>& module : Dependencies)
      if (module && !module->IsInitialized())
        missing += (missing.empty() ? "" : ", ") + std::string(Types::Of(*module).Name());
    if (!missing.empty()) Fail("Uninitialized dependencies (" + missing + ").");
    // Reports again without making the service a second time. The dependencies come first, so even
    // a finished module fails if one of them is gone.
    if (IsInitialized()) return OnSuccess();
    if (!IsEnabled()) Fail("Module is disabled.");
    InitializeModule();
  } catch (...) {
    if (HaltOnFailure()) {
      Log::Exception(std::current_exception(), this);
    } else {
      Log::Warning(ErrorText(std::current_exception()), this);
    }
    OnFailure();
  }
}

void ModuleInitializer<>::Fail(const std::string& reason) const {
  throw ApplicationError(std::string(Types::Of(*this).Name()) + (reason.empty() ? "" : ": " + reason));
}
