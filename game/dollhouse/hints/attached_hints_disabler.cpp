// AttachedHintsDisabler: nothing points at what an anchor holds, nor at what is stacked on that. For hands:
//
//   { "on": "Anchor.AttachmentAdded", "call": "AttachedHintsDisabler.SetAttachmentHintsDisabled" }
#include "game/dollhouse/hints/hint.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/composites/composite_object.h"
#include "object/type.h"

class AttachedHintsDisabler : public Component {
 public:
  void SetAttachmentHintsEnabled(Ref<IAnchor>, Ref<IAttachment> attachment) { SetHintsEnabled(*attachment, true); }
  void SetAttachmentHintsDisabled(Ref<IAnchor>, Ref<IAttachment> attachment) { SetHintsEnabled(*attachment, false); }

 private:
  static void SetHintsEnabled(const IAttachment& attachment, bool hintsEnabled) {
    if (const auto thing = AttachmentsExtensions::GetCompositeObject(attachment))
      thing->ForEachCachedComponent<HintBehaviour>([&](Ref<HintBehaviour> hint) { hint->SetEnabled(hintsEnabled); });
    for (const Ref<IAttachment>& above : AttachmentsExtensions::GetChildren(attachment, false))
      SetHintsEnabled(*above, hintsEnabled);
  }
};

TYPE(AttachedHintsDisabler, "Vantor.VIX.Hints.AttachedHintsDisabler") {
  type.Base<Component>();
  type.Method("SetAttachmentHintsEnabled", &AttachedHintsDisabler::SetAttachmentHintsEnabled);
  type.Method("SetAttachmentHintsDisabled", &AttachedHintsDisabler::SetAttachmentHintsDisabled);
}
