#include "game/core/services/core_services.h"
#include "game/core/startup/module_initializer.h"
#include "game/scene/theatre/theatre_service.h"
#include "object/type.h"

// Publishes the ITheatreService.
class TheatreInitializer : public ModuleInitializer<> {
  DESCRIBED;

 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};

TYPE(TheatreInitializer, "Vantor.Theatre.Initialization.TheatreInitializer") { type.Base<ModuleInitializer<>>(); }

void TheatreInitializer::InitializeModule() {
  if (!IsModuleInitialized()) CoreServices::Own<ITheatreService>(std::make_unique<TheatreService>());
  OnSuccess();
}

bool TheatreInitializer::IsModuleInitialized() const { return bool(CoreServices::Get<ITheatreService>()); }
