/*
 * Moves values towards a goal step by step, with all memory between steps in the caller's value
 * and velocity. SmoothDamp solves a damped spring exactly and then limits its speed,
 * SmoothDampAngle feeds it an unwrapped goal, and SpringStep takes implicit steps.
 */
#include "animation/smoothing.h"

#include <cmath>
#include <numbers>

namespace {
float LengthOf(float value) { return std::abs(value); }
template <class V>
float LengthOf(V value) {
  return glm::length(value);
}
}  // namespace

template <class T>
T SmoothDamp(T current, std::type_identity_t<T> goal, T& velocity, float smoothTime, float seconds, float maxSpeed) {
  if (!(seconds > 0)) return current;
  if (!(smoothTime > 0) && maxSpeed == Unlimited) {
    velocity = T(0);
    return goal;
  }
  // The exact way of a critically damped spring.
  const float pull = 2 / std::max(smoothTime, 1e-4f), left = std::exp(-pull * seconds);
  const T away = current - goal, drift = velocity + pull * away;
  T next = goal + (away + drift * seconds) * left;
  velocity = (velocity - pull * drift * seconds) * left;
  const T way = next - current;
  // Too long a way is cut and the velocity with it: at a top speed of 2 and 0.1 seconds, a way of
  // 0.5 becomes 0.2.
  if (const float length = LengthOf(way), longest = maxSpeed * seconds; length > longest) {
    next = current + way * (longest / length);
    velocity = way * (maxSpeed / length);
  }
  return next;
}
template float SmoothDamp(float, float, float&, float, float, float);
template Vec2 SmoothDamp(Vec2, Vec2, Vec2&, float, float, float);
template Vec3 SmoothDamp(Vec3, Vec3, Vec3&, float, float, float);

float SmoothDampAngle(float current, float goal, float& velocity, float smoothTime, float seconds, float maxSpeed) {
  // The goal is moved next to `current`: from 350 to 10 it becomes 370, so the result may leave 0
  // to 360.
  return SmoothDamp(current, current + AngleFromTo(current, goal), velocity, smoothTime, seconds, maxSpeed);
}

template <class T>
void SpringStep(T& value, T& velocity, std::type_identity_t<T> goal, float hertz, float damping, float seconds) {
  // Force and drag are taken at the end of the step, so that long steps do not make the spring
  // swing ever wider.
  const float pull = 2 * std::numbers::pi_v<float> * hertz, squared = pull * pull;
  const float drag = 1 + 2 * seconds * damping * pull, all = drag + seconds * seconds * squared;
  const T from = value;
  value = (drag * from + seconds * velocity + seconds * seconds * squared * goal) / all;
  velocity = (velocity + seconds * squared * (goal - from)) / all;
}
template void SpringStep(float&, float&, float, float, float, float);
template void SpringStep(Vec2&, Vec2&, Vec2, float, float, float);
template void SpringStep(Vec3&, Vec3&, Vec3, float, float, float);

float AngleFromTo(float from, float to) {
  // Half a turn is told as +180, whichever way it came out.
  const float turn = std::remainder(to - from, 360.0f);
  return turn == -180 ? 180 : turn;
}
