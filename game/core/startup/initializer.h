#pragma once
// Initializers start one part of the game each, and report once: inside Initialize, or later.
#include "assets/asset.h"
#include "object/described.h"
#include "object/event.h"

class ScriptableInitializer : public Asset {
  DESCRIBED;

 public:
  Event<Ref<ScriptableInitializer>> Failed, Succeeded;

  bool HaltOnFailure() const { return _haltOnFailure; }  // whether its failure keeps the child at the start screen
  virtual bool IsInitialized() const { return _isInitialized; }
  virtual bool IsAsking() const { return false; }  // the game begins when its message has been read
  virtual void Initialize() = 0;

 protected:
  virtual void OnFailure();
  virtual void OnSuccess();
  void OnLoaded() override { Forget(); }
  void OnUnloaded() override { Forget(); }

 private:
  void Forget();
  bool _haltOnFailure = false, _isInitialized = false;
};

// The game's own start, after all modules: the packaged "Initialization/GameInitializer".
class GameInitializer : public ScriptableInitializer {
 public:
  void Initialize() override;

 protected:
  virtual void InitializeGame() = 0;
};
