// AttachedHintsDisabler: nothing points at what an anchor holds, nor at what is stacked on that. For hands:
//
//   { "on": "Anchor.AttachmentAdded", "call": "AttachedHintsDisabler.SetAttachmentHintsDisabled" }
//
// SetAnchorHintsDisabled: nor at the thing that has the anchor.
#include "game/dollhouse/hints/hint.h"
#include "game/dollhouse/hints/hint_utilities.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/composites/composite_object.h"
#include "object/type.h"

// Changes only the enabled flag. GlobalHintService passes over a hint that is not active and
// enabled, and stops its sign in the next late update because it was not chosen again. No earlier
// state is kept, so true turns on each cached hint of the thing.
static void SwitchHints(const Ref<CompositeObject>& thing, bool hintsEnabled) {
  // An anchor or attachment without a composite object has no hints to switch.
  if (!thing) return;
  thing->ForEachCachedComponent<HintBehaviour>([&](Ref<HintBehaviour> hint) { hint->SetEnabled(hintsEnabled); });
}

void HintUtilities::SetHintsEnabled(const IAttachment& attachment, bool hintsEnabled) {
  SwitchHints(AttachmentsExtensions::GetCompositeObject(attachment), hintsEnabled);
}
void HintUtilities::SetHintsEnabled(const IAnchor& anchor, bool hintsEnabled) {
  SwitchHints(AttachmentsExtensions::GetCompositeObject(anchor), hintsEnabled);
}

class AttachedHintsDisabler : public Component {
 public:
  // The anchor goes unused; it is there because the anchor's events hand over both. The attachment
  // must not be null.
  void SetAttachmentHintsEnabled(Ref<IAnchor>, Ref<IAttachment> attachment) { SetStackHints(*attachment, true); }
  void SetAttachmentHintsDisabled(Ref<IAnchor>, Ref<IAttachment> attachment) { SetStackHints(*attachment, false); }
  void SetAnchorHintsEnabled(Ref<IAnchor> anchor, Ref<IAttachment>) { HintUtilities::SetHintsEnabled(*anchor, true); }
  void SetAnchorHintsDisabled(Ref<IAnchor> anchor, Ref<IAttachment>) { HintUtilities::SetHintsEnabled(*anchor, false); }

 private:
  // Calls itself for each child, so a plate put into a paw takes the cake on it along, though the
  // paw's anchor tells only of the plate.
  static void SetStackHints(const IAttachment& attachment, bool hintsEnabled) {
    HintUtilities::SetHintsEnabled(attachment, hintsEnabled);
    for (const Ref<IAttachment>& above : AttachmentsExtensions::GetChildren(attachment, false))
      SetStackHints(*above, hintsEnabled);
  }
};

TYPE(AttachedHintsDisabler, "Vantor.VIX.Hints.AttachedHintsDisabler") {
  type.Base<Component>();
  // Wires call these methods by their quoted names, so a new name here needs a change in the
  // authored data.
  type.Method("SetAttachmentHintsEnabled", &AttachedHintsDisabler::SetAttachmentHintsEnabled);
  type.Method("SetAttachmentHintsDisabled", &AttachedHintsDisabler::SetAttachmentHintsDisabled);
  type.Method("SetAnchorHintsEnabled", &AttachedHintsDisabler::SetAnchorHintsEnabled);
  type.Method("SetAnchorHintsDisabled", &AttachedHintsDisabler::SetAnchorHintsDisabled);
}
