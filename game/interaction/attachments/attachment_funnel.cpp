// AttachmentFunnel: whatever an anchor had to give up comes down at another place, such as the worktop beside the oven:
//
//   "wire": [{ "on": "Anchor.AttachmentReplaced", "call": "AttachmentFunnel.FunnelReplacedAttachment" }]
//
// The anchor must not destroy what it replaces.
#include "game/core/scene/scene_objects.h"
#include "game/scene/attachments/attachment_graph.h"
#include "object/type.h"
#include "scene/component.h"

class AttachmentFunnel : public Component {
  DESCRIBED;

  void FunnelReplacedAttachment(Ref<IAnchor> anchor, Ref<IAttachment> replaced, Ref<IAttachment>) {
    if (!replaced || !replaced->Root()) return;
    if (anchor) anchor->SetEnabled(false);  // it would take it again
    replaced->Root()->SetPosition(_endPoint->Position());
    SimulateEventSystemDragAndDrop(replaced->Root());
    if (anchor) anchor->SetEnabled(true);
  }

  Ref<SceneObject> _endPoint;
};

TYPE(AttachmentFunnel, "Vantor.Game.Attachments.AttachmentFunnel") {
  type.Base<Component>();
  type.Field("EndPoint", &AttachmentFunnel::_endPoint);
  type.Method("FunnelReplacedAttachment", &AttachmentFunnel::FunnelReplacedAttachment);
}
