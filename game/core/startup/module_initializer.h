#pragma once
// A module of the game: makes its service from its settings, publishes it and reports.
//
//   class SavingInitializer : public ModuleInitializer<> {
//     void InitializeModule() override { SaveManager::PrewarmInstance(); OnSuccess(); }
//     bool IsModuleInitialized() const override { return !SaveManager::IsInstanceNull(); }
//   };
//
// Start-up begins one module a frame, in the order of the list. Dependencies names only those without which this one
// cannot start: if one of them is not ready by then, this one fails for good.
#include <string>
#include <vector>

#include "game/core/startup/framework_settings.h"
#include "game/core/startup/initializer.h"

template <class Settings = void>
class ModuleInitializer;

template <>
class ModuleInitializer<void> : public ScriptableInitializer {
  DESCRIBED;

 public:
  std::vector<Handle<ModuleInitializer<>>> Dependencies;

  bool IsInitialized() const override { return ScriptableInitializer::IsInitialized() && IsModuleInitialized(); }
  void Initialize() override;  // never throws: a failure is logged and reported
  virtual bool IsEnabled() const { return true; }

 protected:
  virtual void InitializeModule() = 0;           // ends in OnSuccess or OnFailure, at once or later
  virtual bool IsModuleInitialized() const = 0;  // whether what it made still stands
  [[noreturn]] void Fail(const std::string& reason = {}) const;
};

template <class T>
class ModuleInitializer : public ModuleInitializer<> {
 public:
  bool IsEnabled() const override { return Settings().IsEnabled(); }

  // Those in FrameworkSettings, or a T with its default values.
  T& Settings() const {
    if (!_settings) {
      const Ref<FrameworkSettings> framework = FrameworkSettings::Instance();
      if (framework) _settings = Handle<T>(framework->Get<T>());
      if (!_settings) _settings = MakeAsset<T>();
    }
    return *_settings;
  }

 protected:
  void OnUnloaded() override {
    ModuleInitializer<>::OnUnloaded();
    _settings = nullptr;
  }

 private:
  mutable Handle<T> _settings;
};
