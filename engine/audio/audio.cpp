/*
 * Keeps the sound clock and tells the mixer once a frame what each voice does. BeginFrame moves
 * the clock, by the card or by the frame's seconds; then the frame's code adds voices; EndFrame
 * picks the sample where their changes land, drops finished voices, reads the sources and hands
 * over the orders. Without a card BeginFrame also moves the mix, by skipping or, during a capture,
 * by mixing into a buffer. All of this works on one state that lives as long as the session's
 * sound part.
 */
#include "audio/audio.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "audio/audio_source.h"
#include "audio/mixer.h"
#include "audio/sound_device.h"
#include "audio/voice.h"
#include "device/app.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/log.h"

// What the mixer is told about the voices, once a frame.
struct VoiceGuide {
  static void Update(Voice& voice, int64_t landing);
  static int PlaceOfFilter(Voice& voice, MixOrders& orders, const std::vector<std::shared_ptr<Voice>>& all);
};

namespace {
struct Capture {
  std::vector<float> Heard;
  int64_t Start;
  Ref<AudioGroup> Group;
};

// Of one session.
struct SoundState : Object {  // hears of the background
  double Now = 0;
  int64_t Clock = 0;  // the same in samples
  // The clock one frame earlier; with Clock it bounds what began in this frame.
  int64_t LastClock = 0;
  bool IsSuspended = false, HasLooked = false;
  std::vector<std::shared_ptr<Voice>> Voices;
  std::optional<Capture> Captured;
  SoundMix Mix;
  std::unique_ptr<SoundDevice> Device;  // goes before the mix that it plays
};
std::unique_ptr<SoundState> s_sound;

// Reached from the app's pause event and from Suspend and Resume. While it is set, BeginFrame
// returns at once, so the clock stands.
void SetSuspended(bool isSuspended) {
  if (s_sound->IsSuspended == isSuspended) return;
  s_sound->IsSuspended = isSuspended;
  if (s_sound->Device) s_sound->Device->SetHeld(isSuspended);
}

// The mix goes on where the clock stands, whoever moves it from now on.
void LookForDevice() {
  SoundState& sound = *s_sound;
  // Stepped runs open no card, so their clock depends on the frames alone.
  if (Session::IsStepped()) return;
  const bool isFirst = !std::exchange(sound.HasLooked, true);
  const bool isNew = SoundDevice::HasNewOne();
  const bool isLost = sound.Device && sound.Device->IsLost();
  if (isLost) sound.Device = nullptr;
  // Opening is tried at the first look, when a new device turns up and when the current one is
  // lost, not in each frame.
  if (sound.Device || !(isFirst || isNew || isLost)) return;
  sound.Mix.SkipTo(sound.Clock);
  sound.Device = SoundDevice::Open(sound.Mix);
  if (sound.Device) return;
  if (isFirst) Log::Message("No sound card was found: the game is silent until there is one");
  if (isLost) Log::Message("The sound card is gone; the clock goes on without it");
}

// Mixes whole blocks only and leaves the rest for the next call. With blocks of 512, a clock that
// goes from 0 to 800 gives one block; 288 frames wait.
void MixCaptured(int64_t until) {
  SoundState& sound = *s_sound;
  std::vector<float>& heard = sound.Captured->Heard;
  while (sound.Mix.Position() + BlockFrames <= until) {
    heard.resize(heard.size() + 2 * BlockFrames);
    sound.Mix.Mix(std::span<float, 2 * BlockFrames>(heard.end() - 2 * BlockFrames, heard.end()));
  }
}

const EnginePart s_audioPart(
    PartOrder::Sounds,
    [] {
      s_sound = std::make_unique<SoundState>();
      App::Paused.Add(s_sound.get(), [](bool isPaused) { SetSuspended(isPaused); });
      // A global, which would otherwise carry its value into the next session.
      Audio::Volume = 1;
    },
    [] { s_sound = nullptr; });
const EngineEntry s_begin(typeid(Phases::Events), EngineOrder::SoundClock, typeid(SoundState),
                          [] { Audio::BeginFrame(Time::RawDelta()); });
const EngineEntry s_audioEnd(typeid(Phases::Render), EngineOrder::FrameSounds, typeid(SoundState), &Audio::EndFrame);
}  // namespace

void VoiceGuide::Update(Voice& voice, int64_t landing) {
  const Ref<AudioSource> source = voice.Source;
  if (!source || voice.Held != Never) return;  // dies away as it was
  // A voice that is over by the landing sample keeps its pace, but still gets its volume and group
  // below.
  if (voice.End() > landing && !voice.IsOfFilm)
    voice.SetPace(landing, source->StepOf(voice.Sound.Info.Frequency), source->Loop && voice.IsOfClip);
  const auto [left, right] = source->Hear();
  voice.Left = left * voice.Volume;
  voice.Right = right * voice.Volume;
  voice.Group = source->Output;

  FilterOrder filter = FilterOrder::Of(source->OwnObject());
  // The order is read anew each frame, while the state moves over, so that a filter goes on
  // instead of starting afresh.
  filter.State = std::move(voice.Filter.State);
  voice.Filter = std::move(filter);
}

// Voices of one object share its filters. -1: it has none.
int VoiceGuide::PlaceOfFilter(Voice& voice, MixOrders& orders, const std::vector<std::shared_ptr<Voice>>& all) {
  if (!voice.Filter.IsNeeded()) return -1;
  for (const std::shared_ptr<Voice>& other : all) {
    if (voice.Filter.State) break;
    if (other->ObjectId == voice.ObjectId) voice.Filter.State = other->Filter.State;
  }
  if (!voice.Filter.State) voice.Filter.State = std::make_shared<FilterState>();
  // Each state stands once in the orders: the first voice adds it, and later ones of the same
  // object find it by its pointer and get the same index.
  const auto same = std::find_if(orders.Filters.begin(), orders.Filters.end(),
                                 [&](const FilterOrder& order) { return order.State == voice.Filter.State; });
  const int place = int(same - orders.Filters.begin());
  if (same == orders.Filters.end()) orders.Filters.push_back(voice.Filter);
  return place;
}

namespace Voices {
int64_t Clock() { return s_sound->Clock; }

// Half a second at 48 kHz is 24,000 samples from now. Zero, negative and NaN give the clock
// itself; the cap keeps infinity from overflowing the integer.
int64_t After(double seconds) {
  constexpr double Longest = 1e9;
  return Clock() + (seconds > 0 ? std::llround(std::min(seconds, Longest) * SoundRate) : 0);
}

void Add(std::shared_ptr<Voice> voice) { s_sound->Voices.push_back(std::move(voice)); }
}  // namespace Voices

namespace Audio {
float Volume = 1;

double Now() { return s_sound->Now; }
bool HasDevice() { return s_sound->Device != nullptr; }
size_t BytesInUse() { return AudioClip::DecodedInUse(); }

// A card may play a short one from its beginning to its end within one slow frame.
static bool HasJustBegun(const Voice& voice) {
  // Open at the lower end, so that a start right on a frame's border is not reported twice.
  return voice.Start > s_sound->LastClock && voice.Start <= s_sound->Clock;
}

std::vector<Ref<AudioClip>> Begun() {
  std::vector<Ref<AudioClip>> begun;
  for (const std::shared_ptr<Voice>& voice : s_sound->Voices) {
    if (HasJustBegun(*voice) && voice->Clip && std::max(voice->Left, voice->Right) * Volume > 0)
      begun.push_back(voice->Clip);
  }
  return begun;
}

void BeginFrame(float seconds) {
  SoundState& sound = *s_sound;
  if (sound.IsSuspended) return;
  const auto isNew = [](const std::shared_ptr<Voice>& voice) { return voice->IsNew(); };
  // Has to come before the clock moves: without a card, these voices then start at the last
  // frame's sample and not at this one's.
  if (std::any_of(sound.Voices.begin(), sound.Voices.end(), isNew)) EndFrame();  // asked for between two frames
  LookForDevice();
  // A card whose clock is behind, such as a newly opened one, must not turn the time back.
  if (sound.Device)
    sound.Now = std::max(sound.Now, double(sound.Device->Clock()) / SoundRate);
  else
    sound.Now += seconds;
  sound.LastClock = std::exchange(sound.Clock, std::llround(sound.Now * SoundRate));
  // With a card, its own thread moves the mix, so neither branch runs.
  if (sound.Captured)
    MixCaptured(sound.Clock);
  else if (!sound.Device)
    sound.Mix.SkipTo(sound.Clock);
}

void EndFrame() {
  SoundState& sound = *s_sound;
  // Beyond what the card's thread may be mixing right now.
  const int64_t landing = sound.Device ? std::max(sound.Clock, sound.Device->Clock()) + BlockFrames : sound.Clock;
  // Without a card the distance is 0; with one it is at least a block.
  for (const std::shared_ptr<Voice>& voice : sound.Voices) voice->Delay(landing - sound.Clock);
  // A voice stays for a fade's length after its end, measured where the mix stands. A short one
  // that is already over stays as long as Begun has to report it.
  std::erase_if(sound.Voices, [&](const std::shared_ptr<Voice>& voice) {
    return voice->End() < sound.Mix.Position() - FadeFrames && !HasJustBegun(*voice);
  });
  // All are updated before the first is ordered, since ordering reads the group and looks for
  // filter states across voices.
  for (const std::shared_ptr<Voice>& voice : sound.Voices) VoiceGuide::Update(*voice, landing);

  MixOrders& orders = sound.Mix.Next();
  orders.Volume = Within(Volume, 0, 1);
  const Ref<AudioGroup> only = sound.Captured ? sound.Captured->Group : nullptr;
  for (const std::shared_ptr<Voice>& voice : sound.Voices) {
    // Capturing one group leaves out voices that have no group.
    if (only && !(voice->Group && only->Contains(*voice->Group))) continue;
    orders.Voices.push_back({voice->Feed, VoiceGuide::PlaceOfFilter(*voice, orders, sound.Voices), voice->Before,
                             voice->Now, voice->Start, voice->End(), voice->FadesIn, voice->Left, voice->Right});
  }
  sound.Mix.HandOver();
}

void Suspend() { SetSuspended(true); }
void Resume() { SetSuspended(false); }

void StartCapture(Ref<AudioGroup> only) {
  if (s_sound->Device) throw InvalidOperationError("Only runs without a sound card can be captured");
  // Lines the mix up with Start, so that the first captured frame is the clock's sample.
  s_sound->Mix.SkipTo(s_sound->Clock);
  s_sound->Captured = Capture{{}, s_sound->Clock, only};
  EndFrame();  // from now on only that group is handed over
}

std::vector<float> StopCapture() {
  SoundState& sound = *s_sound;
  if (!sound.Captured) throw InvalidOperationError("No capture was started");
  // Rounds up to whole blocks, and the resize cuts the surplus. For 1000 samples in blocks of 512,
  // two blocks give 2048 floats, of which 2000 remain.
  MixCaptured(sound.Clock + BlockFrames - 1);
  std::vector<float> heard = std::move(sound.Captured->Heard);
  heard.resize(size_t(2 * (sound.Clock - sound.Captured->Start)));
  sound.Captured = std::nullopt;
  // The last block may have taken the mix past the clock.
  sound.Mix.SkipTo(sound.Clock);
  return heard;
}
}  // namespace Audio
