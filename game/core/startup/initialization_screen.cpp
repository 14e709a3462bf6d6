#include "game/core/startup/initialization_screen.h"

#include "game/core/startup/app_initializer.h"
#include "object/type.h"

TYPE(InitializationScreen, "Vantor.Initialization.InitializationScreen") {
  type.Base<Component>();
  type.Field("Root", &InitializationScreen::_root);
  type.Event("Hidden", &InitializationScreen::Hidden);
  type.Event("Shown", &InitializationScreen::Shown);
}
TYPE(InitializationSettings, "Vantor.Initialization.InitializationSettings") {
  type.Base<ModuleSettings>();
  type.Field("InitializationScreen", &InitializationSettings::_initializationScreen);
}
TYPE(InitializationInitializer, "Vantor.Initialization.InitializationInitializer") { type.Base<ModuleInitializer<>>(); }

void InitializationScreen::Hide() {
  if (_root) _root->SetActive(false);
  OnHidden();
}

void InitializationScreen::Show() {
  if (_root) _root->SetActive(true);
  OnShown();
}

void InitializationInitializer::InitializeModule() {
  if (const Handle<Template> screen = Settings().InitializationScreen()) AppInitializer::Show(*screen);
  OnSuccess();
}
