/*
 * Hands an event to the processors of all tagged receivers, except the given ones and those that
 * mind the range and are too far away.
 */
#include "game/scene/triggers/reactable_events.h"

#include <algorithm>

#include "game/scene/tags/tagged_locator.h"
#include "object/type.h"

void ReactableEvents::SendEvent(IEventData& event, float radius, const std::vector<Ref<SceneObject>>& exceptions) {
  static const TaggedSceneObjectLocator s_locator;
  s_locator.ForEach(ReactableEventTags::ReactableEventReceiver, [&](Ref<SceneObject> receiver) {
    if (std::ranges::find(exceptions, receiver) != exceptions.end()) return;
    const Ref<IEventProcessor> processor = receiver->GetComponent<IEventProcessor>();
    if (!processor) return;
    const Vec3 way = receiver->Position() - event.EventPosition;
    // Both sides are squared, which saves a root. The border counts: at 2 m with a radius of 2 it
    // is 4 <= 4.
    if (!processor->IsRangeDependent() || glm::dot(way, way) <= radius * radius) processor->ProcessEvent(event);
  });
}

TYPE(ScriptableReactableEvent, "Vantor.VIX.Content.ReactableEvents.ScriptableReactableEvent") { type.Base<Asset>(); }
