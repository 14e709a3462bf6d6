#pragma once
// AlchemyCombinationService: where things are taken and given. Whoever cooks, cuts, fills or mixes hands over here what
// goes in; what becomes of it takes its place. Stands in the room.
//
//   const auto kitchen = CoreServices::Get<AlchemyCombinationService>();
//   if (kitchen) kitchen->HandleOperation(std::move(recipe));
//
// Nothing is lost on the way. What a recipe takes stays where it is, out of reach, and is saved as it was, until the
// result stands there. Then the two change places within one frame, and so within one commit. If no result comes, what
// went in is free again.
#include <memory>
#include <vector>

#include "game/alchemy/recipes/combination_operation.h"
#include "game/scene/tags/tag_comparison.h"
#include "scene/component.h"

class ScriptableReactableEvent;

// A game event: a recipe begins. Its operation tells how it goes on.
struct AlchemyGameEvent {
  Ref<CombinationOperation> Operation;
};

// Part of a result that comes a little later than the result itself: the slices on a plate. Until it is complete, what
// they were cut from stays, and none of it is saved.
class IGradualResult {
 public:
  virtual ~IGradualResult() = default;
  virtual bool IsComplete() const = 0;
  virtual bool IsThere() const { return true; }  // false once it is complete: nothing of it could be loaded
  virtual void JoinRoom() {}                     // what it was made of is about to go
  virtual void PutDown() {}                      // whatever of it nobody has attached finds its place
};

// What is sent from a result that was made of certain things.
struct TaggedScriptableReactableEvent {
  Handle<ScriptableReactableEvent> Event;
  ::TagComparison TagComparison;
};

class AlchemyCombinationService : public Component {
  DESCRIBED;

 public:
  static constexpr const char* StageLayerID = "Props";

  struct Manner {
    // What the input stands on takes part in no recipe until the result stands there: a knife cuts one thing at a time.
    bool BlocksDownwards = false;
    // What lies on the input stays there until that goes. Then it is in the air, and the result stays where it
    // appeared: who cuts a tower of cakes puts all of it together when the last recipe has completed.
    bool KeepsStack = false;
  };
  void HandleOperation(std::unique_ptr<CombinationOperation> operation, Manner manner);
  void HandleOperation(std::unique_ptr<CombinationOperation> operation) { HandleOperation(std::move(operation), {}); }
  // Several as one: all their results take the places of what they are made of in the same frame. One that fails does
  // not keep back the others.
  void HandleOperations(std::vector<std::unique_ptr<CombinationOperation>> operations, Manner manner);

  // Used up at once and without a recipe, as by a filling. What lies on it is put down.
  void Consume(SceneObject& thing);

  AlchemyCombinationService();
  ~AlchemyCombinationService() override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Run;
  Routine Carry(Run& run);
  Routine Play(Handle<CombinationSequenceAsset> sequence, CombinationOperation& operation);
  Routine Make(Run& run);
  void Exchange(const std::shared_ptr<int>& deed);
  void Give(Run& run);
  static void GiveBack(Run& run);
  void React(const Run& run) const;

  std::vector<TaggedScriptableReactableEvent> _reactionEvents;  // the first that fits is sent
  std::vector<std::unique_ptr<Run>> _runs;
};
