#pragma once
// ActingState: base of the states in which a doll does something until its clip is over: it yawns, eats, shows itself.
//
//   class CharacterSneezeState : public ActingState {
//    public:
//     void Enter() override {
//       ActingState::Enter();
//       Act("Sneeze", &CharacterAnimatorEvents::SneezeComplete, {.Interrupt = "InterruptReaction"});
//     }
//     CharacterInteractions Allows() const override { return {.BeHovered = true}; }
//   };
//
// Nobody waits for ever: a second after its clip should have ended it is over as well, and without that event in data
// at once. A trigger that no transition has used by then is taken back.
#include <vector>

#include "game/stage_characters/character_root_state.h"

class ActingState : public CharacterRootState {
 public:
  std::string Update() override;
  void Exit() override;  // after what the state itself ends

 protected:
  // How the clip ends when the doll is called away.
  struct Ending {
    NameHash Interrupt;  // this trigger is set
    NameHash While;      // this bool, up as long as the doll acts, goes down
  };
  // Until that event comes. Again in the same state: the next clip; what the state hears, it is told anew.
  template <class Told>
  void Act(NameHash trigger, Handle<Told> CharacterAnimatorEvents::*end, Ending ending = {}) {
    StopHearing();
    Begin(trigger, ending, Hear(end, [this] { OnEnd(); }));
  }
  void Stop();  // its clip ends early, if it has a bool of its own
  bool IsActing() const { return _isActing && _left > 0; }
  // Once it is over, or if it has not acted at all: where the doll goes. Its own name: not yet, and it is asked again.
  virtual std::string Next() { return "CharacterIdleState"; }

 private:
  void Begin(NameHash trigger, Ending ending, bool isHeard);
  void OnEnd();
  void CountDown();
  void TakeBack();

  NameHash _trigger;
  Ending _ending;
  bool _isActing = false, _hasBegun = false;
  float _left = 0;                 // seconds; as long as it plays something, there is more to come
  std::vector<NameHash> _playing;  // on each layer of its body
};
