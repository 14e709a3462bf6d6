#pragma once
// CharacterRootState: base of all states of a doll. Whoever writes a new one derives it and describes it; each doll
// then has it, by the name of its class. Whatever is special about it, the doll asks the state itself.
//
//   class CharacterSneezeState : public CharacterRootState {
//    public:
//     void Enter() override { CharacterRootState::Enter(), Animators()->SetTrigger("Sneeze"); }
//     CharacterInteractions Allows() const override { return {.BeHovered = true}; }
//   };
//   TYPE(CharacterSneezeState, "Vantor.VIX.Characters.Controller.States.CharacterSneezeState") {}
//
//   handler->ChangeState("CharacterSneezeState");
#include "game/core/time/state_machine.h"

class AnimatorHandler;
class CharacterHandler;

// What a child may do with a doll in a state.
struct CharacterInteractions {
  bool AnimateHeldItem = false;  // a thing in its hands may be held in a way of its own
  bool HoldItems = false;        // it takes things
  bool BeHovered = false;        // it answers to what is held over it
  bool PreviewReach = false;     // it reaches out for that
};

class CharacterRootState : public State {
 public:
  CharacterRootState() : State({}) {}
  const std::string& Name() const override { return _name; }
  std::string Update() override { return State::Update(), _name; }
  void Join(CharacterHandler& handler, std::string_view name);  // told once, before all else

  virtual CharacterInteractions Allows() const = 0;
  virtual bool IsFor(const CharacterHandler&) const { return true; }  // else this doll does not have it
  // Whether a doll that appears begins in it, although `askedState` was asked for (empty: none was). The highest wins.
  virtual int ClaimStart(const std::string& askedState) { return 0; }
  virtual void OnClicked() {}

 protected:
  CharacterHandler& Handler() const { return *_handler; }
  Ref<AnimatorHandler> Animators() const;
  void ResetDragAndDropAnimatorTriggers();

 private:
  std::string _name;
  Ref<CharacterHandler> _handler;
};
