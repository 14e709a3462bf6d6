#pragma once
// InputService: holds everything that a child can do with fingers and the back key, as long as somebody needs it held.
//
//   if (const auto input = CoreServices::Get<InputService>()) input->SetInputEnabled(false, "Dollhouse", true);
//
// Who holds it gives a name, and lets go under the same name, once for however often he took it.
#include <memory>
#include <string>
#include <vector>

#include "game/core/services/binary_semaphore.h"
#include "game/core/startup/initializer.h"
#include "input/event_system.h"

// One of the ways from the device into the game.
class IInputHandler {
 public:
  virtual ~IInputHandler() = default;
  virtual void ClearInput() = 0;  // ends what fingers are doing just now
  virtual void SetInputEnabled(bool isEnabled) = 0;
};

class InputService : public Object {
 public:
  void AddHandler(std::unique_ptr<IInputHandler> handler);  // from the next lock on
  void ClearInput();
  void SetInputEnabled(bool isEnabled, const std::string& lockID, bool clearInputs);  // clears only when it disables

 private:
  BinarySemaphore<> _locks;
  std::vector<std::unique_ptr<IInputHandler>> _inputHandlers;
};

// The service, and the handlers of the event system, of the back key and of touches.
class InputServiceInitializer : public ScriptableInitializer {
 public:
  void Initialize() override;
};

// Follows fingers for an event system that can be held: drags end then as if the finger had lifted, presses are
// cancelled, and nobody else switches the module on meanwhile.
class VUIPointerInputModule : public PointerModule {
 public:
  void SetHeld(bool isHeld);
  void Activate() override;
  void Deactivate() override;

 private:
  bool _isHeld = false;
};

// For data: "call": "InputBehaviour.ClearInputs"
class InputBehaviour : public Component {
  DESCRIBED;

 public:
  void ClearInputs();
};
