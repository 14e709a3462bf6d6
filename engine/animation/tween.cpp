/*
 * The handles through which game code sets up and steers tweens. A Tween only refers to a run, and
 * each call checks that the run still exists, so a handle may outlive it. A Sequence is a handle
 * to a run that holds others: OpenFor decides whether a tween may join, and TweenList::Take then
 * hands its run over to the sequence.
 */
#include "animation/tween.h"

#include "animation/tween_run.h"
#include "object/log.h"
#include "object/type.h"

TYPE(TurnMode, "Vantor.Engine.TurnMode") {
  type.Member("Shortest", TurnMode::Shortest);
  type.Member("Full", TurnMode::Full);
  type.Member("AddWorld", TurnMode::AddWorld);
  type.Member("AddLocal", TurnMode::AddLocal);
}

Tween& Tween::With(Ease ease) {
  if (_run) _run->Easing = ease;
  return *this;
}
Tween& Tween::After(float delay) {
  if (_run) _run->Delay = delay > 0 ? delay : 0;
  return *this;
}
Tween& Tween::Repeat(int passes, Passes kind) {
  if (!_run) return *this;
  // Any negative number means without end, and 0 still plays once.
  _run->Count = passes < 0 ? -1 : std::max(passes, 1);
  _run->Kind = kind;
  return *this;
}
Tween& Tween::ByOffset() {
  if (_run) _run->IsByOffset = true;
  return *this;
}
Tween& Tween::InWholeNumbers() {
  if (_run) _run->IsWhole = true;
  return *this;
}
Tween& Tween::For(Ref<Object> target) {
  if (_run) _run->SetTarget(target);
  return *this;
}
Tween& Tween::EachStep(Handler<> handler) {
  if (_run) _run->Stepped.Add(std::move(handler));
  return *this;
}
Tween& Tween::Then(Handler<> handler) {
  if (_run) _run->Ended.Add(std::move(handler));
  return *this;
}

void Tween::Finish(bool callbacks) {
  if (_run) _run->Finish(callbacks);
}
void Tween::Stop() {
  if (_run) _run->Stop();
}
void Tween::Rewind() {
  if (_run) _run->Rewind();
}
void Tween::Pause() {
  if (_run) _run->IsPaused = true;
}
void Tween::Resume() {
  // Clears both marks, as a rewound tween waits for Resume just like a paused one.
  if (_run) _run->IsPaused = _run->IsRewound = false;
}
bool Tween::IsPlaying() const { return _run && !_run->IsRewound && !_run->IsEmpty(); }
float Tween::Fraction() const { return _run ? _run->Fraction() : 1; }

Sequence::Sequence() : Tween(TweenList::Add(std::make_unique<SequenceRun>())) {}

// Gives null for a tween that has ended and for the sequence itself, which cannot hold itself. One
// that comes too late is stopped, or it would run on its own beside the sequence.
SequenceRun* Sequence::OpenFor(Tween& tween) const {
  if (!tween._run || tween._run == _run) return nullptr;
  if (_run && !_run->HasBegun()) return static_cast<SequenceRun*>(_run.Get());
  Log::Warning("A sequence that has begun takes no further tweens");
  tween.Stop();
  return nullptr;
}

Sequence& Sequence::Append(Tween tween) {
  if (SequenceRun* sequence = OpenFor(tween)) sequence->Append(TweenList::Take(*tween._run));
  return *this;
}
Sequence& Sequence::Join(Tween tween) {
  if (SequenceRun* sequence = OpenFor(tween)) sequence->Join(TweenList::Take(*tween._run));
  return *this;
}
Sequence& Sequence::Insert(float time, Tween tween) {
  if (SequenceRun* sequence = OpenFor(tween)) sequence->Insert(time > 0 ? time : 0, TweenList::Take(*tween._run));
  return *this;
}
// A run that moves nothing and only takes up time.
Sequence& Sequence::Wait(float seconds) { return Append(TweenList::Add(std::make_unique<TweenRun>(seconds))); }
// A run of no length whose end calls the handler. SequenceRun tells ends only in Forwards, which
// is why nothing is called on the way back.
Sequence& Sequence::Call(Handler<> handler) {
  return Append(TweenList::Add(std::make_unique<TweenRun>(0.0f)).Then(std::move(handler)));
}
