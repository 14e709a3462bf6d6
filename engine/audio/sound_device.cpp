/*
 * Opens a stereo SDL playback device that pulls blocks from a SoundMix, and estimates the sound
 * clock between two blocks. SDL calls Deliver on its own thread, which mixes one block and notes
 * the time; Clock, asked from elsewhere, adds the time since then to the mix's position. The
 * device keeps a reference to the mix, which therefore has to outlive it.
 */
#include "audio/sound_device.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <chrono>

#include "audio/sound_mix.h"

namespace {
std::atomic<bool> s_hasNew = false;

// SDL may run a watch on whichever thread adds the event, so the flag is atomic.
int WatchDevices(void*, SDL_Event* event) {
  if (event->type == SDL_AUDIODEVICEADDED && !event->adevice.iscapture) s_hasNew = true;
  return 0;
}

int64_t Nanoseconds() { return std::chrono::steady_clock::now().time_since_epoch() / std::chrono::nanoseconds(1); }

// The card's own library writes eight lines about a card that is not there. Its headers are no part of the project.
void SayNothing(const char* file, int line, const char* function, int error, const char* format, ...) {}
void SilenceLibrary() {
  if (void* set = dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"))
    reinterpret_cast<int (*)(decltype(&SayNothing))>(set)(&SayNothing);
}

bool StartSystem() {
  // Runs once: a failed start is remembered and not tried again. The watch goes in first, so that
  // devices announced during the start count too.
  static const bool s_isThere = [] {
    SilenceLibrary();
    SDL_AddEventWatch(&WatchDevices, nullptr);
    return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
  }();
  return s_isThere;
}
}  // namespace

// Reads and clears in one step, so that a device arriving in between is not missed.
bool SoundDevice::HasNewOne() { return s_hasNew.exchange(false); }

std::unique_ptr<SoundDevice> SoundDevice::Open(SoundMix& mix) {
  if (!StartSystem()) return nullptr;
  std::unique_ptr<SoundDevice> device(new SoundDevice(mix));
  SDL_AudioSpec wanted{};
  wanted.freq = SoundRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = BlockFrames;
  wanted.userdata = device.get();
  wanted.callback = [](void* self, uint8_t* bytes, int) {
    static_cast<SoundDevice*>(self)->Deliver(reinterpret_cast<float*>(bytes));
  };
  SDL_AudioSpec given{};
  device->_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, 0);  // SDL converts to what the card takes
  if (!device->_device) return nullptr;
  // SDL opens devices paused. With the time still at 0, Clock would run a full block ahead until
  // the first delivery.
  device->_deliveredAt = Nanoseconds();
  SDL_PauseAudioDevice(device->_device, 0);
  return device;
}

SoundDevice::~SoundDevice() {
  // Closing waits for a running callback, so Deliver cannot be left working on a destroyed object.
  if (_device) SDL_CloseAudioDevice(_device);
}

void SoundDevice::Deliver(float* stereo) {
  _mix.Mix(std::span<float, 2 * BlockFrames>(stereo, 2 * BlockFrames));
  _deliveredAt = Nanoseconds();
}

bool SoundDevice::IsLost() const { return SDL_GetAudioDeviceStatus(_device) == SDL_AUDIO_STOPPED; }

void SoundDevice::SetHeld(bool isHeld) {
  _isHeld = isHeld;
  // Otherwise the time spent held would count as time since the last block.
  if (!isHeld) _deliveredAt = Nanoseconds();
  SDL_PauseAudioDevice(_device, isHeld);
}

int64_t SoundDevice::Clock() const {
  const int64_t delivered = _mix.Position();
  if (_isHeld) return delivered;
  // 5 ms give 240 samples. 20 ms would give 960 and are cut to 512, so a late callback makes the
  // clock wait instead of running ahead of the mix.
  const int64_t since = (Nanoseconds() - _deliveredAt) * SoundRate / 1'000'000'000;
  return delivered + std::clamp<int64_t>(since, 0, BlockFrames);
}
