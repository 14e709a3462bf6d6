// DancePlaces: the AnchoringContainer of a dance floor. Rather than the nearest place it offers one where the dancer
// hides no face, or little of it, and shows her own.
#include "game/interaction/placing/faces.h"
#include "game/interaction/solvers/anchoring_container.h"
#include "object/type.h"
#include "physics/collider.h"

class DancePlaces : public AnchoringContainer {
  DESCRIBED;

 private:
  float Detour(Vec3 place, const IAttachment& attachment) const override {
    constexpr float Longest = 6;  // metres, for a whole face
    const SceneObject& dancer = *attachment.Root();
    const auto shape = dancer.GetComponent<Collider>();
    if (!shape) return 0;
    const Vec3 half = shape->WorldBounds().Extents;
    return Longest * Faces(dancer).LossAmongFriends({place + Vec3(0, half.y, 0), half});
  }
};

TYPE(DancePlaces, "Vantor.VIX.Props.DancePlaces") { type.Base<AnchoringContainer>(); }
