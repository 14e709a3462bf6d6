/*
 * Plays several tween runs on one line of time. Insert gives each its stretch and keeps them
 * sorted by start. GoTo finds the pass and the time inside it, and MoveTo walks there from halt to
 * halt, where Forwards or Backwards moves the members concerned. A walk can break underway; after
 * that no further member is moved.
 */
#include <algorithm>
#include <cmath>

#include "animation/tween_run.h"

void SequenceRun::Append(std::unique_ptr<TweenRun> run) {
  _lastAppended = Length;
  Insert(_lastAppended, std::move(run));
}

void SequenceRun::Insert(double at, std::unique_ptr<TweenRun> run) {
  const double from = at + run->Delay;
  double length = run->Total();
  if (std::isinf(length)) {  // would never let the others go on
    run->Count = 1;
    length = run->Length;
  }
  run->BecomeMember();
  // Members that begin together keep the order of insertion. With a delay of 0.5 and a total of 2,
  // one inserted at 1 goes from 1.5 to 3.5.
  auto place = std::upper_bound(_members.begin(), _members.end(), from,
                                [](double t, const Member& one) { return t < one.From; });
  Length = std::max(Length, from + length);
  _members.insert(place, Member{from, from + length, std::move(run)});
}

void SequenceRun::GoTo(double time, bool isForward, TweenWalk& walk) {
  _hasBegun = true;
  const Place goal = PlaceOf(time, isForward);
  while (_pass != goal.Pass && !walk.IsBroken()) {
    const bool up = _pass < goal.Pass;
    // Without callbacks passes can be jumped, but only an even number, so that there and back do
    // not change places: 10 away jumps 8, 9 away jumps 6.
    if (const int far = std::abs(goal.Pass - _pass); far > 3 && !walk.Callbacks)
      _pass += (up ? 1 : -1) * ((far - 2) & ~1);
    const bool toEnd = up != IsBackPass(_pass);
    MoveTo(toEnd ? Length : 0, toEnd, walk);
    _pass += up ? 1 : -1;
    if (Kind == Passes::ThereAndBack || walk.IsBroken()) continue;
    // The next pass starts from the other end again, so the members are wound back without
    // callbacks.
    TweenWalk silent{walk.Top, walk.Turn, false};
    MoveTo(toEnd ? 0 : Length, !toEnd, silent);
  }
  if (walk.IsBroken()) return;
  const double now = Length * std::clamp(Eased(NamedEase(), goal.Share), 0.0f, 1.0f);
  MoveTo(now, now != _now ? now > _now : isForward != IsBackPass(_pass), walk);
  TellStepped(walk);
}

// Halts wherever a member begins or ends, so that a long step does what many short ones do.
void SequenceRun::MoveTo(double time, bool isForward, TweenWalk& walk) {
  // Runs at least once, so that a member beginning at the present time is reached even if time
  // stands still.
  do {
    double next = time;
    for (const Member& member : _members)
      for (double mark : {member.From, member.To})
        if (isForward ? mark > _now && mark < next : mark < _now && mark > next) next = mark;
    _now = next;
    isForward ? Forwards(walk) : Backwards(walk);
  } while (_now != time && !walk.IsBroken());
}

void SequenceRun::Forwards(TweenWalk& walk) {
  const double now = _now;
  for (Member& member : _members) {
    if (member.From > now) return;
    if (member.IsDone) continue;
    member.IsReached = true;
    member.IsDone = now >= member.To;
    if (!member.Run->IsAlive()) continue;
    member.Run->GoTo(member.IsDone ? member.Run->Total() : now - member.From, true, walk);
    if (walk.IsBroken()) return;
    if (member.IsDone && walk.Callbacks) member.Run->TellEnded();
    if (walk.IsBroken()) return;
  }
}

// From last to first, so that of two members moving the same thing the earlier one writes last.
void SequenceRun::Backwards(TweenWalk& walk) {
  const double now = _now;
  for (auto member = _members.rbegin(); member != _members.rend(); ++member) {
    const bool isInside = member->From == member->To ? now <= member->From : now < member->To;
    if (!member->IsReached || !isInside) continue;
    member->IsDone = false;
    member->IsReached = now > member->From;
    if (!member->Run->IsAlive()) continue;
    member->Run->GoTo(std::max(now - member->From, 0.0), false, walk);
    if (walk.IsBroken()) return;
  }
}
