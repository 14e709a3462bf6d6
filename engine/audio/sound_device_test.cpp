/*
 * Runs the audio system against an SDL device that plays into a file, a pipe or /dev/null, and
 * checks what arrives there and what the sources report meanwhile. Frame sleeps for real time and
 * then runs a measured frame, so the card's thread and the frames drift against each other as in a
 * game. An AudioFixture with Stepped off uses the device; with it on there is none and the frames
 * drive the clock. Tests that compare samples let the sound ring out and end the fixture's scope
 * before they read the file.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "audio/audio.h"
#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "audio/card_fixture.h"
#include "audio/filters.h"
#include "audio/sound_mix.h"
#include "data/files.h"
#include "device/app.h"
#include "object/log.h"

namespace {
struct SoundDeviceTest : testing::Test {
  ~SoundDeviceTest() override { std::filesystem::remove(File); }

  // The sleep comes first, so that the frame that follows finds that much time gone by.
  static void Frame(unsigned milliseconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
    FrameLoop::RunMeasuredFrame();
  }
  // 0.05 seconds are 2400 samples, more than four blocks, so what was already ordered gets through
  // the mix. The loop ends only if the sound clock moves.
  static void LetRingOut() {
    for (const double end = Audio::Now() + 0.05; Audio::Now() < end;) Frame(5);
  }

  // The left ear's samples.
  std::vector<float> Heard() const {
    const Bytes heard = Files::Read(File).value_or(Bytes());
    // One stereo pair is two floats of four bytes, left first. The division drops an incomplete
    // pair at the end.
    std::vector<float> left(heard.size() / 8);
    for (size_t i = 0; i < left.size(); ++i) std::memcpy(&left[i], &heard[8 * i], sizeof(float));
    return left;
  }

  const std::string File = std::filesystem::temp_directory_path() / ("heard" + std::to_string(getpid()) + ".raw");
};

TEST_F(SoundDeviceTest, EveryLineIsWholeWhateverTheFramesLast) {
  const CardFixture card(File);
  std::vector<std::vector<float>> lines;
  {
    AudioFixture audio({.Stepped = false});
    AudioSource& narrator = SceneObject::Create("Narrator").AddComponent<AudioSource>();
    FrameLoop::RunMeasuredFrame();
    ASSERT_TRUE(Audio::HasDevice());
    // A fixed seed gives the same row of frame lengths in each run: mostly 2 to 16 ms, and about
    // one in four of 200 ms, which spans many blocks of about 10.7 ms.
    std::mt19937 random(11);
    // None of these lengths is a whole number of 512-sample blocks, so a line cannot both begin
    // and end on the edge of a block.
    for (const int64_t length : {9000, 14001, 4805, 21003, 12007}) {
      const Handle<AudioClip> line = audio.MakeClip("line", length);
      lines.push_back(DecodedSound(line->Open()).Samples);
      narrator.SetClip(line);
      narrator.PlayAt(Audio::Now());
      // The stop is set to where the clip ends by itself, so a line cut short by it would not be
      // found whole below.
      narrator.StopAt(Audio::Now() + line->Length());
      while (narrator.IsPlaying()) Frame(unsigned(random() % 4 ? 2 + random() % 15 : 200));
    }
    LetRingOut();
  }
  const std::vector<float> left = Heard();
  auto place = left.begin();
  for (const std::vector<float>& line : lines) {
    // Samples have to match exactly, which works because the mix copies a clip unchanged at step
    // 1, full volume and below the limiter's ceiling. Each search starts behind the last find, so
    // the lines must also come in order and without overlap.
    place = std::search(place, left.end(), line.begin(), line.end());
    ASSERT_NE(place, left.end()) << "a line of " << line.size() << " samples is not whole";
    place += int64_t(line.size());
  }
}

// 2000 samples last about 42 ms and each frame 300 ms, so the knock begins and ends between two
// frames. It must be in Begun exactly once over the four frames, neither missed nor repeated.
TEST_F(SoundDeviceTest, AShortSoundIsToldOfThoughItEndsWithinOneFrame) {
  const CardFixture card;
  AudioFixture audio({.Stepped = false});
  AudioSource& door = SceneObject::Create("Door").AddComponent<AudioSource>();
  door.SetClip(audio.MakeClip("knock", 2000));
  Frame(0);
  door.Play();
  size_t told = 0;
  for (int i = 0; i < 4; ++i) {
    Frame(300);
    told += Audio::Begun().size();
  }
  EXPECT_EQ(told, 1u);
}

// Its card is a pipe that breaks when nobody reads it any more.
TEST_F(SoundDeviceTest, ALineGoesOnWithoutTheCardAndWithTheNextOne) {
  // Writing to a pipe without a reader raises SIGPIPE, which would end the whole test program;
  // ignored, it becomes a failed write.
  signal(SIGPIPE, SIG_IGN);
  const std::string pipe = File + ".pipe";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  const CardFixture card(pipe);
  // Opening a pipe for reading waits for a writer, hence the extra thread. It takes a tenth of a
  // second, 4800 pairs or 38400 bytes, and then the temporary stream closes and so breaks the
  // pipe.
  const std::jthread reader([&] {
    std::vector<char> heard(size_t(SoundRate) / 10 * 2 * sizeof(float));
    std::ifstream(pipe, std::ios::binary).read(heard.data(), std::streamsize(heard.size()));
  });
  std::vector<float> line;
  {
    AudioFixture audio({.Stepped = false});
    const Handle<AudioClip> clip = audio.MakeClip("line", 10 * SoundRate);
    line = DecodedSound(clip->Open()).Samples;
    AudioSource& narrator = SceneObject::Create("Narrator").AddComponent<AudioSource>();
    int told = 0;
    Log::Written.Add(&narrator, [&](const LogLine& one) { told += one.Text.find("sound card") != std::string::npos; });
    narrator.SetClip(clip);
    narrator.Play();
    Frame(0);
    // This removes the name only; what has the pipe open goes on using it.
    std::filesystem::remove(pipe);
    ASSERT_TRUE(Audio::HasDevice());
    card.RemoveSpare();
    while (Audio::HasDevice()) Frame(10);
    const double pulled = narrator.Time();
    // Five frames of 0.02 seconds make the 0.1 seconds expected below, now that no card moves the
    // clock.
    for (int i = 0; i < 5; ++i) FrameLoop::RunFrame(0.02f);
    EXPECT_NEAR(narrator.Time(), pulled + 0.1, 0.001) << "the clock goes on with the frames";
    EXPECT_EQ(told, 1);

    card.UseFile(File);
    // A zeroed event has iscapture 0 and so passes for a playback device. SDL shows pushed events
    // to its watches, which is how the device code learns of it.
    SDL_Event added{};
    added.type = SDL_AUDIODEVICEADDED;
    SDL_PushEvent(&added);
    Frame(0);
    ASSERT_TRUE(Audio::HasDevice());
    const int64_t found = narrator.Sample();
    EXPECT_GE(narrator.Time(), pulled + 0.099);
    LetRingOut();
    App::Tell(App::Report::Left);
    Frame(0);
    // Leaving holds the device, so the 150 ms asleep must not show in the clock: the comparison
    // after coming back is exact.
    const double left = Audio::Now();
    std::this_thread::sleep_for(std::chrono::milliseconds(150));
    App::Tell(App::Report::CameBack);
    Frame(0);
    EXPECT_EQ(Audio::Now(), left);
    LetRingOut();
    // Keeps the part of the line that the second card must have played: from one block after it
    // was found up to the sample reached now. The ring-out that follows gives the last of these
    // time to arrive in the file.
    line = {line.begin() + found + BlockFrames, line.begin() + narrator.Sample()};
    LetRingOut();
  }
  std::vector<float> heard = Heard();
  // Zeros that belong to the clip itself must go as well, so both sides are stripped; otherwise
  // the two would no longer line up.
  for (std::vector<float>* samples : {&heard, &line}) std::erase(*samples, 0.0f);  // the time in the background
  EXPECT_NE(std::search(heard.begin(), heard.end(), line.begin(), line.end()), heard.end());
}

// Rounds of sounds that begin together, each round when the last has ended; the frame in which each sound ends.
std::vector<int> EndsOfAPlay(bool isStepped) {
  AudioFixture audio({.Stepped = isStepped});
  const Handle<AudioClip> clips[] = {audio.MakeClip("short", 6000), audio.MakeClip("long", 21000)};
  std::vector<Ref<AudioSource>> sources;
  for (int i = 0; i < 4; ++i) sources.push_back(SceneObject::Create("Source").AddComponent<AudioSource>());
  int frames = 0;
  const auto frame = [&] {
    // A frame is 10 ms of game time in one run and at least 1 ms of real time in the other, so the
    // frame numbers of the two runs cannot be compared directly, only their order.
    isStepped ? FrameLoop::RunFrame(0.01f) : SoundDeviceTest::Frame(1);
    ++frames;
  };
  frame();
  EXPECT_EQ(Audio::HasDevice(), !isStepped);
  // The seed is the same for both runs and no draw depends on how many frames pass, so both are
  // given the same sounds, pitches, delays and stops.
  std::minstd_rand random(3);
  std::vector<int> ends;
  for (int round = 0; round < audio.SecondsToPlay(6) / 0.55; ++round) {
    const bool pauses = round % 3 == 0;
    for (const Ref<AudioSource>& source : sources) {
      source->Settings.Pitch = 0.7f + float(random() % 8) * 0.1f;
      source->SetClip(clips[random() % 2]);
      random() % 4 ? source->PlayDelayed(double(random() % 30) / 100) : source->PlayOneShot(clips[random() % 2]);
      if (!pauses && random() % 3 == 0) source->StopAt(Audio::Now() + double(random() % 50) / 100);
    }
    const size_t first = ends.size();
    // The new entries are 0, which means still playing. A frame has already run before the first
    // round, so no real end can be 0.
    ends.resize(first + sources.size());
    for (int step = 0; std::count(ends.begin() + long(first), ends.end(), 0); ++step) {
      // The pause lasts for a single frame, and falls in every third round, in which no source
      // gets a StopAt.
      if (pauses && step == 5) {
        for (const Ref<AudioSource>& source : sources) source->Pause();
        frame();
        for (const Ref<AudioSource>& source : sources) source->Unpause();
      }
      frame();
      for (size_t i = 0; i < sources.size(); ++i)
        if (!ends[first + i] && !sources[i]->IsPlaying()) ends[first + i] = frames;
    }
  }
  return ends;
}

TEST_F(SoundDeviceTest, SoundsEndInTheOrderThatTheyHaveWithoutIt) {
  const CardFixture card("/dev/null", 1);
  const std::vector<int> stepped = EndsOfAPlay(true), heard = EndsOfAPlay(false);
  ASSERT_EQ(heard.size(), stepped.size());
  // Fails only if a pair is strictly reversed. Ends at frames 10 and 12 stepped may be 95 and 95
  // on the card, but not 96 and 95.
  for (size_t i = 0; i < stepped.size(); ++i)
    for (size_t k = 0; k < stepped.size(); ++k) ASSERT_FALSE(stepped[i] < stepped[k] && heard[i] > heard[k]) << i;
}

// Remembers its last block, as an echo does.
struct Echo : IAudioFilter {
  // Maker is the thread that constructed the filter, here the test's own. The last reference must
  // therefore be dropped there and not by the mix.
  ~Echo() override {
    EXPECT_EQ(std::this_thread::get_id(), Maker) << "freed on the card's thread";
    ++Freed;
  }
  void Process(std::span<float> stereo) override {
    // Hands out the previous block and keeps this one. Last has room for exactly one stereo block,
    // so a longer span would run past its end.
    std::swap_ranges(stereo.begin(), stereo.end(), Last.begin());
    ++Blocks;
  }
  static inline int Freed = 0;
  static inline std::atomic<int> Blocks = 0;
  const std::thread::id Maker = std::this_thread::get_id();
  std::vector<float> Last = std::vector<float>(2 * BlockFrames);
};

TEST_F(SoundDeviceTest, FiltersGoWhileTheyAreHeard) {
  const CardFixture card("/dev/null", 0);
  AudioFixture audio({.Stepped = false});
  AudioSource& source = SceneObject::Create("Source").AddComponent<AudioSource>();
  source.SetClip(audio.MakeClip("tone", 9000));
  source.Loop = true;
  source.Play();
  Echo::Freed = 0;
  for (int i = 0; i < 1000; ++i) {
    LowPassFilter& low = source.OwnObject().AddComponent<LowPassFilter>();
    AudioFilterSlot& slot = source.OwnObject().AddComponent<AudioFilterSlot>();
    low.Cutoff = 900;
    slot.Filter = std::make_shared<Echo>();
    // The count is shared by all echoes, so it is read before the frame that can bring this one
    // into the mix.
    const int blocks = Echo::Blocks;
    Frame(0);
    ASSERT_TRUE(Audio::HasDevice());
    while (i % 10 == 0 && Echo::Blocks < blocks + 2) std::this_thread::yield();  // this one is surely heard
    // No frame runs between hearing and destroying, so the card's thread may be inside the filter
    // at this moment.
    DestroyNow(low);
    DestroyNow(slot);
  }
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_GE(Echo::Freed, 1000 - 3) << "only the mix's three lists still hold any";
}
}  // namespace
