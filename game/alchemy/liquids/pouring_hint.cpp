// PouringHint: a cup can be filled from the jug that a finger holds.
//
//   "InnerHint": { "type": "PouringHint", "HintPosition": "Opening", "Attachment": "Attachment",
//                  "Comparison": { ... } }
#include "game/alchemy/liquids/liquid_dispenser.h"
#include "game/dollhouse/hints/hint.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/composites/composite_object.h"
#include "object/type.h"

class PouringHint : public UIHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override {
    const auto thing = held.GetComponent<CompositeObject>();
    const auto dispenser = thing ? thing->GetCachedComponent<ILiquidDispenser>() : nullptr;
    if (!dispenser || !dispenser->HasLiquid()) return false;
    const Ref<IAnchor> place = _attachment ? _attachment->CurrentAnchor() : nullptr;
    return !place || _comparison.AreTagsMatching(AttachmentsExtensions::GetTags(*place));
  }

 private:
  Ref<IAttachment> _attachment;  // of the cup
  TagComparison _comparison;     // of where that stands
};

TYPE(PouringHint, "Vantor.VIX.Liquids.PouringHint") {
  type.Base<UIHint>();
  type.Field("Attachment", &PouringHint::_attachment);
  type.Field("Comparison", &PouringHint::_comparison);
}
