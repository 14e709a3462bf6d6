#pragma once
// ClothingDesigner: leads through the steps of the designer, forwards and back, in the order in which they were added.
//
//   machine.Add(std::make_shared<ColorsState>(context));
//   machine.Add(std::make_shared<PatternsState>(context));
//   ClothingDesigner designer(machine);
//   designer.SetState(ClothingDesignerSteps::Colors);
//   designer.TryGoToNextState();       // the patterns come once the tray of colours has gone
//
// Before the first step and behind the last one stands an ExitState. Whoever steps on it leaves the screen.
#include <functional>

#include "game/core/time/state_machine.h"
#include "game/designer/context.h"

struct ClothingDesignerSteps {
  static constexpr const char *Entrance = "EntranceState", *Characters = "CharactersState",
                              *Templates = "TemplatesState", *Colors = "ColorsState", *Patterns = "PatternsState",
                              *Decals = "DecalsState", *Payoff = "PayoffState", *Inventory = "InventoryState",
                              *Exit = "ExitState";
};

// A step. Its exit ends when it calls the base's, perhaps later: until then the next one waits.
class ClothingDesignerState : public State {
 public:
  // Each doll here holds its arms a little away from its body, for fingers to reach its sides.
  static constexpr int ClothingDesignerAdditiveLayerIndex = 10;
  static constexpr float ClothingDesignerAdditiveLayerTargerWeight = 0.75f;
  // How dolls get dressed here: an AppearanceEditorData.
  static constexpr const char* AppearanceEditorDataGuid = "6e75e3e1fd58a4565bb85467a4fc21ea";

  ClothingDesignerState(const char* name, ClothingDesignerContext& context) : State(name), Context(context) {}

  ClothingDesignerContext& Context;
  bool IsRevertRequested = false;            // it is being left backwards, and must take its work back
  Ref<ClothingDesignerState> NextState;      // where it is being left to, in either direction
  Ref<ClothingDesignerState> PreviousState;  // where it was entered from

  void Enter() override;
  void Exit() override;

 protected:
  static void HoldArmsAway(const ICharacterInstance& character);
};

class ExitState : public ClothingDesignerState {
 public:
  ExitState(const char* name, ClothingDesignerContext& context, std::function<void()> action)
      : ClothingDesignerState(name, context), _action(std::move(action)) {}
  void Enter() override;

 private:
  std::function<void()> _action;
};

class ClothingDesigner {
 public:
  explicit ClothingDesigner(StateMachine& machine) : _machine(machine) {}

  std::string CurrentStateName() const;  // a step that is still leaving is the current one
  void SetState(std::string_view name) { _machine.SetState(name); }
  bool TryGoToNextState() { return Move(1); }  // false: there is none
  bool TryGoToPreviousState() { return Move(-1); }

 private:
  bool Move(int by);
  StateMachine& _machine;
};
