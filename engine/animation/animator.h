#pragma once
// Animator: plays the states of a controller on everything below its object.
//
//   animator->SetTrigger("Eat");                         // acts in the next step
//   animator->SetInt("EatingType", 1);
//   animator->Play("Base Layer.Dancing.Wave", 0, 0.5f);
//   animator->SetLayerWeight(animator->FindLayer("Right Hand"), 1);
//   animator->Advance(0);                                // now: poses, callbacks and rigs, inside the call
//
// States, parameters and layers are named by text or by hash. Unknown ones are ignored and read as 0, with one warning.
// Switched off it holds everything as it is. An inactive object sends it back to its start; values stay.
#include <memory>
#include <vector>

#include "animation/controller.h"
#include "animation/shown_poses.h"
#include "scene/component.h"
#include "scene/deactivation_listener.h"

class RigStack;
class StateBehaviour;

struct StateInfo {
  NameHash Name, Path, Tag;
  double Time = 0;              // in loops, going on and on
  float Length = 0, Speed = 1;  // seconds of a loop at speed 1; 0 without a clip
  bool Loops = false;
  bool Is(NameHash nameOrPath) const { return Name == nameOrPath || Path == nameOrPath; }
  explicit operator bool() const { return Path != NameHash(); }
};

class Animator : public Component, public IDeactivationListener {
 public:
  Animator();
  ~Animator() override;

  Handle<Controller> GetController() const { return _controller; }
  // One with the same graph goes on in the same states, with other clips. Another one begins anew; parameters of the
  // same name and kind keep their values.
  void SetController(Handle<Controller> controller);
  bool IsReady() const;  // it has one, and its object is active

  // A value reads back at once, and acts in the next step. A trigger waits until a transition has used it.
  void SetBool(NameHash name, bool value);
  void SetInt(NameHash name, int value);
  void SetFloat(NameHash name, float value);
  void SetTrigger(NameHash name);  // lost while the object is inactive
  void ResetTrigger(NameHash name);
  bool GetBool(NameHash name) const;
  int GetInt(NameHash name) const;
  float GetFloat(NameHash name) const;

  // In the next step; the last call wins. Layer -1: the first that has the state. `time` in loops.
  void Play(NameHash state, int layer = -1, float time = 0);
  void CrossFade(NameHash state, float seconds, int layer = -1, float time = 0);

  void Advance(float seconds);  // poses, callbacks and rigs, inside the call; also while it is switched off
  void StartPlayback();         // from now on frames advance it by nothing
  void StopPlayback();

  int LayerCount() const;
  int FindLayer(NameHash name) const;  // -1 if there is none; what is asked of it is ignored
  float LayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);  // the first is always 1
  StateInfo CurrentState(int layer) const;
  StateInfo NextState(int layer) const;  // empty unless a transition leads there

  // Objects of this animator's own, layer by layer, in authored order.
  template <class T>
  std::vector<Ref<T>> Behaviours() {
    std::vector<Ref<T>> found;
    for (const Ref<StateBehaviour>& behaviour : AllBehaviours())
      if (const Ref<T> wanted = behaviour.template As<T>()) found.push_back(wanted);
    return found;
  }

  bool KeepStateWhenInactive = false, LogWarnings = true;

 private:
  DESCRIBED;
  friend struct AnimationSteps;
  friend class AnimatorReports;
  friend class RigStack;
  struct Core;
  std::vector<Ref<StateBehaviour>> AllBehaviours();
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDeactivatedWhileOff() override;
  void OnDestroyed() override;

  int Known(NameHash parameter) const;  // -1, with a warning
  bool IsNewToWarnOf(NameHash name) const;
  void Warn(const char* what, NameHash name) const;
  void Give(NameHash state, int layer, float time, float fade);
  bool Prepare();  // false if there is nothing to play
  void Step(float seconds);
  void Show();
  void TellReports();
  void TellEvent(const ClipEvent& event);
  void TellMoved();
  void SolveRigs(float seconds);
  void PutAtRest(ShownPoses& shown);  // also looks for what has joined

  Handle<Controller> _controller;
  std::unique_ptr<Core> _core;
  bool _isHeld = false, _hasShown = false;  // in this frame, or since it was switched on
};
