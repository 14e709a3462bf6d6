// What a crash report says about screens.
#include "game/core/services/dynamic_attribute_provider.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

class VantorFlowDynamicAttributeProvider : public IVantorDynamicAttributeProvider {
 public:
  Attributes GetAttributes() const override {
    // Without a flow manager the report has none of these keys, rather than empty ones.
    if (FlowManager::IsInstanceNull()) return {};
    const FlowManager& flow = FlowManager::Instance();
    const Ref<View> view = flow.CurrentView();
    // "Unavailable" stands for the moments when no view is open; the other two keys come from what
    // the manager remembers of earlier changes.
    return {{"vantor.flow.active_scene", view ? view->Key : "Unavailable"},
            {"vantor.flow.previous_active_scene", flow.LastActiveViewKey()},
            {"vantor.flow.previous_action", flow.LastUsedActionKey()}};
  }
};

TYPE(VantorFlowDynamicAttributeProvider, "Vantor.Flow.VantorFlowDynamicAttributeProvider") {}
