#include "loop/time.h"

#include <ctime>

#include "loop/clock.h"
#include "loop/session.h"

namespace {
struct Clocks {
  double Now = 0, Raw = 0;
  float Delta = 0, RawDelta = 0, StepDelta = 0;
  int Frame = 0;
} s_clocks;

double SystemSeconds() {
  timespec time;
  clock_gettime(CLOCK_BOOTTIME, &time);
  return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}
double s_start = SystemSeconds();
}  // namespace

namespace Time {
float Scale = 1;

float Delta() { return s_clocks.StepDelta > 0 ? s_clocks.StepDelta : s_clocks.Delta; }
float RawDelta() { return s_clocks.RawDelta; }
float Now() { return float(s_clocks.Now); }
double ExactNow() { return s_clocks.Now; }
int Frame() { return s_clocks.Frame; }
double RealTime() { return Session::IsStepped() ? s_clocks.Raw : SystemSeconds() - s_start; }
}  // namespace Time

namespace Clock {
void Reset() {
  s_clocks = {};
  s_start = SystemSeconds();
  Time::Scale = 1;
}

void BeginFrame(float raw, float counted) {
  s_clocks.RawDelta = raw;
  s_clocks.Delta = counted * Time::Scale;
  s_clocks.Raw += double(raw);
  s_clocks.Now += double(s_clocks.Delta);
  ++s_clocks.Frame;
}

void BeginPhysicsStep(float seconds) { s_clocks.StepDelta = seconds; }
void EndPhysicsStep() { s_clocks.StepDelta = 0; }
}  // namespace Clock
