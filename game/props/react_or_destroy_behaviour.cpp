// ReactOrDestroyBehaviour: a tap makes a thing do something, or is its end; nobody knows which. What it leaves behind
// stands in its template, as an effect that passes.
//
//   "ReactOrDestroyBehaviour": { "DestructionObject": "effects/confetti", "ReactionEvent": "dolls/reactions/Bang" },
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "ReactOrDestroyBehaviour.OnTap" },
//            { "on": "ReactOrDestroyBehaviour.Destroyed", "call": "DestructionBehaviour.DestroyStack" }]
#include "assets/template.h"
#include "authored/authoring.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/triggers/reactable_events.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/random.h"
#include "object/type.h"
#include "scene/component.h"

class ReactOrDestroyBehaviour : public Component {
  DESCRIBED;

 public:
  void OnTap() {
    const bool isHeld = _attachment && _attachment->CurrentAnchor();
    if (Random::Unit() <= 1 - _destroyChance) {
      if (_canReactWhileAttached || !isHeld) _reacted();
      return;
    }
    if (isHeld && !_canBeDestroyedWhileAttached) return;
    const Vec3 place = OwnObject().Position();
    ShowPassingEffect(_destructionObject, place);
    if (_reactionEvent) _reactionEvent->SendEvent(place, {});
    _destroyed();
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_attachment, GetComponent<IAttachment>()); }

  Ref<IAttachment> _attachment;
  bool _canReactWhileAttached = true, _canBeDestroyedWhileAttached = true;
  float _destroyChance = 0.25f;
  Handle<Template> _destructionObject;
  Handle<ScriptableReactableEvent> _reactionEvent;
  Event<> _reacted, _destroyed;
};

TYPE(ReactOrDestroyBehaviour, "Vantor.VIX.Content.Balloon.ReactOrDestroyBehaviour") {
  type.Base<Component>();
  type.Field("Attachment", &ReactOrDestroyBehaviour::_attachment);
  type.Field("CanReactWhileAttached", &ReactOrDestroyBehaviour::_canReactWhileAttached);
  type.Field("CanbeDestroyedWhileAttached", &ReactOrDestroyBehaviour::_canBeDestroyedWhileAttached);
  type.Field("DestroyChance", &ReactOrDestroyBehaviour::_destroyChance);
  type.Field("DestructionObject", &ReactOrDestroyBehaviour::_destructionObject);
  type.Field("ReactionEvent", &ReactOrDestroyBehaviour::_reactionEvent);
  type.Event("Reacted", &ReactOrDestroyBehaviour::_reacted);
  type.Event("Destroyed", &ReactOrDestroyBehaviour::_destroyed);
  type.Method("OnTap", &ReactOrDestroyBehaviour::OnTap);
}
