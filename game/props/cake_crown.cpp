// CrownHandler: where the next layer of a cake goes, or what decorates it, wherever on the top a finger lets it go. A
// layer stands in the middle, a topper a little behind it: so there is room for a strawberry before the moon. Either
// faces the room, however its piece of the cake is turned, and is as large as the anchor's object says.
//
//   "Anchor": { "ID": "Crown", "AttachingHandler": { "type": "CrownHandler", "AnchorTags": ["CakeTopper"],
//               "TagMode": "Or", "TopperOffset": [0, 0, 0.05] } }
//
// It takes nothing that would stand in what lies on the cake already.

#include "game/core/scene/scene_objects.h"
#include "game/interaction/attachments/anchoring_handler.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"

class CrownHandler : public AnchoringHandler {
  DESCRIBED;

 public:
  std::optional<AttachmentPlace> CanAttach(IAnchor& anchor, IAttachment& attachment) const override {
    if (!AnchoringHandler::CanAttach(anchor, attachment)) return {};
    const AttachmentPlace place = PlaceFor(anchor, attachment);
    return HasRoom(anchor, attachment, place.Position) ? std::optional(place) : std::nullopt;
  }

  void Attach(IAnchor& anchor, IAttachment& attachment) override {
    const AttachmentPlace place = PlaceFor(anchor, attachment);
    SceneObject& root = *attachment.Root();
    root.SetPosition(place.Position);
    root.SetRotation(place.Rotation);
    root.SetParent(anchor.Root(), Keep::World);
    SetLossyScale(root, anchor.Root()->Scale());
  }

 private:
  AttachmentPlace PlaceFor(const IAnchor& anchor, const IAttachment& attachment) const {
    const bool isTopper = HasTag(*attachment.Root(), PropTags::CakeTopper);
    return {anchor.Root()->Position() + (isTopper ? _topperOffset : Vec3()), FromAngles(attachment.DefaultRotation())};
  }

  static bool HasRoom(const IAnchor& anchor, const IAttachment& attachment, Vec3 place) {
    constexpr float Slack = 0.03f;  // metres by which they may touch
    const SceneObject& root = *attachment.Root();
    const auto shape = root.GetComponent<Collider>();
    const Ref<CompositeObject> cake = AttachmentsExtensions::GetCompositeObject(anchor);
    if (!shape || !cake || root.IsBelow(*anchor.Root())) return true;  // it has stood there before
    Bounds box = shape->WorldBounds();
    box.Center += place - root.Position();
    box.Extents = glm::max(box.Extents - Slack, Vec3());
    bool hasRoom = true;
    cake->ForEachCachedComponent<IAnchor>([&](const Ref<IAnchor>& other) {
      for (const Ref<IAttachment>& lying : other->Attachments()) {
        const auto met = lying->Root()->GetComponent<Collider>();
        hasRoom &= lying.Get() == &attachment || !met || !met->WorldBounds().Overlaps(box);
      }
    });
    return hasRoom;
  }

  Vec3 _topperOffset;  // in the room
};

TYPE(CrownHandler, "Vantor.VIX.Content.Pastries.CrownHandler") {
  type.Base<AnchoringHandler>();
  type.Field("TopperOffset", &CrownHandler::_topperOffset);
}
