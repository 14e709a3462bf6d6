#pragma once
// Dollhouse: the root of a floor in which the child plays. It brings the services that all parts of the floor look up,
// so it stands first in the scene; they go with it, and the next floor has its own. While a loading screen stands,
// fingers do nothing.
#include "game/characters/editor/character_editor_service.h"
#include "game/dollhouse/dollhouse_service.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/scene/registry/registry_service.h"
#include "game/ui/elements/ui_service.h"
#include "scene/component.h"

class Dollhouse : public Component {
 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void Lock();
  void Unlock();

  RegistryService _registry;
  DollhouseService _spawning;
  UIService _ui;
  StageContextService _stageContexts;
  CharacterEditorService _characterEditor;
};
