#pragma once
// The first thing a child ever sees: shown while the game starts.
#include "assets/template.h"
#include "game/core/startup/module_initializer.h"
#include "scene/component.h"

class InitializationScreen : public Component {
  DESCRIBED;

 public:
  Event<Ref<InitializationScreen>> Hidden, Shown;

  virtual void Hide();
  virtual void Show();

 protected:
  virtual void OnHidden() { Hidden(this); }
  virtual void OnShown() { Shown(this); }

 private:
  Ref<SceneObject> _root;  // what is switched on and off
};

// Told to hide, it stays until a scene stands: nothing empty comes between it and the first place.
class LingeringInitializationScreen : public InitializationScreen {
 public:
  static constexpr float LongestStay = 3;  // seconds, should no scene come

  void Hide() override;

 private:
  Routine Linger();
  void Leave();
};

class InitializationSettings : public ModuleSettings {
  DESCRIBED;

 public:
  Handle<Template> InitializationScreen() const { return _initializationScreen; }

 private:
  Handle<Template> _initializationScreen;
};

class InitializationInitializer : public ModuleInitializer<InitializationSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return true; }
};
