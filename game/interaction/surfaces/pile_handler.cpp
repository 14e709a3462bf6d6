// PileHandler: takes what may stand on a block, unless something stands there, or the block lies in a drawer that could
// not shut over it.
#include <algorithm>
#include <array>

#include "game/core/house_layers.h"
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
    if (!box) return place;
    const bool fits = box->Size().y <= Surface::HeadroomOn(*anchor.Root(), place->Position.y);
    return fits && IsFree(*box, place->Position) ? place : std::nullopt;
  }

 private:
  static bool IsFree(const BoxCollider& box, Vec3 place) {
    constexpr float Slack = 0.01f;
    const Bounds own = box.WorldBounds();
    std::array<Ref<Collider>, 16> met;
    const auto others = Physics::OverlapBox(
        {place + own.Center - box.OwnObject().Position(), glm::max(own.Extents - Slack, Vec3()), {}}, met,
        {HouseLayers::Things, Triggers::Skip});
    return std::ranges::all_of(others, [&](const auto& other) { return other->OwnObject().IsBelow(box.OwnObject()); });
  }
};

TYPE(PileHandler, "Vantor.VIX.Surfaces.PileHandler") { type.Base<AnchoringHandler>(); }
