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
// The next state is entered within CharacterRootState::Exit(). One that lasts as long as a clip is an ActingState.
#include <functional>

#include "game/core/time/state_machine.h"
#include "game/stage_characters/character_animator_events.h"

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
  void Exit() override;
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
  Ref<Animator> Body() const;
  float Landed() const;  // 0 in the air, 1 once it stands firmly; between them its knees give
  void ResetDragAndDropAnimatorTriggers();

  // Until its exit: what the doll's own animation tells. False: the data have no such event.
  //   Hear(&CharacterAnimatorEvents::SneezeReachesNose, [this] { BlowAway(); });
  template <class Told, class F>
  bool Hear(Handle<Told> CharacterAnimatorEvents::*event, F act) {
    const Handle<CharacterAnimatorEvents> all = Events();
    const Handle<Told> heard = all ? (*all).*event : Handle<Told>();
    if (!heard) return false;
    heard->Invoked.Add(this, [this, act](const auto& told) {
      if (IsOwnBody(told.Animator)) act();
    });
    _heard.push_back([this, heard] { heard->Invoked.RemoveAll(this); });
    return true;
  }
  void StopHearing();

 private:
  Handle<CharacterAnimatorEvents> Events() const;
  bool IsOwnBody(const Ref<Animator>& animator) const;

  std::string _name;
  Ref<CharacterHandler> _handler;
  std::vector<std::function<void()>> _heard;  // each ends one
};
