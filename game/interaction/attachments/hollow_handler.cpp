// HollowHandler: a place in a basket, a bowl or a box. What is wider than the opening lies on the rim, alone, instead
// of sticking through the sides; what has no rim takes nothing that wide, and below a lid nothing too tall.
//
//   "AttachingHandler": { "type": "HollowHandler", "AnchorTags": ["Food"], "Width": 0.22, "Rim": 0.09 }
#include <algorithm>

#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/anchoring_handler.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"

class HollowHandler : public AnchoringHandler {
  DESCRIBED;

 public:
  std::optional<AttachmentPlace> CanAttach(IAnchor& anchor, IAttachment& attachment) const override {
    std::optional<AttachmentPlace> place = AnchoringHandler::CanAttach(anchor, attachment);
    if (!place || !attachment.Root()) return place;
    const bool isInIt = attachment.Root()->Parent() == anchor.Root();  // it was there when the room was left
    if (!isInIt && !HasRoomFor(anchor, *attachment.Root())) return {};
    if (IsLong(*attachment.Root())) place->Position.y += _rim;
    return place;
  }
  void Attach(IAnchor& anchor, IAttachment& attachment) override {
    AnchoringHandler::Attach(anchor, attachment);
    SceneObject& thing = *attachment.Root();
    if (IsLong(thing)) thing.SetPosition(thing.Position() + Vec3(0, _rim, 0));
  }

 private:
  static Vec3 SizeOf(const SceneObject& thing) {
    Vec3 size{0, 0, 0};
    for (const Ref<BoxCollider>& box : thing.GetComponents<BoxCollider>()) size = glm::max(size, box->Size());
    return size;
  }
  bool IsLong(const SceneObject& thing) const {
    const Vec3 size = SizeOf(thing);
    return std::max(size.x, size.z) > _width;
  }
  bool IsBroad(const SceneObject& thing) const {
    const Vec3 size = SizeOf(thing);
    return std::min(size.x, size.z) > _width;
  }
  bool HasRoomFor(const IAnchor& anchor, const SceneObject& thing) const {
    if (_height > 0 && SizeOf(thing).y > _height) return false;
    if (_rim == 0 && IsLong(thing)) return false;
    const bool isBroad = IsBroad(thing);
    const Ref<SceneObject> vessel = ThingOf(anchor);
    if (!vessel) return true;
    return std::ranges::none_of(vessel->GetAllBelow<Anchor>(), [&](const Ref<Anchor>& other) {
      const auto* const hollow = dynamic_cast<const HollowHandler*>(other->AttachingHandler());
      if (!hollow) return false;
      return std::ranges::any_of(other->Attachments(), [&](const Ref<IAttachment>& held) {
        return held->Root() && &*held->Root() != &thing && (isBroad || hollow->IsBroad(*held->Root()));
      });
    });
  }

  float _width = 0.25f, _rim = 0, _height = 0;  // no height: it is open
};

TYPE(HollowHandler, "Vantor.VIX.Anchoring.HollowHandler") {
  type.Base<AnchoringHandler>();
  type.Field("Width", &HollowHandler::_width);
  type.Field("Rim", &HollowHandler::_rim);
  type.Field("Height", &HollowHandler::_height);
}
