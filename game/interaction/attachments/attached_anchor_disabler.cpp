// AttachedAnchorDisabler: nothing more can be put onto what its anchor holds, as long as that is held.
#include "authored/authoring.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "object/type.h"
#include "scene/component.h"

class AttachedAnchorDisabler : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (!_anchor) return;
    _anchor->AttachmentAdded.Add(this, &AttachedAnchorDisabler::Disable);
    _anchor->ChildAdded.Add(this, &AttachedAnchorDisabler::Disable);
    _anchor->AttachmentRemoved.Add(this, &AttachedAnchorDisabler::Enable);
    _anchor->ChildRemoved.Add(this, &AttachedAnchorDisabler::Enable);
    for (const Ref<IAttachment>& attachment : _anchor->Attachments()) Disable(_anchor, attachment);
  }
  void OnDisabled() override {
    if (!_anchor) return;
    for (auto* event :
         {&_anchor->AttachmentAdded, &_anchor->ChildAdded, &_anchor->AttachmentRemoved, &_anchor->ChildRemoved})
      event->RemoveAll(Ref<const Object>(this));
  }

 private:
  static void SwitchAll(Ref<IAttachment> attachment, bool isEnabled) {
    for (const Ref<IAnchor>& anchor : AttachmentsExtensions::GetAllChildren(*attachment)) anchor->SetEnabled(isEnabled);
  }
  void Disable(Ref<IAnchor>, Ref<IAttachment> attachment) { SwitchAll(attachment, false); }
  void Enable(Ref<IAnchor>, Ref<IAttachment> attachment) { SwitchAll(attachment, true); }
  void Author(Authoring& authoring) { authoring.Default(_anchor, GetComponent<IAnchor>()); }

  Ref<IAnchor> _anchor;
};

TYPE(AttachedAnchorDisabler, "Vantor.Game.Attachments.AttachedAnchorDisabler") {
  type.Base<Component>();
  type.Field("Anchor", &AttachedAnchorDisabler::_anchor);
  type.Authoring(&AttachedAnchorDisabler::Author);
}
