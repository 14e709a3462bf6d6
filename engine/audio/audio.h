#pragma once
// The sound clock, and what the loop, the window and tests do with sound as a whole.
//
// All that a frame's code asks for lands at one sample, when the frame's code has run. With a sound card the clock is
// the card's; without one, and in stepped runs, it follows the frames.
#include <cstddef>
#include <vector>

#include "object/object.h"

class AudioClip;
class AudioGroup;

namespace Audio {
// Seconds of sound since the start, constant within a frame. It ignores Time::Scale and stands still in the background.
double Now();

bool HasDevice();
extern float Volume;  // 1; of everything
size_t BytesInUse();  // decoded sound
// What began in this frame, and loud enough for a child.
std::vector<Ref<AudioClip>> Begun();

// By the frame loop: first in a frame, and between its last code and drawing.
void BeginFrame(float seconds);
void EndFrame();

// The program goes to the background: all sounds hold, and go on later.
void Suspend();
void Resume();

// Stepped runs: what would be heard, of everything or of one group; 48 kHz stereo, interleaved.
void StartCapture(Ref<AudioGroup> only = {});
std::vector<float> StopCapture();
}  // namespace Audio
