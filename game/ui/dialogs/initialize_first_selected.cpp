#include "input/event_system.h"
#include "object/type.h"

// Where fingers rule, nothing is selected when a screen opens. Stands beside its event system.
class InitializeFirstSelected : public Component {
 protected:
  void OnWake() override;
};

TYPE(InitializeFirstSelected, "Vantor.VUI.InitializeFirstSelected") { type.Base<Component>(); }

void InitializeFirstSelected::OnWake() {
  const Ref<EventSystem> system = GetComponent<EventSystem>();
  if (!system) return;
  system->FirstSelected = nullptr;
  system->Select({});
}
