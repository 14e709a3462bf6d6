#pragma once
// The animation step of a frame: everything advances and shows its pose; then all that has happened is told; then rigs
// and constraints correct the poses.
#include "animation/running_list.h"

class Animator;
class ClipPlayer;
class TimelinePlayer;
class RigStack;
class TransformConstraint;

struct AnimationSteps {
  static inline RunningList<Animator> Animators;
  static inline RunningList<ClipPlayer> ClipPlayers;
  static inline RunningList<TimelinePlayer> Timelines;
  static inline RunningList<RigStack> Rigs;
  static inline RunningList<TransformConstraint> Constraints;

  static void Play();
  static void SolveRigs();
  static void SolveConstraints();
  // What was switched on after the animation step would be drawn in its rest pose.
  static void ShowNewcomers();
  static void Forget();
};
