#pragma once
// AnimatorBehaviour: base of what the game does at the states of an animator. It knows in which loop its state is.
//
//   Ref<AnimatorStateEventInvoker> steps = AnimatorBehaviour::Find<AnimatorStateEventInvoker>(*animator, "Steps");
//   steps->StateEntered.Add(this, &Doll::OnStep);
#include <string>
#include <string_view>

#include "animation/state_behaviour.h"
#include "game/core/services/event_asset.h"

class IAnimatorBehaviour {
 public:
  virtual ~IAnimatorBehaviour() = default;
  virtual const std::string& ID() const = 0;
  virtual int Iteration() const = 0;  // the loop of its state, from 0
};

struct AnimatorStateEventArgs {
  Ref<::Animator> Animator;
  int LayerIndex = 0;
  ::StateInfo StateInfo;
};
struct AnimatorStateMachineEventArgs {
  Ref<::Animator> Animator;
  NameHash StateMachinePathHash;
};
using AnimatorStateEvent = Event<IAnimatorBehaviour&, const AnimatorStateEventArgs&>;
using AnimatorStateMachineEvent = Event<IAnimatorBehaviour&, const AnimatorStateMachineEventArgs&>;

class AnimatorBehaviour : public StateBehaviour, public IAnimatorBehaviour {
  DESCRIBED;

 public:
  AnimatorStateEvent Looped;

  const std::string& ID() const override { return _id; }
  int Iteration() const override { return _iteration; }

  // The first of that type and ID, in any letter case; empty if there is none.
  template <class T>
  static Ref<T> Find(Animator& animator, std::string_view id) {
    for (const Ref<T>& behaviour : animator.Behaviours<T>())
      if (IsSameID(behaviour->ID(), id)) return behaviour;
    return {};
  }

  void OnEntered(Animator& animator, const StateInfo& state, int layer) override;
  void OnUpdated(Animator& animator, const StateInfo& state, int layer) override;

 protected:
  virtual void OnLooped(const AnimatorStateEventArgs& arguments) { Looped(*this, arguments); }

 private:
  static bool IsSameID(std::string_view a, std::string_view b);
  std::string _id;
  int _iteration = 0;
  double _previousTime = 0;  // of the loop, 0 to 1
};

// Events that objects of different scenes share.
class ScriptableAnimatorStateEvent : public ScriptableEvent<AnimatorStateEventArgs> {};
class ScriptableAnimatorStateMachineEvent : public ScriptableEvent<AnimatorStateMachineEventArgs> {};
