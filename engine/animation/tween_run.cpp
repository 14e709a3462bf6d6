#include "animation/tween_run.h"

#include <cmath>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/guard.h"

namespace {
std::vector<std::unique_ptr<TweenRun>> s_runs;

void RunTweens() {
  const size_t count = s_runs.size();  // what is made meanwhile begins in the next frame
  for (size_t i = 0; i < count; ++i)
    if (TweenRun* run = s_runs[i].get()) run->Step(Time::Delta());
  std::erase_if(s_runs, [](const auto& run) { return !run || run->IsOver(); });
}

const EngineEntry s_tweenRunEntry(typeid(Phases::Update), EngineOrder::Tweens, typeid(Tween), &RunTweens);
const EnginePart s_tweenRunPart(PartOrder::Animation, nullptr, [] { s_runs.clear(); });
}  // namespace

Tween TweenList::Add(std::unique_ptr<TweenRun> run) {
  s_runs.push_back(std::move(run));
  return Tween(s_runs.back());
}

std::unique_ptr<TweenRun> TweenList::Take(const TweenRun& run) {
  for (auto place = s_runs.rbegin(); place != s_runs.rend(); ++place)
    if (place->get() == &run) return std::move(*place);
  return nullptr;
}

void Tweens::StopAll(Ref<Object> target) {
  if (!target) return;
  for (const auto& run : s_runs)
    if (run && !run->IsOver() && run->IsOn(target)) run->Stop();
}
void Tweens::PauseAll() {
  for (const auto& run : s_runs)
    if (run) run->IsPaused = true;
}
void Tweens::ResumeAll() {
  for (const auto& run : s_runs)
    if (run) run->IsPaused = false;
}

TweenRun::TweenRun(float seconds) : Length(seconds > 0 ? seconds : 0), _createdIn(Time::Frame()) {}

void TweenRun::SetTarget(Ref<Object> target) {
  _target = target;
  _hasTarget = true;
}
bool TweenRun::IsOn(const Ref<Object>& target) const { return _hasTarget && _target == target; }
bool TweenRun::IsAlive() const { return !_hasTarget || _target; }

double TweenRun::Total() const {
  if (Length == 0) return 0;
  return Count < 0 ? double(Unlimited) : Length * Count;
}

float TweenRun::Fraction() const {
  const double passed = _time - Delay;
  if (passed <= 0) return 0;
  if (std::isinf(Total())) return float(std::fmod(passed, Length) / Length);
  return float(std::min(1.0, passed / Total()));
}

void TweenRun::Step(float seconds) {
  if (IsOver()) return;
  if (!IsAlive()) return Stop();
  if (IsPaused || IsRewound) return;
  if (_createdIn != Time::Frame()) _time += seconds;
  if (_time < Delay) return;
  const double time = std::min(_time - Delay, Total());
  TweenWalk walk{*this, _turn, true};
  GoTo(time, true, walk);
  if (walk.IsBroken() || time < Total()) return;
  Retire();
  TellEnded();
}

void TweenRun::Finish(bool callbacks) {
  if (_isFinishing || std::isinf(Total())) return;
  if (!IsAlive()) return Stop();
  _isFinishing = true;
  _time = Delay + Total();
  TweenWalk walk{*this, ++_turn, callbacks};
  GoTo(Total(), true, walk);
  if (walk.IsBroken()) return;
  Retire();
  if (callbacks) TellEnded();
}

void TweenRun::Stop() { Retire(); }

void TweenRun::Rewind() {
  IsRewound = true;
  _isFinishing = false;
  _time = 0;
  TweenWalk walk{*this, ++_turn, false};
  if (_hasBegun && IsAlive()) GoTo(0, false, walk);
}

void TweenRun::GoTo(double time, bool isForward, TweenWalk& walk) {
  if (!std::exchange(_hasBegun, true)) Begin();
  Show(Eased(NamedEase(), PlaceOf(time, isForward).Share));
  TellStepped(walk);
}

TweenRun::Place TweenRun::PlaceOf(double time, bool isForward) const {
  Place place;
  double share = isForward;
  if (time >= Total()) {
    place.Pass = isForward || Length > 0 ? std::max(Count, 1) - 1 : 0;
    if (Length > 0) share = 1;
  } else {
    const double passes = std::floor(time / Length);
    place.Pass = int(std::min(passes, 1e9));
    share = time / Length - passes;
  }
  place.Share = float(IsBackPass(place.Pass) ? 1 - share : share);
  return place;
}

void TweenRun::TellStepped(const TweenWalk& walk) const {
  if (walk.Callbacks && !walk.IsBroken() && !Stepped.IsEmpty()) Guarded({}, [this] { Stepped(); });
}
void TweenRun::TellEnded() const {
  if (!Ended.IsEmpty()) Guarded({}, [this] { Ended(); });
}
