#pragma once
// Reactable events: something happens at a point of the room, and who is near may react: dolls look up when a cake
// falls.
//
//   struct CakeFell : IEventData {};                              // with whatever the others want to know
//   CakeFell event{{cake.Position()}};
//   ReactableEvents::SendEvent(event, 2.5f, {cake});              // all within 2.5 m but the cake itself
//
// It reaches the objects that bear the tag "ReactableEventReceiver" and have a part that is an IEventProcessor.
#include <vector>

#include "assets/asset.h"
#include "game/scene/tags/tag.h"
#include "object/maths.h"

class SceneObject;

struct IEventData {
  Vec3 EventPosition;  // in the world
  explicit IEventData(Vec3 position = {}) : EventPosition(position) {}
  virtual ~IEventData() = default;
};

class IEventProcessor {
 public:
  virtual ~IEventProcessor() = default;
  virtual bool IsRangeDependent() const = 0;  // false: it hears of what happens anywhere
  virtual void ProcessEvent(IEventData& event) = 0;
};

TAG_SET(ReactableEventTags, ReactableEventReceiver);

namespace ReactableEvents {
void SendEvent(IEventData& event, float radius, const std::vector<Ref<SceneObject>>& exceptions = {});
}

// One that data names. It sends itself, as far as its kind reaches.
class ScriptableReactableEvent : public Asset, public IEventData {
 public:
  virtual void SendEvent(Vec3 position, const std::vector<Ref<SceneObject>>& exceptions) = 0;
};
