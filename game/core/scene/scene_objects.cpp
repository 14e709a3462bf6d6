/*
 * Changes, searches, measures and destroys scene objects, often together with what lies below
 * them. One depth-first walk serves layers, hide flags and the search by name, and it reaches
 * switched-off children too. Destruction is put off, for assets by way of a small object that
 * unloads its target when it is freed itself.
 */
#include "game/core/scene/scene_objects.h"

#include "assets/asset.h"
#include "canvas/canvas_rect.h"
#include "data/text.h"
#include "game/core/services/free_later.h"
#include "input/event_system.h"
#include "render/renderer.h"

namespace {
template <class Visit>
void ForEachBelow(SceneObject& object, const Visit& visit) {
  visit(object);
  // The child count is read anew at each step, so a visitor that adds or removes children shifts
  // what is still to be visited.
  for (int i = 0; i < object.ChildCount(); ++i) ForEachBelow(object.Child(i), visit);
}

// Ends its asset when it ends itself.
struct AssetEnd : Object {
  explicit AssetEnd(Asset& asset) : Target(&asset) {}
  ~AssetEnd() override {
    // The handle can be empty by now, for instance when Destroy was called twice for one asset.
    if (Target) AssetLife::Unload(*Target);
  }
  Handle<Asset> Target;
};
}  // namespace

void Destroy(Ref<Object> object) {
  if (!object) throw NullArgumentError("self");
  const Ref<Asset> asset = object.As<Asset>();
  if (!asset) return DestroyLater(object);
  if (asset->Id()) throw ArgumentError("self", asset->Name() + " came with the game, and others use it");
  FreeLater(std::make_unique<AssetEnd>(*asset));
}

void ChangeLayersRecursively(SceneObject& object, int layerIndex) {
  ForEachBelow(object, [&](SceneObject& one) { one.SetLayer(layerIndex); });
}
void ChangeLayersRecursively(SceneObject& object, std::string_view layerName) {
  ChangeLayersRecursively(object, Layers::Find(layerName));
}
void SetHideFlagsRecursively(SceneObject& object, int32_t flags) {
  ForEachBelow(object, [&](SceneObject& one) { one.SetHideFlags(flags); });
}

std::string GetRelativePath(const SceneObject& object, Ref<const SceneObject> root) {
  std::string path = object.Name();
  // The comparison starts at the parent. An object passed as its own root is therefore not met,
  // and the path runs from the top, as it does for a root that is not above the object.
  for (Ref<SceneObject> above = object.Parent(); above && above != root; above = above->Parent())
    path = above->Name() + "/" + path;
  return path;
}

std::vector<Ref<SceneObject>> FindChildrenByName(SceneObject& object, std::string_view name, bool ignoreCase) {
  const std::string wanted = ignoreCase ? Upper(name) : std::string(name);
  std::vector<Ref<SceneObject>> found;
  ForEachBelow(object, [&](SceneObject& one) {
    // An empty name is contained in every name, so it finds all objects.
    if ((ignoreCase ? Upper(one.Name()) : one.Name()).find(wanted) != std::string::npos) found.emplace_back(one);
  });
  return found;
}

void SetIdentity(SceneObject& object) { object.SetLocalPose({}); }
void SetLossyScale(SceneObject& object, Vec3 lossyScale) { object.SetScale(lossyScale); }
void SetSizeWithCurrentAnchors(CanvasRect& rectangle, Vec2 size) {
  rectangle.SetSize(Axis::X, size.x);
  rectangle.SetSize(Axis::Y, size.y);
}

Bounds GetCompositeRendererBounds(const SceneObject& object, bool includeChildren, Inactive inactive) {
  const auto renderers = includeChildren ? object.GetAllBelow<Renderer>(inactive) : object.GetComponents<Renderer>();
  if (renderers.empty()) return {};
  // Starting from the first box keeps the origin out: a quad from x 10 to 12 gives 10 to 12, not 0
  // to 12.
  Bounds all = renderers.front()->WorldBounds();
  for (const Ref<Renderer>& renderer : renderers) all.Include(renderer->WorldBounds());
  return all;
}

void SimulateEventSystemDragAndDrop(Ref<SceneObject> object, bool isSeen) {
  // A null object throws even while there is no event system.
  if (!object) throw NullArgumentError("self");
  if (!EventSystem::Current()) return;
  const auto event = std::make_shared<PointerEvent>();
  event->Dragged = object;
  event->Dragging = isSeen;
  if (object) Send<IBeginDrag>(object, event);  // each handler may end the object
  if (object) Send<IDrag>(object, event);
  if (object) Send<IEndDrag>(object, event);
}
