#pragma once
// How a list moves. The finger takes it along; and it goes somewhere by itself.
#include "object/object.h"

class ScrollItemController;
class ScrollTouchController;

// The last two moments of a finger on its way along a list.
class FingerSamples {
 public:
  void Begin();
  void Add(float position);
  float Velocity() const;  // 0: it rested, or did not move

 private:
  struct Sample {
    float Position = 0;
    double Time = 0;
  };
  Sample _latest, _before;
};

class ScrollBehaviour : public Object {
 public:
  explicit ScrollBehaviour(ScrollItemController& list) : _list(list) {}

  bool IsScrolling() const { return _isScrolling; }                          // by itself
  virtual bool IsScrollingMomentum() const { return false; }                 // after a flick
  bool IsScrollControllerMoved() const { return _isScrollControllerMoved; }  // since it was last at rest

  float ScrollVelocity() const;
  void ScrollTo(float velocity, int index, bool scrollToClosest = true, bool ignoreCurrentIndex = false);
  // Until something stops it. Upward: later entries come.
  void ScrollLoop(float velocity, bool upward);
  void StopScroll() { OnScrollFinished(); }
  virtual void ResetScrollState();
  void Update();

  // 1: all must move towards the end, to bring `target` to the middle. `before`: where both ways are as long.
  static int DirectionTo(int current, int target, int entries, bool isLoop, bool closest, int before);

  // The touch area's calls.
  virtual bool OnScrollTouchStart(const ScrollTouchController& area);
  virtual void OnScrollTouchMoved(const ScrollTouchController& area);
  virtual void OnScrollTouchEnd(const ScrollTouchController& area);

 protected:
  virtual void Advance(float seconds);  // while it scrolls
  void OnScrollFinished();
  void Settle();  // to the entry nearest to the middle, if the list wants that
  bool IsFollowing() const { return _isFollowing; }

  ScrollItemController& _list;
  float _currentVelocity = 0;
  int _direction = 1;  // 1: towards the end
  bool _isScrolling = false, _isScrollControllerMoved = false;

 private:
  float _followed = 0;          // up to where it has followed the finger
  bool _isFollowing = false;    // once a finger has gone along the list, it leads it wherever it goes
  int _scrollToIndex = -1;      // -1: on and on
  bool _ignoresTarget = false;  // until it has left it
};

// A pager: whoever lets go sees the next entry, the one before, or the same again.
class OneSlideScrollBehaviour : public ScrollBehaviour {
 public:
  using ScrollBehaviour::ScrollBehaviour;
  bool OnScrollTouchStart(const ScrollTouchController& area) override;
  void OnScrollTouchMoved(const ScrollTouchController& area) override;
  void OnScrollTouchEnd(const ScrollTouchController& area) override;

  // -1: the entry before, 1: the next one. `way` is the finger's, along the list; `space` that of one entry.
  static int PageFor(float way, float velocity, float space, float velocityThreshold, float scrollThreshold);

 private:
  FingerSamples _samples;
  int _startEntry = 0;
};

// After a flick it glides on, and comes to rest softly; at an end too.
class MomentumScrollBehaviour : public ScrollBehaviour {
 public:
  using ScrollBehaviour::ScrollBehaviour;
  bool IsScrollingMomentum() const override { return _isScrollingMomentum; }
  void ScrollAtMomemtumVelocity(float velocity);  // above 0: towards the end
  void Scroll360();                               // once through all entries
  void ResetScrollState() override;

  bool OnScrollTouchStart(const ScrollTouchController& area) override;
  void OnScrollTouchMoved(const ScrollTouchController& area) override;
  void OnScrollTouchEnd(const ScrollTouchController& area) override;

 protected:
  void Advance(float seconds) override;

 private:
  FingerSamples _samples;
  bool _isScrollingMomentum = false;
};
