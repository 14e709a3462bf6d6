/*
 * Gives tests a session of their own, held as a member and so ended with the test, and static
 * helpers that create named objects and box colliders in it.
 */
#pragma once
#include "loop/session.h"
#include "physics/body.h"
#include "physics/collider.h"
#include "scene/scene_object.h"

// A running session, and short ways to put colliders into it.
struct PhysicsFixture {
  // The position is in world space, even under a parent.
  static SceneObject& Put(std::string name, Vec3 position, Ref<SceneObject> parent = {}) {
    SceneObject& object = SceneObject::Create(std::move(name), parent);
    object.SetPosition(position);
    return object;
  }
  static BoxCollider& PutBox(std::string name, Vec3 position, Vec3 size = {1, 1, 1}) {
    BoxCollider& box = Put(std::move(name), position).AddComponent<BoxCollider>();
    box.SetSize(size);
    return box;
  }
  static std::string NameOf(const RayHit& hit) { return hit ? hit.Hit->OwnObject().Name() : "nothing"; }

  Session Run;
};
