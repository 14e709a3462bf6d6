#pragma once
// The life of objects and components inside the engine: who hears which callback, when, and in which order.
#include <array>
#include <span>

#include "scene/component.h"

struct ObjectLife {
  // After a switch, a parent or a scene changed: whatever became active or inactive below hears of it, parents first.
  // What callbacks change meanwhile counts: each component is brought to where it should be when its turn comes.
  static void Update(SceneObject& top) { Update(std::array{&top}); }
  static void Update(std::span<SceneObject* const> tops);
  static void Settle(Component& component);

  // At once, all but the memory, which the destruction step frees. First everything below is switched off, then
  // everything hears of its end.
  static void Destroy(SceneObject& top);
  static void Destroy(std::span<SceneObject* const> tops);
  static void Destroy(Component& component);
  static void Retire(SceneObject& top);  // it and everything below reads as empty, and hears nothing

  // New parent first, then the old and the new parent's children; nobody hears of trees that are still being built.
  static void TellParentChanged(SceneObject& moved);
  static void TellChildrenChanged(SceneObject* parent);
  static void TellFieldsAnimated(Component& component);

  using Method = void (Component::*)();
  static void Call(Component& component, Callback callback, Method method);

 private:
  class Turn;
  static void UpdateBelow(SceneObject& object, bool isParentActive, Turn& turn);
  static void SwitchOn(Component& component);
  static void SwitchOff(Component& component);
  static void Farewell(Component& component);
  static void Undestroyed(SceneObject& object, Turn& turn);
};
