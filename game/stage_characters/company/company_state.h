#pragma once
// CompanyState: base of the states in which a doll turns to somebody or something. It turns, acts, turns back and is
// idle again. Whatever a finger wants of it meanwhile comes first.
//
//   class CharacterSneezedAtState : public CompanyState {
//    public:
//     void Enter() override {
//       CompanyState::Enter();
//       Play("BlessYou", &CharacterAnimatorEvents::BlessYouComplete);
//     }
//   };
//
// Its clips stand in assets/dolls/moves/company and end when the bool InCompany goes down. Each is there twice, blended
// by HandsFull: who holds something keeps its hands still.
#include "game/stage_characters/acting_state.h"

class CharacterReactionHandler;

class CompanyState : public ActingState {
 public:
  void Enter() override;
  void Exit() override;
  void OnClicked() override;
  void OnOffered() override;
  CharacterInteractions Allows() const override {
    return {.AnimateHeldItem = true, .HoldItems = true, .BeHovered = true};
  }

 protected:
  template <class Told>
  void Play(NameHash trigger, Handle<Told> CharacterAnimatorEvents::*end) {
    PrepareHands();
    Act(trigger, end, {.While = "InCompany"});
  }
  CharacterReactionHandler& Company() const;
  virtual bool IsTurning() const { return true; }
  std::string Next() override;  // once it has played all: back to the child

 private:
  void PrepareHands();
  void RestHands();
  bool _isGoingBack = false;
};
