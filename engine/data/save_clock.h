#pragma once
// When to write what has changed: half a second after the first change, and while that fails, ever more rarely.
//
//   if (_clock.IsDue()) _clock.Follow(Files::WriteAsync(path, Encode(_values)));    // once a frame
#include "loop/request.h"

class SaveClock : public Object {
 public:
  ~SaveClock() override { SetFailing(false); }
  void Change();  // something differs from what is on disk
  bool HasChanged() const { return _hasChanged; }
  bool IsDue() const;
  void Forget() { _hasChanged = false; }  // all of it was written already
  void Follow(const Request<>& written);  // with all that has changed so far; if it fails, that is still to be written

 private:
  void OnWritten(Request<> written);
  void SetFailing(bool isFailing);
  bool _hasChanged = false, _isFailing = false;
  double _dueAt = 0, _delay = FirstDelay;
  static constexpr double FirstDelay = 0.5, LongestDelay = 120;  // seconds
};
