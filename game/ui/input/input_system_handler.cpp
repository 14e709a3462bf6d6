/*
 * Keeps a registry of input systems by ID and a stack of the IDs that were activated, so that the
 * system on top is the one that listens. A change disables the top before it enables another, and
 * when the top goes, the stack is searched downwards for one that is still registered, with the
 * default system as the last resort. All of this is shared state of the process, emptied by a
 * session reset.
 */
#include "game/ui/input/input_system_handler.h"

#include <algorithm>
#include <map>
#include <vector>

#include "loop/session.h"
#include "object/log.h"

namespace InputSystemHandler {
namespace {
std::map<std::string, Ref<IInputSystemController>> s_registeredInputSystems;
Ref<IInputSystemController> s_defaultInputSystem;
std::vector<std::string> s_idStack;  // the last one listens; some may have been deregistered meanwhile

const SessionReset s_inputSystemHandlerReset([] {
  s_registeredInputSystems.clear();
  s_defaultInputSystem = nullptr;
  s_idStack.clear();
});

Ref<IInputSystemController> Find(const std::string& id) {
  const auto found = s_registeredInputSystems.find(id);
  return found == s_registeredInputSystems.end() ? nullptr : found->second;
}

auto FindEntry(const Ref<IInputSystemController>& system) {
  return std::find_if(s_registeredInputSystems.begin(), s_registeredInputSystems.end(),
                      [&](const auto& entry) { return entry.second == system; });
}

// Refuses both a second system under a known ID and a known system under a new ID. The system must
// not be null.
bool IsRegistered(const Ref<IInputSystemController>& system) {
  return Find(system->Id()) || FindEntry(system) != s_registeredInputSystems.end();
}

void DisableTop() {
  if (s_idStack.empty()) return;
  if (const auto top = Find(s_idStack.back())) top->DisableInputSystem();
}

// CurrentSystemId names the new system only after it has been enabled.
void Push(IInputSystemController& system) {
  system.EnableInputSystem();
  s_idStack.push_back(system.Id());
}

// After the top has gone.
void EnableNext() {
  while (!s_idStack.empty() && !Find(s_idStack.back())) s_idStack.pop_back();
  // Whatever is on top now is registered, as the loop has dropped the others. With the stack empty
  // the default system is pushed again, so deactivating the default itself disables it and enables
  // it once more.
  if (!s_idStack.empty()) {
    Find(s_idStack.back())->EnableInputSystem();
  } else if (s_defaultInputSystem) {
    Push(*s_defaultInputSystem);
  }
}
}  // namespace

std::string CurrentSystemId() { return s_idStack.empty() ? std::string() : s_idStack.back(); }

// Takes over from the system that listens at the moment. A refusal is silent here, unlike in
// RegisterSystem.
void RegisterDefaultSystem(Ref<IInputSystemController> system) {
  if (s_defaultInputSystem || IsRegistered(system)) return;
  DisableTop();
  s_registeredInputSystems[system->Id()] = system;
  s_defaultInputSystem = system;
  Push(*system);
}

void RegisterSystem(Ref<IInputSystemController> system, bool active) {
  const std::string id = system->Id();
  if (id.empty() || IsRegistered(system))
    return Log::Error("Attempting to register the existing ID, " + id +
                      ", or the existing systemcontroller is already registered.");
  s_registeredInputSystems[id] = system;
  // A system that is not to be active is disabled at once, since it may have been listening before
  // it was registered.
  active ? ActivateSystem(id) : system->DisableInputSystem();
}

// An ID can be in the stack more than once: after A, B and A again, deactivating leads back to B
// and then to A.
void ActivateSystem(const std::string& id) {
  const auto system = Find(id);
  if (!system || CurrentSystemId() == id) return;
  DisableTop();
  Push(*system);
}

void DeactivateCurrentSystem() {
  if (s_idStack.empty()) return;
  DisableTop();
  s_idStack.pop_back();
  EnableNext();
}

void DeregisterSystem(Ref<IInputSystemController> system) {
  const auto own = system ? FindEntry(system) : s_registeredInputSystems.end();
  // Goes by the key of the system's own entry, so a refused system cannot remove another that has
  // the same ID. The key is copied because erasing the entry would destroy it while the other
  // overload still reads it.
  if (own != s_registeredInputSystems.end()) DeregisterSystem(std::string(own->first));
}

void DeregisterSystem(const std::string& id) {
  const auto system = Find(id);
  if (!system) return;
  // The entry and the default must be gone before EnableNext looks for a successor, or it could
  // choose this system again. A system below the top leaves its ID in the stack, to be skipped
  // later.
  s_registeredInputSystems.erase(id);
  if (s_defaultInputSystem == system) s_defaultInputSystem = nullptr;
  if (CurrentSystemId() != id) return;
  system->DisableInputSystem();
  s_idStack.pop_back();
  EnableNext();
}

void DisableCurrentSystemAndEnableDefault() {
  // Checked before anything is touched, so a failed call leaves the current system listening.
  if (!s_defaultInputSystem) throw InvalidOperationError("There is no default input system");
  DisableTop();
  s_idStack.clear();
  Push(*s_defaultInputSystem);
}
}  // namespace InputSystemHandler
