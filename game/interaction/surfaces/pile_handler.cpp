// PileHandler: takes what may stand on a block, unless the block lies in a drawer that could not shut over it.
#include "game/interaction/attachments/anchoring_handler.h"
#include "game/interaction/surfaces/surface.h"
#include "object/type.h"
#include "physics/collider.h"

class PileHandler : public AnchoringHandler {
  DESCRIBED;

 public:
  std::optional<AttachmentPlace> CanAttach(IAnchor& anchor, IAttachment& attachment) const override {
    const std::optional<AttachmentPlace> place = AnchoringHandler::CanAttach(anchor, attachment);
    const Ref<SceneObject> thing = attachment.Root();
    if (!place || !thing || thing->Parent() == anchor.Root()) return place;  // it was there when the room was left
    const auto box = thing->GetComponent<BoxCollider>();
    if (box && box->Size().y > Surface::HeadroomOn(*anchor.Root(), place->Position.y)) return {};
    return place;
  }
};

TYPE(PileHandler, "Vantor.VIX.Surfaces.PileHandler") { type.Base<AnchoringHandler>(); }
