#pragma once
// The clocks of a run. All but RealTime stand still within a frame.
namespace Time {
float Delta();      // seconds since the last frame, scaled; inside a physics step, the step's length
float RawDelta();   // unscaled, and all of it after a return from the background
float Now();        // scaled seconds since the start
double ExactNow();  // the same, without rounding to float
double RealTime();  // read live; goes on while the device sleeps. In stepped runs it is the sum of the frame times
int Frame();        // 1 in the first frame

extern float Scale;  // 1
}  // namespace Time
