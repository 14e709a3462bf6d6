/*
 * Takes things out of the room, singly or with what is attached to them. The stack calls first ask
 * the zone, then take attachments off their anchors and recurse, so that each thing ends in
 * HandleDestruction. That raises ObjectDestroyed and then destroys the placeholder or, where there
 * is none, the object itself. Marks are kept by instance ID and go when the object is destroyed or
 * put to a zone. The initializer hands the one service to CoreServices.
 */
#include "game/scene/destruction/destruction_service.h"

#include <ranges>

#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/proxy_asset_sync.h"
#include "game/scene/things.h"
#include "object/log.h"
#include "object/type.h"

void DestructionService::MarkObjectToBeDestroyed(const SceneObject& object) {
  _objectsMarkedToBeDestroyed.insert(object.InstanceId());
}
bool DestructionService::IsSceneObjectMarkedToBeDestroyed(const SceneObject& object) const {
  return _objectsMarkedToBeDestroyed.contains(object.InstanceId());
}

void DestructionService::HandleDestruction(SceneObject& object, bool preserveData, Ref<IDestructionZone> zone) {
  constexpr float Invisible = 0.001f;
  // The mark goes before the event, so listeners of ObjectDestroyed no longer find the object
  // marked.
  _objectsMarkedToBeDestroyed.erase(object.InstanceId());
  // Held as a reference because a listener of ObjectDestroyed may destroy the object; it is tested
  // again before DestroyLater.
  const Ref<SceneObject> target = object;
  const Ref<ObjectProxy> proxy = PlaceholderOf(object);
  if (proxy && preserveData) proxy->SaveData();  // before it shrinks
  object.SetLocalScale(Vec3(Invisible));
  ObjectDestroyed(object, zone);
  if (proxy) {
    // Has to come before Destroy, which disposes of an unloaded placeholder at once.
    if (!preserveData) proxy->DeleteData();
    proxy->Destroy();
  } else if (target) {
    Log::Error("Destroying object " + target->Name() + " directly, revisit flow", target);
    DestroyLater(target);
  }
}

// What a zone refuses is dropped as if a finger had let it go there.
bool DestructionService::Refuses(Ref<IDestructionZone> zone, SceneObject& object) {
  _objectsMarkedToBeDestroyed.erase(object.InstanceId());
  if (!zone || zone->IsDestructible(object)) return false;
  SimulateEventSystemDragAndDrop(object);
  return true;
}

// The zone is asked anew for each thing in the stack. If it takes the plate but refuses the cake,
// the cake has already left its anchor and is dropped alone, while the plate goes.
void DestructionService::HandleStackDestruction(SceneObject& root, Ref<IDestructionZone> zone) {
  if (Refuses(zone, root)) return;
  const Ref<SceneObject> bottom = root;
  if (const Ref<CompositeObject> composite = root.GetComponent<CompositeObject>()) {
    for (const Ref<IAnchor>& anchor : composite->GetCachedComponents<IAnchor>()) {
      // A copy, as the loop takes attachments off this anchor while it runs.
      const std::vector<Ref<IAttachment>> attachments =
          anchor ? anchor->Attachments() : std::vector<Ref<IAttachment>>();
      for (const Ref<IAttachment>& attachment : attachments | std::views::reverse) {
        if (!attachment || !anchor) continue;
        const Ref<SceneObject> attached = attachment->Root();
        anchor->RemoveAttachment(*attachment);
        if (attached) HandleStackDestruction(*attached, zone);
      }
    }
  }
  // The recursion raises events for the things above, and one of their listeners may have removed
  // this one already.
  if (bottom) HandleDestruction(*bottom, false, zone);
}

void DestructionService::HandleTaggedBottomStackDestruction(SceneObject& root, const Tag& bottomAnchorTag,
                                                            Ref<IDestructionZone> zone) {
  if (Refuses(zone, root)) return;
  // What is no composite goes alone, without a look at what it stands on.
  if (!root.GetComponent<CompositeObject>()) return HandleDestruction(root, false, zone);
  Ref<SceneObject> bottom = root;
  // Stops at the first support without the tag. For a cake on a tagged plate on an untagged table,
  // bottom ends as the plate.
  for (Ref<SceneObject> below = SupportOf(root); below && HasTag(*below, bottomAnchorTag); below = SupportOf(*below))
    bottom = below;
  TakeOffThing(*bottom);
  HandleStackDestruction(*bottom, zone);
}

void DestructionInitializer::InitializeModule() {
  CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
  OnSuccess();
}
bool DestructionInitializer::IsModuleInitialized() const { return bool(CoreServices::Get<IDestructionService>()); }

TYPE(DestructionInitializer, "Vantor.VIX.Destruction.DestructionInitializer") { type.Base<ModuleInitializer<>>(); }
