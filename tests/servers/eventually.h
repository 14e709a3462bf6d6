#pragma once
// For tests against servers, whose threads a busy machine may keep waiting for any time.
#include <chrono>
#include <thread>

#include "loop/frame_loop.h"

// Runs frames until something holds; false if it does not within two minutes. Frames that take no time of the game
// let the servers work without trying its patience.
template <class Holds>
bool Eventually(Holds holds, float frameSeconds = 0) {
  using namespace std::chrono_literals;
  for (const auto end = std::chrono::steady_clock::now() + 2min; !holds(); std::this_thread::sleep_for(1ms)) {
    if (std::chrono::steady_clock::now() > end) return false;
    FrameLoop::RunFrame(frameSeconds);
  }
  return true;
}
