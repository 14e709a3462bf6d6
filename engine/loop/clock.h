#pragma once
// How the frame loop drives what loop/time.h tells.
namespace Clock {
void Reset();
void BeginFrame(float raw, float counted);  // counted: the part of it that scaled time takes notice of
void BeginPhysicsStep(float seconds);
void EndPhysicsStep();
}  // namespace Clock
