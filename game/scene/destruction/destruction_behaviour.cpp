// DestructionBehaviour: lets data take a thing out of the room.
//
//   "wire": [{ "on": "CooldownEvent.CooldownEnded", "call": "DestructionBehaviour.DestroyStack" }]
#include "authored/authoring.h"
#include "game/core/services/core_services.h"
#include "game/scene/destruction/destruction_service.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/component.h"

// The service is looked up on each call instead of being held, so DestroyRoot and the stack
// methods do nothing while there is no service or once the root is gone.
class DestructionBehaviour : public Component {
  DESCRIBED;

 public:
  // Goes past the service: ObjectDestroyed is not raised and no record is touched, so this suits
  // only a root that has no placeholder.
  void DestroyNonProxyRoot() { DestroyLater(_root); }  // what the room does not keep
  void DestroyRoot();
  void DestroyStack();
  void DestroyStackFromTaggedBottom(const std::string& tag);

 private:
  void Author(Authoring& authoring) { authoring.Default(_root, Ref(OwnObject())); }
  Ref<SceneObject> _root;
};

void DestructionBehaviour::DestroyRoot() {
  const Ref<IDestructionService> service = CoreServices::Get<IDestructionService>();
  // False for preserveData: the root's record is deleted with it, so it does not come back on the
  // next visit.
  if (service && _root) service->HandleDestruction(*_root, false);
}

void DestructionBehaviour::DestroyStack() {
  const Ref<IDestructionService> service = CoreServices::Get<IDestructionService>();
  if (service && _root) service->HandleStackDestruction(*_root);
}

void DestructionBehaviour::DestroyStackFromTaggedBottom(const std::string& tag) {
  // An empty tag becomes Tag::None and counts as known, so only a name that is given but not found
  // leads to the error below.
  const std::optional<Tag> known = tag.empty() ? Tag::None : Tag::TryGetValue(tag);
  if (!known) {
    Log::Error("Could not cast " + tag + " into a valid Tag. Defaulting to basic stack destruction", this);
    // The wire still takes something away: the stack from _root upwards goes, without the search
    // for a lower thing.
    return DestroyStack();
  }
  const Ref<IDestructionService> service = CoreServices::Get<IDestructionService>();
  if (service && _root) service->HandleTaggedBottomStackDestruction(*_root, *known);
}

TYPE(DestructionBehaviour, "Vantor.VIX.Destruction.DestructionBehaviour") {
  type.Base<Component>();
  type.Field("Root", &DestructionBehaviour::_root);
  type.Method("DestroyNonProxyRoot", &DestructionBehaviour::DestroyNonProxyRoot);
  type.Method("DestroyRoot", &DestructionBehaviour::DestroyRoot);
  type.Method("DestroyStack", &DestructionBehaviour::DestroyStack);
  type.Method("DestroyStackFromTaggedBottom", &DestructionBehaviour::DestroyStackFromTaggedBottom);
  type.Authoring(&DestructionBehaviour::Author);
}
