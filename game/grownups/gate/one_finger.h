#pragma once
// OneFinger: as long as anybody holds it, only the first finger counts; afterwards all is as it was before. For gates
// and pages, whose holds may overlap in any order.
//
//   _oneFinger.Hold();                // once for each holder
//   _oneFinger.Release();             // at the latest in OnDestroyed
class OneFinger {
 public:
  OneFinger() = default;
  OneFinger(const OneFinger&) = delete;
  ~OneFinger() { Release(); }
  void Hold();
  void Release();

 private:
  bool _isHeld = false;
};
