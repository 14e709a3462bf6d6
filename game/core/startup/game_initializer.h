#pragma once
// The game's own end of the start: the packaged "Initialization/GameInitializer". It begins every initializer of its
// list within one call and waits for none of them, so the child is through the start screen while they still work.
#include <vector>

#include "assets/assets.h"
#include "game/core/startup/initializer.h"

namespace Vantor::VIX::Initialization {
class GameInitializer final : public ::GameInitializer {
  DESCRIBED;

 protected:
  void InitializeGame() override;

 private:
  BackgroundPriority _backgroundLoadingPriority = BackgroundPriority::High;
  std::vector<Handle<ScriptableInitializer>> _scriptableInitializers;
};
}  // namespace Vantor::VIX::Initialization
