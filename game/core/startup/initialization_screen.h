#pragma once
// The first thing a child ever sees: shown while the game starts.
#include "game/core/startup/module_initializer.h"
#include "scene/component.h"
#include "scene/template.h"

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
