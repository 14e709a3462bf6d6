/*
 * Turns the solid colliders of a held thing into triggers and remembers their former shapes, so
 * that they can be restored for all of it or for a part that is taken off.
 */
#include "game/stage_characters/held/touch_only.h"

#include "physics/collider.h"

namespace {
// Upwards it stays as it is: what lies on it is touched as before.
void GrowForSmallFingers(BoxCollider& box) {
  constexpr float Least = 0.16f;
  // Divided by the scale, so that Least holds in the world: at a scale of 0.5, a side of 0.1 grows
  // to 0.32.
  const Vec3 before = box.Size(), size = glm::max(before, Least / glm::max(box.OwnObject().Scale(), 0.01f));
  box.SetCenter(box.Center() - Vec3(0, (size.y - before.y) / 2, 0));
  box.SetSize(size);
}
}  // namespace

void TouchOnly::Add(const SceneObject& thing) {
  for (const Ref<Collider>& collider : thing.GetAllBelow<Collider>(Inactive::Include)) {
    // Existing triggers are left out, so a second Add cannot record a grown box as the former one,
    // and Remove makes nothing solid that was a trigger before.
    if (collider->IsTrigger()) continue;
    collider->SetTrigger(true);
    const Ref<BoxCollider> box = collider.As<BoxCollider>();
    _softened.push_back({collider, box ? box->Size() : Vec3(), box ? box->Center() : Vec3()});
    if (box && &box->OwnObject() == &thing) GrowForSmallFingers(*box);
  }
}

void TouchOnly::Remove(const SceneObject& thing) {
  std::erase_if(_softened, [&](const Softened& softened) {
    // Its collider is gone by now, so there is nothing to restore.
    if (!softened.Shape) return true;
    if (!softened.Shape->OwnObject().IsBelow(thing)) return false;
    softened.Shape->SetTrigger(false);
    if (const Ref<BoxCollider> box = softened.Shape.As<BoxCollider>()) {
      box->SetSize(softened.Size);
      box->SetCenter(softened.Center);
    }
    return true;
  });
}
