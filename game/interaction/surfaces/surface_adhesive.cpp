// SurfaceAdhesive: what stands on a table goes with it. It attaches what comes to rest on the surface to the anchor:
//
//   "Surface": {}, "SurfaceAdhesive": {},
//   "Anchor": { "MaxAttachmentCount": 100, "AttachingHandler": { "type": "SurfaceAttachingHandler" } }
//
// Only on things that are placed, also on those that never move.
#include "authored/authoring.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"

class SurfaceAdhesive : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (!_surface) return;
    _surface->ColliderEntered.Add(this, &SurfaceAdhesive::Attach);
    _surface->ColliderExited.Add(this, &SurfaceAdhesive::Detach);
  }
  void OnDisabled() override {
    if (!_surface) return;
    _surface->ColliderEntered.Remove(this, &SurfaceAdhesive::Attach);
    _surface->ColliderExited.Remove(this, &SurfaceAdhesive::Detach);
  }

 private:
  void Attach(Ref<ISurface>, Ref<Collider> collider) {
    const auto own = GetAbove<DollhouseDragAndDroppable>();
    if (own && own->HasNoPlace) return;  // it goes on at once, and takes nothing along
    if (_anchor) PutFreeThingInto(collider->GetComponent<IAttachment>(), *_anchor);
  }
  void Detach(Ref<ISurface>, Ref<Collider> collider) {
    const auto attachment = collider->GetComponent<IAttachment>();
    if (attachment && _anchor && _anchor->IsAttached(*attachment)) _anchor->RemoveAttachment(*attachment);
  }
  void Author(Authoring& authoring) {
    authoring.Default(_anchor, GetComponent<Anchor>());
    authoring.Default(_surface, GetComponent<Surface>());
  }

  Ref<Anchor> _anchor;
  Ref<Surface> _surface;
};

TYPE(SurfaceAdhesive, "Vantor.VIX.Surfaces.SurfaceAdhesive") {
  type.Base<Component>();
  type.Field("Anchor", &SurfaceAdhesive::_anchor);
  type.Field("Surface", &SurfaceAdhesive::_surface);
  type.Authoring(&SurfaceAdhesive::Author);
}

// Things stay where they were put.
class SurfaceAttachingHandler : public IAttachingHandler {
 public:
  std::optional<AttachmentPlace> CanAttach(IAnchor& anchor, IAttachment&) const override {
    const Ref<SceneObject> root = anchor.Root();
    return root ? std::optional(AttachmentPlace{root->Position(), root->Rotation()}) : std::nullopt;
  }
  void Attach(IAnchor& anchor, IAttachment& attachment) override {
    attachment.Root()->SetParent(anchor.Root(), Keep::World);
  }
  void Detach(IAnchor&, IAttachment& attachment) override {
    if (const Ref<SceneObject> root = attachment.Root()) root->SetParent({}, Keep::World);
  }
};

TYPE(SurfaceAttachingHandler, "Vantor.VIX.Surfaces.SurfaceAttachingHandler") {}
