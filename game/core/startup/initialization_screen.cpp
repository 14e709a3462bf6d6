/*
 * Switches the start screen on and off and tells listeners about it. The lingering kind puts off
 * its hiding: a loaded scene or its own routine, whichever comes first, leads to Leave, which does
 * the real hiding. The module at the end shows the screen from the settings, and succeeds without
 * one too.
 */
#include "game/core/startup/initialization_screen.h"

#include "game/core/startup/app_initializer.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(InitializationScreen, "Vantor.Initialization.InitializationScreen") {
  type.Base<Component>();
  type.Field("Root", &InitializationScreen::_root);
  type.Event("Hidden", &InitializationScreen::Hidden);
  type.Event("Shown", &InitializationScreen::Shown);
}
TYPE(LingeringInitializationScreen, "Vantor.Initialization.LingeringInitializationScreen") {
  type.Base<InitializationScreen>();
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

void LingeringInitializationScreen::Hide() {
  Scenes::Loaded.Add(this, &LingeringInitializationScreen::Leave);
  StartRoutine(Linger());
}

Routine LingeringInitializationScreen::Linger() {
  // When the game was started beside a place, and nothing takes that away, it is the one to be seen.
  const Scene first = Scenes::Active();
  const std::vector<Ref<AppInitializer>> starters = Scenes::FindAll<AppInitializer>();
  // The active scene counts as a place if the first starter found stands in another scene. Without
  // a starter it does not, and the full wait applies.
  const bool isPlace = !starters.empty() && starters.front()->OwnObject().GetScene() != first;
  // The actions run just after the screen is told to hide, so one frame shows whether they replace
  // this scene. If it is still loaded, the screen leaves without the three seconds.
  if (isPlace) co_await NextFrame();
  if (!isPlace || !first.IsLoaded()) co_await Seconds(LongestStay);
  Leave();
}

void LingeringInitializationScreen::Leave() {
  Scenes::Loaded.RemoveAll(this);
  // Named by its class, because a plain Hide would call the override and begin the lingering
  // again.
  InitializationScreen::Hide();
}

void InitializationInitializer::InitializeModule() {
  if (const Handle<Template> screen = Settings().InitializationScreen()) AppInitializer::Show(*screen);
  OnSuccess();
}
