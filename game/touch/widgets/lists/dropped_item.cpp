/*
 * Turns an entry's id into an object in the scene that fingers can move. DroppedItem asks the
 * ScrollItemAssetManager for the object, copies the shape of its collider to itself, hangs it
 * below its own object and hands its touch settings to a TransformableController. The manager
 * either copies a template found by its path or lets listeners of an event supply the object. If
 * nothing is supplied, the load returns false and the DroppedItem's own object is destroyed.
 */
#include "game/touch/widgets/lists/dropped_item.h"

#include "assets/template.h"
#include "audio/audio_clip.h"
#include "game/touch/widgets/lists/transformable_controller.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/collider_2d.h"

TYPE(ScrollItemAssetManager, "Vantor.UI.Scrollers.ScrollItemAssetManager") {
  type.Base<SubjectObserver>();
  type.Field("PrefabPath", &ScrollItemAssetManager::PrefabPath);
  type.Field("UseDefaultLoadDropItem", &ScrollItemAssetManager::UseDefaultLoadDropItem);
}
TYPE(DroppedItem, "Vantor.UI.Scrollers.Draggable.DroppedItem") {
  type.Base<Component>();
  type.Field("TouchPriority", &DroppedItem::TouchPriority);
  type.Field("SfxTouchBegin", &DroppedItem::SfxTouchBegin);
  type.Field("SfxTouchEnd", &DroppedItem::SfxTouchEnd);
}

Ref<SceneObject> ScrollItemAssetManager::LoadDropItem(const std::string& itemId) {
  Ref<SceneObject> made;
  if (!UseDefaultLoadDropItem) {
    // Listeners fill the reference. If none of them does, it stays none and the load counts as
    // failed.
    OnLoadedDropItem(itemId, made);
  } else if (!PrefabPath.empty()) {
    if (const auto prefab = Packaged::Find<Template>(PrefabPath + '/' + itemId)) made = Copy(prefab->Root());
  }
  return made;
}

bool DroppedItem::LoadDropItem(const std::string& itemId) {
  _itemId = itemId;
  // Asked before Instance(), which would make a manager on demand and so hide that the scene has
  // none.
  if (ScrollItemAssetManager::IsInstanceNull()) {
    Log::Error("There must be a ScrollItemAssetManager in the scene to support the scroll lists", this);
    return false;
  }
  const Ref<SceneObject> loaded = ScrollItemAssetManager::Instance().LoadDropItem(itemId);
  if (!loaded) {
    DestroyLater(OwnObject());
    return false;
  }
  // Measured before the object is hung below this one, so that its world bounds do not take on the
  // scale of the new parents.
  TakeOverCollider(*loaded);
  loaded->SetParent(OwnObject(), Keep::Local);
  loaded->SetLocalPosition({});
  // A controller that came with the loaded object is used again. The search goes downwards from
  // this object, so it has to follow SetParent.
  Ref<TransformableController> controller = GetBelow<TransformableController>();
  if (!controller) controller = OwnObject().AddComponent<TransformableController>();
  controller->SfxTouchBegin = SfxTouchBegin;
  controller->SfxTouchEnd = SfxTouchEnd;
  controller->TouchPriority = TouchPriority;
  controller->UpdateTouchHandlerProperties();
  return true;
}

bool DroppedItem::LoadDropItem(const std::string& itemId, const Parameters& parameters) {
  if (!LoadDropItem(itemId)) return false;
  LoadParameters(parameters);
  return true;
}

// The one it was copied from goes to sleep: else its object would get the finger first.
void DroppedItem::TakeOverCollider(const SceneObject& loaded) {
  // Comes before the general 2D case, which would reduce the outline to a box.
  if (const auto polygon = loaded.GetBelow<PolygonCollider2D>()) {
    PolygonCollider2D& own = OwnObject().AddComponent<PolygonCollider2D>();
    own.SetPoints(polygon->Points());
    own.SetOffset(polygon->Offset());
    return polygon->SetEnabled(false);
  }
  if (const auto flat = loaded.GetBelow<Collider2D>()) {
    const Ref<BoxCollider2D> box = flat.As<BoxCollider2D>();
    BoxCollider2D& own = OwnObject().AddComponent<BoxCollider2D>();
    // The new collider sits one level above the scale of the loaded object, so that scale is
    // multiplied in: a Size of (2, 1) at scale 3 becomes (6, 3). Shapes other than boxes are
    // replaced by their bounds.
    own.SetSize(box ? box->Size() * Vec2(loaded.LocalScale()) : Vec2(flat->WorldBounds().Size()));
    own.SetOffset(flat->Offset());
    return flat->SetEnabled(false);
  }
  if (const auto solid = loaded.GetBelow<Collider>()) {
    const Ref<BoxCollider> box = solid.As<BoxCollider>();
    BoxCollider& own = OwnObject().AddComponent<BoxCollider>();
    own.SetSize(box ? box->Size() * loaded.LocalScale() : solid->WorldBounds().Size());
    own.SetCenter(box ? box->Center() : solid->WorldBounds().Center - loaded.Position());
    return solid->SetEnabled(false);
  }
  Log::Error("DroppedItem has no Collider !", this);
}
