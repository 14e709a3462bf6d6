#pragma once
// CharacterRootState: base of all states of a doll. Whoever writes a new one derives it and describes it; each doll
// then has it, by the name of its class. Whatever is special about it, the doll asks the state itself.
//
//   class CharacterSneezeState : public CharacterRootState {
//    public:
//     void Enter() override;                               // CharacterRootState::Enter() first
//     CharacterInteractions Allows() const override { return {.BeHovered = true}; }
//   };
//   TYPE(CharacterSneezeState, "Vantor.VIX.Characters.Controller.States.CharacterSneezeState") {}
//
//   handler->ChangeState("CharacterSneezeState");
//
// The next state is entered within CharacterRootState::Exit().
#include "game/core/time/state_machine.h"

class Animator;
class AnimatorHandler;
class CharacterHandler;
class RigHandler;

// What a child may do with a doll in a state.
struct CharacterInteractions {
  bool AnimateHeldItem = false;  // what it holds may be held in a way of its own
  bool HoldItems = false;        // it takes things
  bool BeHovered = false;        // it answers to what is held over it
  bool PreviewReach = false;     // it reaches out for that
};

class CharacterRootState : public State {
 public:
  CharacterRootState() : State({}) {}
  const std::string& Name() const override { return _name; }
  std::string Update() override { return State::Update(), _name; }
  void Join(CharacterHandler& handler, std::string name);  // before all else

  virtual CharacterInteractions Allows() const = 0;
  virtual bool IsFor(const CharacterHandler&) const { return true; }  // else this doll does not have it
  // How strongly it wants to be the first one; 0: not at all. `asked` is the state that was asked for, or empty.
  virtual int ClaimStart(const std::string& asked) { return 0; }
  virtual void OnClicked() {}
  virtual void OnOffered() {}  // in each frame in which a child holds out to it what it would take

 protected:
  CharacterHandler& Handler() const { return *_handler; }
  Ref<AnimatorHandler> Animators() const;
  Ref<RigHandler> Rig() const;
  // Animators report to all dolls, also to one that has been destroyed in this frame.
  bool IsOwnBody(const Ref<Animator>& animator) const;
  void ResetDragAndDropAnimatorTriggers();

 private:
  std::string _name;
  Ref<CharacterHandler> _handler;
};
