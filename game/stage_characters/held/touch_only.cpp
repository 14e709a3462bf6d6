#include "game/stage_characters/held/touch_only.h"

#include "physics/collider.h"

void TouchOnly::Add(const SceneObject& thing) {
  for (const Ref<Collider>& collider : thing.GetAllBelow<Collider>(Inactive::Include)) {
    if (collider->IsTrigger()) continue;
    collider->SetTrigger(true);
    _softened.push_back(collider);
  }
}

void TouchOnly::Remove(const SceneObject& thing) {
  std::erase_if(_softened, [&](const Ref<Collider>& collider) {
    if (!collider) return true;
    if (!collider->OwnObject().IsBelow(thing)) return false;
    collider->SetTrigger(false);
    return true;
  });
}
