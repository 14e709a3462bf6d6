#pragma once
// How long the parts of a frame's drawing take: this thread's share, and the device's where it tells that.
//
//   {
//     PassTimer timer(Pass::Smoothing);
//     ...                                        // all that is drawn until the end of the block
//   }
#include <array>
#include <chrono>

enum class Pass { Shadows, Things, Smoothing, Effects };

namespace PassTimes {
using Milliseconds = std::array<double, 4>;
extern Milliseconds Here;  // by pass, in the frame that was begun last
// The same for the device, from the first pixel to the last, of a frame shortly before. All 0 where it does not tell.
extern Milliseconds OnDevice;
extern bool AsksDevice;  // off until somebody wants to know
extern int Frames;       // begun so far: those that are not drawn have no times
void BeginFrame();
}  // namespace PassTimes

class PassTimer {
 public:
  explicit PassTimer(Pass pass);
  PassTimer(const PassTimer&) = delete;
  ~PassTimer();

 private:
  size_t _pass;
  std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
  bool _asks = false;
};
