#pragma once
// What stands behind a Tween: its options, and its way through time.
//
// A run can be brought to any time, forwards and backwards, because a sequence moves through its members that way.
#include <memory>

#include "animation/tween.h"

// One walk through the time of a tween and all that it holds. Any callback may stop, finish or rewind that tween;
// then the walk is broken off.
struct TweenWalk {
  const TweenRun& Top;
  int Turn;
  bool Callbacks;
  bool IsBroken() const;
};

class TweenRun : public Object {
 public:
  explicit TweenRun(float seconds);

  float Delay = 0;
  double Length = 0;  // of one pass
  int Count = 1;
  Passes Kind = Passes::Again;
  Ease Easing = Ease::Default, UnnamedEase = Ease::OutQuad;
  bool IsByOffset = false, IsWhole = false, IsPaused = false, IsRewound = false;
  Event<> Stepped, Ended;

  void SetTarget(Ref<Object> target);
  virtual bool IsOn(const Ref<Object>& target) const;  // that target, or its own object
  virtual bool IsAlive() const;
  virtual bool IsEmpty() const { return false; }
  double Total() const;  // without the delay
  float Fraction() const;

  // Of a tween that is nobody's member.
  void Step(float seconds);
  void Finish(bool callbacks);
  void Stop();
  void Rewind();
  bool IsOver() const { return IsRetired(); }

  // Of a member. `time` lies between 0 and Total; where both are 0, `isForward` tells the start from the end.
  void BecomeMember() { Retire(); }  // handles are empty from now on
  virtual void GoTo(double time, bool isForward, TweenWalk& walk);
  void TellEnded() const;

  bool HasBegun() const { return _hasBegun; }

 protected:
  // Where a time lies: in which pass, and at which share of the way from 0 to 1.
  struct Place {
    int Pass = 0;
    float Share = 0;
  };
  Place PlaceOf(double time, bool isForward) const;
  Ease NamedEase() const { return Easing == Ease::Default ? UnnamedEase : Easing; }
  bool IsBackPass(int pass) const { return Kind == Passes::ThereAndBack && pass % 2; }
  void TellStepped(const TweenWalk& walk) const;
  bool _hasBegun = false;

 private:
  friend struct TweenWalk;
  virtual void Begin() {}            // reads where it starts
  virtual void Show(float share) {}  // 0: the start, 1: the end; eases go beyond

  Ref<Object> _target;
  double _time = 0;  // since it was made, delay included
  int _createdIn;    // the frame
  int _turn = 0;     // counts what ends a walk
  bool _hasTarget = false, _isFinishing = false;
};

inline bool TweenWalk::IsBroken() const { return Top.IsOver() || Top._turn != Turn; }

class SequenceRun : public TweenRun {
 public:
  SequenceRun() : TweenRun(0) { UnnamedEase = Ease::Linear; }

  void Append(std::unique_ptr<TweenRun> run);
  void Join(std::unique_ptr<TweenRun> run) { Insert(_lastAppended, std::move(run)); }
  void Insert(double at, std::unique_ptr<TweenRun> run);

  void GoTo(double time, bool isForward, TweenWalk& walk) override;
  bool IsEmpty() const override { return _members.empty(); }

 private:
  struct Member {
    double From, To;
    std::unique_ptr<TweenRun> Run;
    bool IsReached = false, IsDone = false;
  };
  void MoveTo(double time, bool isForward, TweenWalk& walk);
  void Forwards(TweenWalk& walk);
  void Backwards(TweenWalk& walk);

  std::vector<Member> _members;  // by when they begin
  double _lastAppended = 0;
  int _pass = 0;
  double _now = 0;  // between 0 and Length
};

// All tweens of the session that are nobody's member.
namespace TweenList {
Tween Add(std::unique_ptr<TweenRun> run);
std::unique_ptr<TweenRun> Take(const TweenRun& run);
}  // namespace TweenList
