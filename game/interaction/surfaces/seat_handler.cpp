// SeatHandler: how seats take dolls. Who sits on the fridge beside its seat leaves no room there, nor does who sits on
// a second cushion.
#include <algorithm>
#include <array>

#include "game/core/house_layers.h"
#include "game/interaction/attachments/anchoring_handler.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/physics.h"

class SeatHandler : public AnchoringHandler {
  DESCRIBED;

 public:
  std::optional<AttachmentPlace> CanAttach(IAnchor& seat, IAttachment& guest) const override {
    const auto place = AnchoringHandler::CanAttach(seat, guest);
    return place && IsSatUpon(seat, *place, guest) ? std::nullopt : place;
  }

 private:
  static bool IsSatUpon(const IAnchor& seat, const AttachmentPlace& place, const IAttachment& guest) {
    constexpr Vec3 Lap(0.1f);  // metres
    std::array<Ref<Collider>, 32> buffer;
    const Box room{place.Position + Vec3(0, 2 * Lap.y, 0), Lap, {}};
    const auto there = Physics::OverlapBox(room, buffer, {HouseLayers::Things, Triggers::Skip});
    const Ref<SceneObject> thing = ThingOf(seat);
    return thing && std::ranges::any_of(there, [&](const Ref<Collider>& met) {
             const SceneObject& other = met->OwnObject();
             return HasTag(other, CharacterTags::Character) && !other.IsBelow(*guest.Root()) && other.IsBelow(*thing);
           });
  }
};

TYPE(SeatHandler, "Vantor.VIX.Surfaces.SeatHandler") { type.Base<AnchoringHandler>(); }
