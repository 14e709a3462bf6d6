// ReactableEventTriggerBehaviour and AnchoringEventTriggerBehaviour: props that make the others react.
//
//   "ReactableEventTriggerBehaviour": { "ReactionEvent": "props/radio/LoudMusic" }
//   "wire": [{ "on": "StateToggle.StateChanged", "call": "ReactableEventTriggerBehaviour.SendEvent" }]
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/scene/triggers/reactable_events.h"
#include "object/type.h"
#include "scene/component.h"

// Where it happens: at the EventOrigin, or else where the component is. What a room that opens finds done is no news.
class EventTriggerBehaviour : public Component {
  DESCRIBED;

 protected:
  void Send(const std::vector<Ref<SceneObject>>& exceptions) {
    if (IsRoomLoading()) return;
    if (_reactionEvent) _reactionEvent->SendEvent((_eventOrigin ? *_eventOrigin : OwnObject()).Position(), exceptions);
  }

 private:
  Handle<ScriptableReactableEvent> _reactionEvent;
  Ref<SceneObject> _eventOrigin;
};

class ReactableEventTriggerBehaviour : public EventTriggerBehaviour {
  DESCRIBED;

 public:
  void SendEvent() { Send({_ignoredEventProcessor}); }

 private:
  Ref<SceneObject> _ignoredEventProcessor;
};

// For an anchor's events: whatever is put there or taken away does not react itself.
class AnchoringEventTriggerBehaviour : public EventTriggerBehaviour {
 public:
  void SendEvent(Ref<IAnchor>, Ref<IAttachment> attachment) {
    Send({attachment ? attachment->Root() : Ref<SceneObject>()});
  }
};

TYPE(EventTriggerBehaviour, "Vantor.VIX.Content.ReactableEvents.EventTriggerBehaviour") {
  type.Base<Component>();
  type.Field("ReactionEvent", &EventTriggerBehaviour::_reactionEvent);
  type.Field("EventOrigin", &EventTriggerBehaviour::_eventOrigin);
}
TYPE(ReactableEventTriggerBehaviour, "Vantor.VIX.Content.ReactableEvents.ReactableEventTriggerBehaviour") {
  type.Base<EventTriggerBehaviour>();
  type.Field("IgnoredEventProcessor", &ReactableEventTriggerBehaviour::_ignoredEventProcessor);
  type.Method("SendEvent", &ReactableEventTriggerBehaviour::SendEvent);
}
TYPE(AnchoringEventTriggerBehaviour, "Vantor.VIX.Content.ReactableEvents.AnchoringEventTriggerBehaviour") {
  type.Base<EventTriggerBehaviour>();
  type.Method("SendEvent", &AnchoringEventTriggerBehaviour::SendEvent);
}
