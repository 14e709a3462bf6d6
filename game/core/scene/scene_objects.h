#pragma once
// What is often done to a scene object and everything below it.
#include <string>
#include <string_view>
#include <vector>

#include "scene/component.h"
#include "scene/scenes.h"

class CanvasRect;

template <class T>
T& GetOrAddComponent(SceneObject& object) {
  const Ref<T> known = object.GetComponent<T>();
  return known ? *known : object.AddComponent<T>();
}

// The first one that stands on a root object itself.
template <class T>
Ref<T> FindRootComponent(Scene scene) {
  for (const Ref<SceneObject>& root : scene.Roots())
    if (const Ref<T> found = root->GetComponent<T>()) return found;
  return {};
}

// In the frame's destruction step: a scene object, a component, or an asset that was made at run time, whoever still
// holds it.
void Destroy(Ref<Object> object);

// Also of what is switched off.
void ChangeLayersRecursively(SceneObject& object, int layerIndex);
void ChangeLayersRecursively(SceneObject& object, std::string_view layerName);
void SetHideFlagsRecursively(SceneObject& object, int32_t flags);

// "Table/Drawer/Knob": from the top, or from below `root`.
std::string GetRelativePath(const SceneObject& object, Ref<const SceneObject> root = {});
// Every object whose name contains that text: this one, then everything below, depth first.
std::vector<Ref<SceneObject>> FindChildrenByName(SceneObject& object, std::string_view name, bool ignoreCase = false);

void SetIdentity(SceneObject& object);                     // no move, turn or scale against its parent
void SetLossyScale(SceneObject& object, Vec3 lossyScale);  // in the world
void SetSizeWithCurrentAnchors(CanvasRect& rectangle, Vec2 size);

// The box around its renderers. Without any it is empty, at the origin.
Bounds GetCompositeRendererBounds(const SceneObject& object, bool includeChildren = false,
                                  Inactive inactive = Inactive::Skip);

// Tells the object that it is dragged and let go, without a finger. Does nothing while there is no event system.
// `isSeen`: it falls as out of a hand, else it is there at once.
void SimulateEventSystemDragAndDrop(Ref<SceneObject> object, bool isSeen = false);
