/*
 * Drives the animators, clip players, timelines, rig stacks and transform constraints of a frame
 * from the running lists that hold them. Static entries hook the methods into the engine's phases:
 * Play, SolveRigs and SolveConstraints belong to the animation phase, ShowNewcomers to the phase
 * after the late updates. Play first steps everything and then lets it tell, so a callback finds
 * the poses of all three kinds already advanced. Forget empties the lists.
 */
#include "animation/animation_steps.h"

#include <algorithm>

#include "animation/animator.h"
#include "animation/clip_player.h"
#include "animation/rig.h"
#include "animation/timeline.h"
#include "animation/transform_constraints.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"

namespace {
struct NewcomersEntry {};
const EngineEntry s_play(typeid(Phases::Animation), EngineOrder::Animators, typeid(Animator), &AnimationSteps::Play);
const EngineEntry s_rigs(typeid(Phases::Animation), EngineOrder::Rigs, typeid(RigStack), &AnimationSteps::SolveRigs);
const EngineEntry s_constraints(typeid(Phases::Animation), EngineOrder::TransformConstraints,
                                typeid(TransformConstraint), &AnimationSteps::SolveConstraints);
const EngineEntry s_newcomers(typeid(Phases::PostLateUpdate), EngineOrder::Newcomers, typeid(NewcomersEntry),
                              &AnimationSteps::ShowNewcomers);
const EnginePart s_animationStepsPart(PartOrder::Animation, nullptr, &AnimationSteps::Forget);

// Notes each member before stepping it, so that one which its own step takes off the list is still
// told afterwards. The Ref lets TellAll pass over members that have been destroyed meanwhile.
template <class T, class Step>
void StepAll(RunningList<T>& running, std::vector<Ref<T>>& stepped, Step step) {
  stepped.clear();
  running.ForEach([&](T& member) {
    stepped.push_back(member);
    step(member);
  });
}

template <class T>
void TellAll(const std::vector<Ref<T>>& stepped, void (T::*tell)()) {
  for (const Ref<T>& member : stepped)
    if (member) Guarded(member, [&] { ((*member).*tell)(); });
}
}  // namespace

void AnimationSteps::Play() {
  // They tell what has happened also when their own clip has switched them off. The lists keep their memory.
  static std::vector<Ref<Animator>> s_animators;
  static std::vector<Ref<ClipPlayer>> s_players;
  static std::vector<Ref<TimelinePlayer>> s_timelines;
  const float seconds = Time::Delta();
  StepAll(Animators, s_animators, [&](Animator& animator) { animator.Step(animator._isHeld ? 0 : seconds); });
  StepAll(ClipPlayers, s_players, [&](ClipPlayer& player) { player.Step(seconds); });
  StepAll(Timelines, s_timelines, [&](TimelinePlayer& player) { player.Step(seconds); });

  TellAll(s_animators, &Animator::TellReports);
  TellAll(s_players, &ClipPlayer::TellEvents);
  TellAll(s_timelines, &TimelinePlayer::TellEvents);
  // This goes over the running list and not over the noted animators: one that a callback above
  // has switched off hears no more of it.
  Animators.ForEach([](Animator& animator) { animator.TellMoved(); });
  TellAll(s_timelines, &TimelinePlayer::TellEnd);
}

void AnimationSteps::SolveRigs() {
  Rigs.ForEach([](RigStack& stack) {
    if (const Ref<Animator> animator = stack.GetComponent<Animator>()) {
      // An animator beside the stack has the rigs in its hands: if it is switched off, they are
      // not solved here at all, and if it is held, they are solved with no time passing.
      if (animator->IsEnabled()) animator->SolveRigs(animator->_isHeld ? 0 : Time::Delta());
      return;
    }
    stack.Rest();
    stack.Solve(Time::Delta());
  });
}

// Parents first: the order in which they were switched on says little about that.
void AnimationSteps::SolveConstraints() {
  struct Placed {
    int Depth;
    size_t Index;
    Ref<TransformConstraint> Constraint;
  };
  static std::vector<Placed> s_all;  // keeps its memory
  s_all.clear();
  Constraints.ForEach([](TransformConstraint& constraint) {
    int depth = 0;
    for (Ref<SceneObject> above = constraint.OwnObject().Parent(); above; above = above->Parent()) ++depth;
    s_all.push_back({depth, s_all.size(), constraint});
  });
  // Index settles equal depths, because std::sort is not stable. Constraints visited at depths 2,
  // 0, 1 and 2 run as second, third, first, fourth.
  std::sort(s_all.begin(), s_all.end(), [](const Placed& a, const Placed& b) {
    return a.Depth != b.Depth ? a.Depth < b.Depth : a.Index < b.Index;
  });
  for (const Placed& one : s_all)
    if (one.Constraint) Guarded(one.Constraint, [&] { one.Constraint->Run(); });
}

void AnimationSteps::ShowNewcomers() {
  Animators.ForEach([](Animator& animator) {
    if (!animator._hasShown) animator.Advance(0);
  });
  ClipPlayers.ForEach([](ClipPlayer& player) {
    if (!player._hasBegun) player.Step(0);
  });
}

void AnimationSteps::Forget() {
  Animators.Clear();
  ClipPlayers.Clear();
  Timelines.Clear();
  Rigs.Clear();
  Constraints.Clear();
}
