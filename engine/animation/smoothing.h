#pragma once
// Following a goal smoothly. `velocity` belongs to the caller and is kept from step to step.
//
//   _position = SmoothDamp(_position, _goal, _velocity, 0.1f, Time::Delta());
//
// Float, Vec2 and Vec3. However the time is cut into steps, the way is the same.
#include "object/maths.h"

// Comes near within about `smoothTime` seconds and never passes the goal when it starts at rest. A time of 0 lands on
// it.
template <class T>
T SmoothDamp(T current, std::type_identity_t<T> goal, T& velocity, float smoothTime, float seconds,
             float maxSpeed = Unlimited);
float SmoothDampAngle(float current, float goal, float& velocity, float smoothTime, float seconds,
                      float maxSpeed = Unlimited);  // degrees, the short way

// A spring that swings `hertz` times a second; with a damping of 1 it does not pass the goal.
template <class T>
void SpringStep(T& value, T& velocity, std::type_identity_t<T> goal, float hertz, float damping, float seconds);

// What must be added to `from` to reach the direction `to`, between -180 and 180 degrees.
float AngleFromTo(float from, float to);
