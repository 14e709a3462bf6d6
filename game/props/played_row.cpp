// PlayedRow: above the keys of an instrument that can be carried. Whoever glides along them plays; a finger that leaves
// them takes the instrument along.
#include "game/interaction/placing/sight.h"
#include "input/roles.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

class PlayedRow : public Component, public IBeginDrag, public IDrag {
  DESCRIBED;

 public:
  void OnBeginDrag(const PointerPtr&) override {}
  void OnDrag(const PointerPtr& event) override;
};

TYPE(PlayedRow, "Vantor.VIX.Content.Instruments.PlayedRow") { type.Base<Component>(); }

void PlayedRow::OnDrag(const PointerPtr& event) {
  constexpr Vec3 Around(0.4f, 0, 0.05f);  // metres: a quick hand glides on past the last key
  constexpr float Far = 100;
  const Ref<SceneObject> instrument = HandlerOf<IDrag>(OwnObject().Parent());
  const auto shape = instrument ? instrument->GetComponent<Collider>() : nullptr;
  const Ref<Camera> camera = event->PressCamera();
  if (!shape || !camera) return;
  const Ray finger = camera->ScreenRay(event->Position);
  const Bounds box = shape->WorldBounds();
  if (Crosses({box.Center, box.Extents + Around}, finger.Origin, finger.At(Far))) return;
  event->Dragged = event->Pressed = instrument;
  Send<IBeginDrag>(instrument, event);
}
