/*
 * Adds the IUIElement on its own object to the IUIService on waking and removes it on destruction;
 * if either is absent, nothing happens.
 */
#include "game/core/services/core_services.h"
#include "game/ui/elements/ui_service.h"
#include "object/type.h"

// Puts the element on its object into the IUIService while it lives.
class UIElementSetup : public Component {
 protected:
  void OnWake() override;
  void OnDestroyed() override;
};

TYPE(UIElementSetup, "Vantor.UI.Components.UIElementSetup") { type.Base<Component>(); }

void UIElementSetup::OnWake() {
  const Ref<IUIService> service = CoreServices::Get<IUIService>();
  const Ref<IUIElement> element = GetComponent<IUIElement>();
  if (service && element) service->Add(element);
}

// Asks for the service again, since OnWake keeps none; by now there may be no service left.
void UIElementSetup::OnDestroyed() {
  const Ref<IUIService> service = CoreServices::Get<IUIService>();
  const Ref<IUIElement> element = GetComponent<IUIElement>();
  if (service && element) service->Remove(element);
}
