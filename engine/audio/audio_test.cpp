#include "audio/audio.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "audio/filters.h"
#include "audio/mixer.h"
#include "authored/node_text.h"
#include "device/app.h"
#include "object/log.h"
#include "render/camera.h"

namespace {
struct AudioTest : testing::Test, AudioFixture {
  static AudioSource& MakeSource(std::string name, Handle<AudioClip> clip = {}) {
    AudioSource& source = SceneObject::Create(std::move(name)).AddComponent<AudioSource>();
    source.SetClip(std::move(clip));
    return source;
  }
  // The left ear's samples.
  static std::vector<float> Heard() {
    const std::vector<float> stereo = Audio::StopCapture();
    std::vector<float> left(stereo.size() / 2);
    for (size_t i = 0; i < left.size(); ++i) left[i] = stereo[2 * i];
    return left;
  }
  static std::vector<float> SamplesOf(const Handle<AudioClip>& clip) { return DecodedSound(clip->Open()).Samples; }
  static void Append(std::vector<float>& all, const std::vector<float>& more) {
    all.insert(all.end(), more.begin(), more.end());
  }
  // Where they first differ; -1 if the first is the start of the second.
  static int64_t Difference(const std::vector<float>& part, const std::vector<float>& whole, float tolerance = 0) {
    for (size_t i = 0; i < part.size(); ++i)
      if (i >= whole.size() || !(std::abs(part[i] - whole[i]) <= tolerance)) return int64_t(i);
    return -1;
  }
};

TEST_F(AudioTest, LoopFollowsItsIntroWithoutSeamAlsoAfterAPause) {
  const Handle<AudioClip> intro = MakeClip("intro", 20011), loop = MakeClip("loop", 7001);
  std::vector<float> expected = SamplesOf(intro);
  for (int i = 0; i < 4; ++i) Append(expected, SamplesOf(loop));

  for (const int pausedFrames : {0, 3}) {
    AudioSource& first = MakeSource("Intro", intro);
    AudioSource& second = MakeSource("Loop", loop);
    second.Loop = true;
    FrameLoop::RunFrame(0.0123f);
    Audio::StartCapture();
    first.Play();
    second.PlayDelayed(intro->Length());

    FrameLoop::RunFrame(0.1f);
    if (pausedFrames > 0) {
      first.Pause();
      second.Pause();
      for (int i = 0; i < pausedFrames; ++i) FrameLoop::RunFrame(0.1f);
      first.Unpause();
      second.Unpause();
    }
    for (int i = 0; i < 60; ++i) FrameLoop::RunFrame(i % 2 ? 0.003f : 0.0371f);
    std::vector<float> heard = Heard();

    if (pausedFrames > 0) {  // what died away and what came back lie over each other, and are the clip again
      const auto pause = heard.begin() + 4800;
      const int64_t length = pausedFrames * 4800;
      for (int i = 0; i < 256; ++i) pause[length + i] += pause[i];
      EXPECT_TRUE(std::all_of(pause + 256, pause + length, [](float s) { return s == 0; }));
      heard.erase(pause, pause + length);
    }
    heard.resize(expected.size());
    EXPECT_EQ(Difference(heard, expected, 1e-6f), -1) << pausedFrames << " frames of pause";
    first.Stop();
    second.Stop();
    FrameLoop::RunFrame(0.1f);
  }
}

TEST_F(AudioTest, CallsInEveryState) {
  using Call = std::function<void(AudioSource&)>;
  const Handle<AudioClip> clip = MakeClip("clip", 48000);
  const std::vector<std::pair<std::string, Call>> states = {
      {"stopped", [](AudioSource& s) { s.SetSample(100); }},
      {"scheduled", [](AudioSource& s) { s.PlayDelayed(1); }},
      {"playing", [](AudioSource& s) { s.Play(); }},
      {"paused", [](AudioSource& s) { s.Play(); }},
      {"one-shot", [&](AudioSource& s) { s.PlayOneShot(clip); }},
      {"inactive", [](AudioSource& s) { s.OwnObject().SetActive(false); }},
  };
  struct Row {
    std::string Name;
    Call Does;
    std::vector<std::string> Expected;  // in each state, 4800 samples later
  };
  const std::vector<Row> rows = {
      {"Play", [](AudioSource& s) { s.Play(); }, {"on 4900", "on 4800", "on 4800", "on 19200", "on 4800", "off 0"}},
      {"PlayOneShot",
       [&](AudioSource& s) { s.PlayOneShot(clip); },
       {"on 100", "on 0", "on 19200", "off 14400", "on 0", "off 0"}},
      {"PlayAt",
       [](AudioSource& s) { s.PlayAt(Audio::Now() + 0.05); },
       {"on 2500", "on 2400", "on 2400", "on 2400", "on 2400", "off 0"}},
      {"PlayAt, gone by",
       [](AudioSource& s) { s.PlayAt(-5); },
       {"on 4900", "on 4800", "on 4800", "on 4800", "on 4800", "off 0"}},
      {"StopAt",
       [](AudioSource& s) { s.StopAt(Audio::Now() + 0.05); },
       {"off 100", "off 0", "off 0", "off 14400", "on 0", "off 0"}},
      {"StopAt, never",
       [](AudioSource& s) { s.StopAt(std::numeric_limits<double>::max()); },
       {"off 100", "on 0", "on 19200", "off 14400", "on 0", "off 0"}},
      {"Pause", [](AudioSource& s) { s.Pause(); }, {"off 100", "off 0", "off 14400", "off 14400", "off 0", "off 0"}},
      {"Unpause", [](AudioSource& s) { s.Unpause(); }, {"off 100", "on 0", "on 19200", "on 19200", "on 0", "off 0"}},
      {"Stop", [](AudioSource& s) { s.Stop(); }, {"off 0", "off 0", "off 0", "off 0", "off 0", "off 0"}},
      {"SetSample",
       [](AudioSource& s) { s.SetSample(9600); },
       {"off 9600", "on 9600", "on 14400", "off 9600", "on 9600", "off 9600"}},
      {"SetClip, none", [](AudioSource& s) { s.SetClip({}); }, {"off 0", "off 0", "off 0", "off 0", "on 0", "off 0"}},
      {"SetClip, the same",
       [&](AudioSource& s) { s.SetClip(clip); },
       {"off 100", "on 0", "on 19200", "off 14400", "on 0", "off 0"}},
  };
  for (const Row& row : rows) {
    for (size_t i = 0; i < states.size(); ++i) {
      AudioSource& source = MakeSource("Source", clip);
      states[i].second(source);
      for (int frame = 0; frame < 3; ++frame) FrameLoop::RunFrame(0.1f);
      if (states[i].first == "paused") source.Pause();
      row.Does(source);
      FrameLoop::RunFrame(0.1f);
      EXPECT_EQ((source.IsPlaying() ? "on " : "off ") + std::to_string(source.Sample()), row.Expected[i])
          << row.Name << " while " << states[i].first;
      DestroyNow(source.OwnObject());
    }
  }
}

TEST_F(AudioTest, PositionIsZeroAfterAnEndAndALoopFallsOnlyWhenItWraps) {
  const Handle<AudioClip> clip = MakeClip("clip", 9600);
  AudioSource& source = MakeSource("Source", clip);
  source.Loop = true;
  source.Settings.Pitch = 1.3f;
  source.Play();
  int wraps = 0;
  double last = 0;
  for (int i = 0; i < 200; ++i) {
    FrameLoop::RunFrame(0.01f);
    wraps += source.Time() < last;
    last = source.Time();
  }
  EXPECT_EQ(wraps, 12);  // 2 s of 0.2 s / 1.3; it is just before the 13th
  source.Loop = false;
  FrameLoop::RunFrame(0.001f);
  EXPECT_TRUE(source.IsPlaying()) << "the running pass ends first";
  FrameLoop::RunFrame(0.2f);
  EXPECT_FALSE(source.IsPlaying());
  EXPECT_EQ(source.Time(), 0);
}

TEST_F(AudioTest, PlaysWheneverItBecomesActive) {
  const Handle<AudioClip> clip = MakeClip("clip", 48000);
  AudioSource& source = MakeSource("Source", clip);
  EXPECT_FALSE(source.IsPlaying()) << "it was active before it had a clip";
  source.OwnObject().SetActive(false);
  source.OwnObject().SetActive(true);
  EXPECT_TRUE(source.IsPlaying());
  source.OwnObject().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
  source.Settings.PlayOnActivation = false;
  source.OwnObject().SetActive(true);
  EXPECT_FALSE(source.IsPlaying());
}

// Eight children's worth of sounds at random; what the game can read of them, frame by frame.
std::vector<std::string> PlayAtRandom(bool isHeard) {
  AudioFixture audio;
  const Handle<AudioClip> clips[] = {audio.MakeClip("short", 6000), audio.MakeClip("long", 70000)};
  std::vector<Ref<AudioSource>> sources;
  for (int i = 0; i < 8; ++i) sources.push_back(SceneObject::Create("Source").AddComponent<AudioSource>());
  if (isHeard) Audio::StartCapture();
  std::minstd_rand random(3);
  std::vector<std::string> seen;
  while (Audio::Now() < audio.SecondsToPlay(60)) {
    AudioSource& source = *sources[random() % 8];
    source.Settings.Pitch = 0.5f + float(random() % 10) * 0.1f;
    if (random() % 4 == 0) source.SetClip(clips[random() % 2]);
    switch (random() % 8) {
      case 0: source.Play(); break;
      case 1: source.PlayOneShot(clips[random() % 2]); break;
      case 2: source.PlayDelayed(double(random() % 100) / 100); break;
      case 3: source.StopAt(Audio::Now() + double(random() % 100) / 100); break;
      case 4: source.Pause(); break;
      case 5: source.Unpause(); break;
      case 6: source.Loop = !source.Loop; break;
      case 7: source.Stop(); break;
    }
    FrameLoop::RunFrame(0.002f + 0.001f * float(random() % 60));
    std::string state;
    for (const Ref<AudioSource>& one : sources)
      state += (one->IsPlaying() ? "on " : "off ") + std::to_string(one->Sample()) + " ";
    seen.push_back(std::move(state));
  }
  return seen;
}

TEST(AudioPlay, IsTheSameWhetherSomebodyListensOrNot) { EXPECT_EQ(PlayAtRandom(false), PlayAtRandom(true)); }

struct MixerTest : AudioTest {
  static Node Authored(const char* text) {
    Mistakes none;
    return *ParseAuthored(text, "test.mixer.json", none);
  }
  const Handle<AudioMixer> Mixer = AudioMixer::Make("main", Authored(R"({
    "groups": { "Master": { "Effects": {}, "Music": { "Dance0": {}, "Dance1": {}, "Dance2": {}, "Dance3": {} } } },
    "parameters": { "EffectsVolume": "Effects", "MusicVolume": "Music" },
    "snapshots": { "Mute": { "Dance0": -80, "Dance1": -80, "Dance2": -80, "Dance3": -80 },
                   "Track0": { "Dance0": 0, "Dance1": -80, "Dance2": -80, "Dance3": -80 },
                   "Track1": { "Dance0": -80, "Dance1": 0, "Dance2": -80, "Dance3": -80 },
                   "Track2": { "Dance0": -80, "Dance1": -80, "Dance2": 0, "Dance3": -80 },
                   "Track3": { "Dance0": -80, "Dance1": -80, "Dance2": -80, "Dance3": 0 } } })"));
};

// All four play the same music and exactly one is heard, so that any drift or hole shows as another sum.
TEST_F(MixerTest, TracksStayTogetherWhileSnapshotsChange) {
  const Bytes music = Encode(12 * 48000);  // long enough to be decoded while it plays
  const std::vector<float> once = AudioFixture::SamplesOf(music);
  const Handle<AudioClip> clip = AudioClip::Make("music", music);
  for (int i = 0; i < 4; ++i) {
    AudioSource& source = MakeSource("Track", clip);
    source.Output = Mixer->FindGroup("Dance" + std::to_string(i));
    source.Loop = true;
    source.Play();
  }
  Mixer->TransitionTo("Track0", 0);
  Audio::StartCapture();
  std::mt19937 random(5);
  for (int i = 0; Audio::Now() < SecondsToPlay(27); ++i) {
    FrameLoop::RunFrame(0.002f + 0.0001f * float(random() % 900));
    if (i % 3) continue;
    Mixer->TransitionTo("Mute", 0);
    Mixer->TransitionTo("Track" + std::to_string(random() % 4), random() % 2 ? 0 : 0.3f);
  }
  std::vector<float> expected;
  const std::vector<float> heard = Heard();
  while (expected.size() < heard.size()) Append(expected, once);
  EXPECT_GT(heard.size(), once.size());
  EXPECT_EQ(Difference(heard, expected, 1e-5f), -1);
}

TEST_F(MixerTest, ParameterSilencesItsGroupWhateverSnapshotsSay) {
  const Handle<AudioClip> clip = MakeClip("clip", 48000);
  AudioSource& music = MakeSource("Music", clip);
  AudioSource& effect = MakeSource("Effect", clip);
  music.Output = Mixer->FindGroup("Dance1");
  effect.Output = Mixer->FindGroup("Effects");
  music.Play();
  effect.Play();
  EXPECT_TRUE(Mixer->SetParameter("MusicVolume", -80));
  EXPECT_FALSE(Mixer->SetParameter("musicvolume", 0));
  const auto capture = [&](const char* group) {
    Audio::StartCapture(Mixer->FindGroup(group));
    Mixer->TransitionTo("Track1", 0);
    for (int i = 0; i < 5; ++i) FrameLoop::RunFrame(0.05f);
    return Heard();
  };
  const std::vector<float> silent = capture("Music");
  EXPECT_EQ(silent.size(), 12000u);
  EXPECT_TRUE(std::all_of(silent.begin(), silent.end(), [](float s) { return s == 0; }));
  std::vector<float> expected = SamplesOf(clip);
  expected.erase(expected.begin(), expected.begin() + 12000);
  EXPECT_EQ(Difference(capture("Master"), expected), -1) << "the others are untouched";
}

TEST_F(MixerTest, ACaptureHearsNothingOfTheOneBefore) {
  AudioSource& music = MakeSource("Music", MakeClip("clip", 48000));
  music.Output = Mixer->FindGroup("Music");
  music.Play();
  const auto peak = [] {
    Audio::StartCapture();
    FrameLoop::RunFrame(0.1f);
    return std::ranges::max(Heard());
  };
  EXPECT_GT(peak(), 0.1f);
  Mixer->SetParameter("MusicVolume", -80);
  FrameLoop::RunFrame(0.1f);
  EXPECT_EQ(peak(), 0);
}

TEST_F(MixerTest, GroupsKnowWhatIsBelowAndMixersFeedGroups) {
  const auto group = [&](const char* name) { return Mixer->FindGroup(name); };
  EXPECT_TRUE(group("Master")->Contains(*group("Dance2")));
  EXPECT_TRUE(group("Music")->Contains(*group("Music")));
  EXPECT_FALSE(group("Music")->Contains(*group("Effects")));
  EXPECT_FALSE(group("music"));

  const Handle<AudioMixer> room = AudioMixer::Make("room", Authored(R"({ "groups": { "Taps": {} } })"));
  room->SetOutput(group("Effects"));
  Mixer->SetParameter("EffectsVolume", -20);
  EXPECT_NEAR(room->FindGroup("Taps")->Gain(), 0.1f, 1e-6f);
  EXPECT_THROW(Mixer->SetOutput(room->FindGroup("Taps")), ArgumentError);
  EXPECT_THROW(AudioMixer::Make("bad", Authored(R"({ "groups": {}, "parameters": { "A": "B" } })")), FormatError);
}

TEST_F(AudioTest, DataNamesGroups) {
  constexpr const char *MixerType = "Vantor.Engine.AudioMixer", *GroupType = "Vantor.Engine.AudioGroup";
  AssetFixture assets;
  assets.Add<AudioMixer>("main", R"({ "groups": { "Effects": {} }, "parameters": { "Volume": "Effects" } })");
  assets.Add<NamedAudioGroup>("main#Effects", R"({ "Mixer": "#0", "Group": "Effects" })", {{"main", MixerType}});
  assets.Add<AudioMixer>("room", R"({ "groups": { "Taps": {} }, "output": "#0" })", {{"main#Effects", GroupType}});
  assets.Add<NamedAudioGroup>("room#Taps", R"({ "Mixer": "#0", "Group": "Taps" })", {{"room", MixerType}});
  assets.Add<Template>("tap", R"({ "components": { "AudioSource": { "Output": "#0" } } })", {{"room#Taps", GroupType}});
  assets.Use();
  const Request<Ref<SceneObject>> tap = Assets::Instantiate("tap");
  assets.Frame(3);
  const Ref<AudioGroup> output = tap.Result()->GetComponent<AudioSource>()->Output;
  ASSERT_TRUE(output);
  EXPECT_EQ(output->Name, "Taps");
  Packaged::Find<AudioMixer>("main")->SetParameter("Volume", -20);
  EXPECT_NEAR(output->Gain(), 0.1f, 1e-6f);
}

TEST_F(AudioTest, AClipThatDoesNotOpenIsToldAndMissing) {
  AssetFixture assets;
  assets.Add<AudioClip>("sounds/pop", R"({ "no": "sound" })");
  assets.Use();
  AudioSource& source = MakeSource("Source");
  std::string told;
  Log::Written.Add(&source, [&](const LogLine& line) { told += line.Text; });
  source.SetClip(Packaged::Find<AudioClip>("sounds/pop"));
  source.Play();
  EXPECT_FALSE(source.Clip());
  EXPECT_FALSE(source.IsPlaying());
  EXPECT_NE(told.find("sounds/pop"), std::string::npos) << told;
}

TEST_F(AudioTest, SettingsThatAreNoNumbersSpoilNothing) {
  const Handle<AudioClip> clip = MakeClip("clip", 48000);
  MakeSource("Sound", clip).Play();
  for (float SourceSettings::*setting : {&SourceSettings::Volume, &SourceSettings::Pitch, &SourceSettings::Pan}) {
    AudioSource& source = MakeSource("Spoilt", clip);
    source.Settings.*setting = NAN;
    source.SetTime(NAN);
    source.Play();
  }
  Audio::StartCapture();
  FrameLoop::RunFrame(0.1f);
  EXPECT_EQ(Difference(Heard(), SamplesOf(clip), 0.05f), -1);
}

TEST_F(AudioTest, ManyLoudSoundsStayBelowFullScaleAndDieWithoutAClick) {
  const Handle<AudioClip> clip = MakeClip("clip", 48000);
  std::vector<Ref<AudioSource>> sources;
  for (int i = 0; i < 16; ++i) {
    sources.push_back(MakeSource("Loud", clip));
    sources.back()->Play();
  }
  Audio::StartCapture();
  for (int i = 0; i < 10; ++i) FrameLoop::RunFrame(0.02f);
  const std::vector<float> loud = Heard();
  const auto [low, high] = std::minmax_element(loud.begin(), loud.end());
  EXPECT_GT(*high, 0.9f);
  EXPECT_LT(*high, 0.96f);
  EXPECT_GT(*low, -0.96f);
  for (size_t i = 4; i < loud.size(); ++i)
    EXPECT_FALSE(std::abs(loud[i]) > 0.94f && loud[i] == loud[i - 2] && loud[i] == loud[i - 4]) << "cut off at " << i;

  for (int i = 1; i < 16; ++i) sources[size_t(i)]->Stop();
  for (int i = 0; i < 15; ++i) FrameLoop::RunFrame(0.02f);  // the limiter has let go
  Audio::StartCapture();
  FrameLoop::RunFrame(0.0201f);
  DestroyNow(sources[0]->OwnObject());
  for (int i = 0; i < 3; ++i) FrameLoop::RunFrame(0.02f);
  const std::vector<float> dying = Heard();
  float step = 0;
  for (size_t i = 1; i < dying.size(); ++i) step = std::max(step, std::abs(dying[i] - dying[i - 1]));
  EXPECT_LT(step, 0.03f);  // the tone's own is 0.014
  EXPECT_EQ(dying.back(), 0);
}

TEST_F(AudioTest, ALineGoesOnWhereItWasAfterTheBackground) {
  const Handle<AudioClip> clip = MakeClip("clip", 48000);
  AudioSource& source = MakeSource("Narrator", clip);
  source.Play();
  FrameLoop::RunFrame(0.1f);
  App::Tell(App::Report::Left);
  FrameLoop::RunFrame(0.1f);
  const double left = Audio::Now();
  App::Tell(App::Report::CameBack);
  FrameLoop::RunFrame(30);
  EXPECT_EQ(Audio::Now(), left);
  FrameLoop::RunFrame(0.1f);
  EXPECT_NEAR(source.Time(), 0.3, 0.001);
}

TEST_F(AudioTest, ListenerHearsDistanceAndSide) {
  const Handle<AudioClip> clip = MakeClip("clip", 48000);
  AudioSource& source = MakeSource("Bell", clip);
  source.Settings.SpatialBlend = 1;
  SceneObject::Create("Head").AddComponent<AudioListener>();
  const auto loudness = [&](Vec3 place) {
    source.OwnObject().SetPosition(place);
    source.Play();
    Audio::StartCapture();
    for (int i = 0; i < 5; ++i) FrameLoop::RunFrame(0.02f);
    const std::vector<float> heard = Audio::StopCapture();
    Vec2 peaks;
    for (size_t i = 0; i < heard.size(); ++i) peaks[int(i % 2)] = std::max(peaks[int(i % 2)], std::abs(heard[i]));
    source.Stop();
    FrameLoop::RunFrame(0.02f);
    return peaks / 0.4f;
  };
  struct Case {
    Vec3 Place;
    float Left, Right;
  };
  for (const auto& [place, left, right] : {Case{{0, 0, 0.5f}, 1, 1}, Case{{0, 0, 4}, 0.25f, 0.25f},
                                           Case{{0, 0, 90}, 0.05f, 0.05f}, Case{{2, 0, 0}, 0.167f, 0.5f}}) {
    const Vec2 heard = loudness(place);
    EXPECT_NEAR(heard.x, left, 0.05f * left + 0.01f) << place.x << " " << place.z;
    EXPECT_NEAR(heard.y, right, 0.05f * right + 0.01f) << place.x << " " << place.z;
  }
}

TEST_F(AudioTest, EarsOnACameraHearThingsWhereThePictureShowsThem) {
  SceneObject& head = SceneObject::Create("Head");
  Camera& camera = head.AddComponent<Camera>();
  camera.FieldOfView = 23.3f;
  camera.SetAspect(16 / 9.0f);
  head.AddComponent<AudioListener>();
  const float edge = 8 * std::tan(glm::radians(camera.FieldOfView / 2)) * camera.Aspect();
  for (const auto& [place, pan] : {std::pair{Vec3(0, 1, 8), 0.0f},
                                   {{-edge, 0, 8}, -2 / 3.0f},
                                   {{edge / 2, 0, 8}, 1 / 3.0f},
                                   {{3 * edge, 0, 8}, 2 / 3.0f},
                                   {{0.1f, 0, -6}, 0.0f}})
    EXPECT_NEAR(AudioListener::PanOf(place), pan, 0.02f) << place.x;
}

struct Inverter : IAudioFilter {
  void Process(std::span<float> stereo) override {
    Frames = stereo.size() / 2;
    for (float& sample : stereo) sample = -sample;
  }
  size_t Frames = 0;
};

TEST_F(AudioTest, FiltersChangeTheirObjectsSoundOnly) {
  const Handle<AudioClip> clip = MakeClip("clip", 48000);
  const std::vector<float> samples = SamplesOf(clip);
  AudioSource& source = MakeSource("Radio", clip);
  const auto filter = std::make_shared<Inverter>();
  source.OwnObject().AddComponent<AudioFilterSlot>().Filter = filter;
  AudioSource& other = MakeSource("Other", clip);
  const auto play = [&] {
    source.Play();
    Audio::StartCapture();
    for (int i = 0; i < 5; ++i) FrameLoop::RunFrame(0.02f);
    std::vector<float> heard = Heard();
    source.Stop();
    FrameLoop::RunFrame(0.02f);
    return heard;
  };
  std::vector<float> inverted = play();
  EXPECT_EQ(filter->Frames, 512u);
  for (float& sample : inverted) sample = -sample;
  EXPECT_EQ(Difference(inverted, samples), -1);

  other.Play();
  const std::vector<float> cancelled = play();
  EXPECT_TRUE(std::all_of(cancelled.begin(), cancelled.end(), [](float s) { return s == 0; }));
  other.Stop();

  source.GetComponent<AudioFilterSlot>()->SetEnabled(false);
  source.OwnObject().AddComponent<LowPassFilter>().Cutoff = 24;  // a tenth of the tone
  const std::vector<float> dull = play();
  EXPECT_LT(*std::max_element(dull.begin() + 2400, dull.end()), 0.04f);
}
}  // namespace
