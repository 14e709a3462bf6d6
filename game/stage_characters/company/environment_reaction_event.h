#pragma once
// EnvironmentReactionEvent: something happens in the room, and the dolls around it show what they think of it. A thing
// sends one that fits, from assets/dolls/reactions:
//
//   "ReactableEventTriggerBehaviour": { "ReactionEvent": "dolls/reactions/Bang" }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "ReactableEventTriggerBehaviour.SendEvent" }]
//
// CharacterReactions: who reacts draws its way from the event's pool, each a different one as long as there are enough.
#include <vector>

#include "game/scene/triggers/reactable_events.h"
#include "object/described.h"

namespace CharacterReactions {
enum class ReactionType { Approving, Hungry, SoCute, Surprised, Cheering, Shivering, Laughing };

void SetReactionPool(const std::vector<ReactionType>& pool);
bool IsReactionAvailable();        // the pool that was set last had one
ReactionType Get();                // the pool's first one once all are taken
void Release(ReactionType taken);  // whoever has shown it gives it back
}  // namespace CharacterReactions

class EnvironmentReactionEvent : public ScriptableReactableEvent {
  DESCRIBED;

 public:
  const std::string& CharacterAnimation() const { return _characterAnimation; }
  const std::string& CharacterState() const { return _characterState; }
  void SendEvent(Vec3 position, const std::vector<Ref<SceneObject>>& exceptions) override;

 private:
  std::string _characterAnimation = "React";  // the trigger that begins it
  std::string _characterState = "CharacterReactionState";
  float _radius = 2.5f;
  std::vector<CharacterReactions::ReactionType> _reactionTypePool;
};
