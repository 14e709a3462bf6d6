#pragma once
// InputSystemHandler: of several event systems only one may listen. The latest one that was asked for does; when it
// goes, the one before comes back, down to the default one.
//
//   InputSystemHandler::RegisterSystem(dashboard, false);
//   InputSystemHandler::ActivateSystem("Dashboard");
//   InputSystemHandler::DeactivateCurrentSystem();
#include <string>

#include "object/object.h"

class IInputSystemController {
 public:
  virtual ~IInputSystemController() = default;
  virtual std::string Id() const = 0;
  virtual void DisableInputSystem() = 0;
  virtual void EnableInputSystem() = 0;
};

namespace InputSystemHandler {
std::string CurrentSystemId();  // empty if there is none

void RegisterDefaultSystem(Ref<IInputSystemController> system);  // only the first one counts
void RegisterSystem(Ref<IInputSystemController> system, bool active);
void DeregisterSystem(Ref<IInputSystemController> system);  // nothing for one that was refused
void DeregisterSystem(const std::string& id);

void ActivateSystem(const std::string& id);
void DeactivateCurrentSystem();
void DisableCurrentSystemAndEnableDefault();  // and forgets what was active before
}  // namespace InputSystemHandler
