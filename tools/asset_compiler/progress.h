#pragma once
// Progress: a first build takes minutes. Whoever waits at a terminal sees that it goes on, in one line that vanishes.
//
//   Progress progress("Rooms furnished", rooms.size());
//   for (const Room& room : rooms) Furnish(room), progress.Step();
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdio>

class Progress {
 public:
  Progress(const char* what, size_t count) : _what(what), _count(count), _isSeen(count > 0 && isatty(STDOUT_FILENO)) {
    Show(0);
  }
  ~Progress() {
    if (!_isSeen) return;
    std::printf("\r\033[K");
    std::fflush(stdout);  // before anybody complains
  }
  Progress(const Progress&) = delete;
  void Step() {  // on any thread
    const size_t done = ++_done;
    if (done % std::max<size_t>(1, _count / 300) == 0) Show(done);
  }

 private:
  void Show(size_t done) const {
    if (!_isSeen) return;
    std::printf("\r%s: %zu of %zu", _what, done, _count);
    std::fflush(stdout);
  }

  const char* _what;
  const size_t _count;
  const bool _isSeen;
  std::atomic<size_t> _done = 0;
};
