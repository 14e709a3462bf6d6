// DancePlaces: the AnchoringContainer of a dance floor. Rather than the nearest place it offers one where the dancer
// hides no face, or little of it, and shows her own.
#include "game/interaction/placing/sight.h"
#include "game/interaction/solvers/anchoring_container.h"
#include "object/type.h"
#include "physics/collider.h"

class DancePlaces : public AnchoringContainer {
  DESCRIBED;

 private:
  float Detour(Vec3 place, const IAttachment& attachment) const override {
    constexpr float Longest = 6;  // metres, for a whole face
    const auto shape = attachment.Root()->GetComponent<Collider>();
    return shape ? Longest * HiddenOfFaces(*shape, place) : 0;
  }
};

TYPE(DancePlaces, "Vantor.VIX.Props.DancePlaces") { type.Base<AnchoringContainer>(); }
