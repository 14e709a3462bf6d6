#include "game/core/project/unique_project_identifier.h"

#include "assets/assets.h"
#include "object/type.h"

TYPE(UniqueProjectIdentifier, "Vantor.ProjectNaming.UniqueProjectIdentifier") {
  type.Base<Asset>();
  type.Field("UniqueIdentifier", &UniqueProjectIdentifier::_uniqueIdentifier);
}

std::string UniqueProjectIdentifier::GlobalIdentifier() {
  const auto identifier = Packaged::Find<UniqueProjectIdentifier>("ProjectNaming/UniqueProjectIdentifier");
  return identifier ? identifier->Identifier() : std::string();
}
