#include "game/scene/theatre/theatre_initializer.h"

#include "game/core/services/core_services.h"
#include "game/scene/theatre/theatre_service.h"
#include "object/type.h"

TYPE(TheatreInitializer, "Vantor.Theatre.Initialization.TheatreInitializer") { type.Base<ModuleInitializer<>>(); }

void TheatreInitializer::InitializeModule() {
  if (!IsModuleInitialized()) CoreServices::Own<ITheatreService>(std::make_unique<TheatreService>());
  OnSuccess();
}

bool TheatreInitializer::IsModuleInitialized() const { return bool(CoreServices::Get<ITheatreService>()); }
