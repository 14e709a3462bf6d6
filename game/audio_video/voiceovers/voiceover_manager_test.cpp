#include "game/audio_video/voiceovers/voiceover_manager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "assets/asset_fixture.h"
#include "audio/audio_fixture.h"
#include "authored/node_text.h"
#include "device/app.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/service/mixer_audio_service.h"
#include "game/audio_video/voiceovers/voiceover_maps.h"
#include "game/content/loading/sync_asset_loader.h"
#include "game/core/services/core_services.h"
#include "game/core/time/pause_manager.h"

struct SpokenLine : VoiceoverResource {
  Handle<AudioClip> Clip;
  Handle<AudioClip> FindClip(std::string_view) override { return Clip; }
};

struct VoiceoverManagerTest : testing::Test {
  AudioFixture Sound;
  Ref<AudioSource> Narrator = AudioManager::Instance().NarratorAudioSource();
  VoiceoverManager& Manager = VoiceoverManager::Instance();
  Object Listener;
  std::string Told;

  VoiceoverManagerTest() {
    const auto tell = [this](const char* what) {
      return [this, what](const ManagedVoiceover& voiceover) { Told += voiceover.Resource->Name() + what; };
    };
    VoiceoverManager::VoiceoverStarted.Add(&Listener, tell(" begins, "));
    VoiceoverManager::VoiceoverEnded.Add(&Listener, tell(" ends, "));
    VoiceoverManager::VoiceoverIgnored.Add(&Listener, tell(" ignored, "));
  }

  static Handle<SpokenLine> Line(const char* name, float seconds = 1) {
    const auto line = MakeAsset<SpokenLine>(name);
    if (seconds > 0) line->Clip = AudioFixture::MakeClip(name, int64_t(double(seconds) * 48000));
    return line;
  }
  static void Run(float seconds) {
    for (int i = 0; i < std::lround(seconds * 60); ++i) FrameLoop::RunFrame(1 / 60.0f);
  }
  std::string ToldAfter(float seconds) {
    Run(seconds);
    return std::exchange(Told, "");
  }
};

struct Asked {
  enum Speaker { Nobody, Somebody, ItWasJustSaid } While;
  VoiceoverInterruptPriority Priority;
  bool IsForced, IsQueueable, IsSameLine;
  const char *HeardAtOnce, *Told;
};

class VoiceoverArbitration : public VoiceoverManagerTest, public testing::WithParamInterface<Asked> {};

// Old has a second to go, New two.
constexpr auto Medium = VoiceoverInterruptPriority::Medium, High = VoiceoverInterruptPriority::High;
INSTANTIATE_TEST_SUITE_P(
    , VoiceoverArbitration,
    testing::Values(
        Asked{Asked::Nobody, Medium, false, false, false, "New", "New begins, New ends, "},
        Asked{Asked::Nobody, High, true, true, false, "New", "New begins, New ends, "},
        Asked{Asked::Somebody, Medium, false, false, false, "Old", "New ignored, New begins, New ends, Old ends, "},
        Asked{Asked::Somebody, Medium, false, true, false, "Old", "Old ends, New begins, New ends, "},
        Asked{Asked::Somebody, High, false, false, false, "New", "Old ends, New begins, New ends, "},
        Asked{Asked::Somebody, High, false, true, false, "Old", "Old ends, New begins, New ends, "},
        Asked{Asked::Somebody, Medium, true, false, false, "New", "Old ends, New begins, New ends, "},
        Asked{Asked::Somebody, High, true, true, true, "Old", "Old ignored, Old begins, Old ends, Old ends, "},
        Asked{Asked::ItWasJustSaid, High, true, true, true, "Old", "Old ignored, Old begins, Old ends, "},
        Asked{Asked::ItWasJustSaid, Medium, false, false, false, "New", "New begins, New ends, "}));

TEST_P(VoiceoverArbitration, TellsWhatBecomesOfARequest) {
  const Asked asked = GetParam();
  const Handle<SpokenLine> old = Line("Old"), other = Line("New", 2);
  const Handle<SpokenLine> wanted = asked.IsSameLine ? old : other;
  wanted->Priority = asked.Priority;
  wanted->IsForced = asked.IsForced;
  wanted->IsQueueable = asked.IsQueueable;
  if (asked.While == Asked::ItWasJustSaid) old->DisableDuration = 5;
  if (asked.While != Asked::Nobody) Manager.Play(old);
  Run(asked.While == Asked::ItWasJustSaid ? 1.5f : 0.2f);
  Told.clear();

  Manager.Play(wanted);
  Run(0.1f);
  EXPECT_EQ(Narrator->Clip()->Name(), asked.HeardAtOnce);
  EXPECT_EQ(ToldAfter(4), asked.Told);
  EXPECT_FALSE(Manager.IsPlaying());
}

TEST_F(VoiceoverManagerTest, AQueueWaitsForWhoeverInterrupts) {
  const Handle<SpokenLine> first = Line("First"), second = Line("Second"), urgent = Line("Urgent");
  second->IsQueueable = true;
  urgent->Priority = High;
  Manager.Play(first);
  Run(0.1f);
  Manager.Play(second);
  Run(0.1f);
  Manager.Play(urgent);
  EXPECT_EQ(ToldAfter(0.5f), "First begins, First ends, Urgent begins, ");
  EXPECT_EQ(Narrator->Clip(), urgent->Clip);
  EXPECT_EQ(ToldAfter(0.8f), "Urgent ends, Second begins, ");
  EXPECT_EQ(Narrator->Clip(), second->Clip);
}

TEST_F(VoiceoverManagerTest, WhoeverRepeatsALineLeavesTheOneInPlayInPeace) {
  const Handle<SpokenLine> line = Line("Line"), other = Line("Other");
  Manager.Play(line);
  Run(0.2f);
  Manager.Play(line);
  Run(0.2f);
  Told.clear();
  Manager.Play(other);
  EXPECT_EQ(ToldAfter(0.2f), "Other ignored, Other begins, Other ends, ");
  EXPECT_EQ(ToldAfter(1), "Line ends, ");
}

TEST_F(VoiceoverManagerTest, StopReportsALineThatIsStillThere) {
  const Handle<SpokenLine> waiting = Line("Waiting");
  waiting->IsQueueable = true;
  Manager.Play(Line("Line"));
  Run(0.2f);
  Manager.Play(waiting);
  Run(0.2f);
  Manager.Stop();
  EXPECT_FALSE(Narrator->IsPlaying());
  EXPECT_EQ(ToldAfter(1), "Line begins, Line ends, ");
}

TEST_F(VoiceoverManagerTest, WhatIsMissingIsIgnoredAndTheNextOneComes) {
  const Handle<SpokenLine> next = Line("Next");
  next->IsQueueable = true;
  Manager.Play(Line("Missing", 0));
  Manager.Play(next);
  EXPECT_EQ(ToldAfter(0.2f), "Missing ignored, Missing begins, Missing ends, Next begins, ");
}

TEST_F(VoiceoverManagerTest, ALineWaitsForItsDelayAndForTheRestAfterAnother) {
  const Handle<SpokenLine> line = Line("Line"), late = Line("Late", 0.2f);
  line->PostPlaybackDelayDuration = 1;
  late->DelayDuration = 0.5f;
  Manager.Play(line);
  Run(1.1f);
  Manager.Play(late);
  EXPECT_EQ(ToldAfter(1.2f), "Line begins, Line ends, ");
  EXPECT_EQ(ToldAfter(0.4f), "Late begins, ");
}

TEST_F(VoiceoverManagerTest, EveryPauseHoldsTheLineWhereItIs) {
  const auto loseFocus = [&](bool isLost) {
    App::Tell(isLost ? App::Report::LostFocus : App::Report::GainedFocus);
    Run(0.05f);
  };
  const std::pair<std::function<void()>, std::function<void()>> pauses[] = {
      {[&] { Manager.Pause(); }, [&] { Manager.Resume(); }},
      {[] { PauseManager::Instance().Pause(); }, [] { PauseManager::Instance().Resume(); }},
      {[&] { loseFocus(true); }, [&] { loseFocus(false); }},
      // Whoever paused it by hand lets it go on by hand.
      {[&] { Manager.Pause(), loseFocus(true), loseFocus(false); }, [&] { Manager.Resume(); }}};
  for (const auto& [pause, resume] : pauses) {
    Manager.Play(Line("Line"));
    Run(0.5f);
    pause();
    const double place = Narrator->Time();
    EXPECT_GT(place, 0.4);
    EXPECT_EQ(ToldAfter(2), "Line begins, ");
    EXPECT_EQ(Narrator->Time(), place);
    resume();
    EXPECT_EQ(ToldAfter(0.3f), "");
    EXPECT_EQ(ToldAfter(0.3f), "Line ends, ");
  }
}

TEST_F(VoiceoverManagerTest, ASequenceHasOneEnd) {
  const auto story = MakeAsset<VoiceoverSequence>("Story");
  story->Voiceovers = {Line("Once", 0.5f), Line("Upon", 0.5f), Line("ATime", 0.5f)};
  Manager.Play(story);
  std::string heard;
  for (int i = 0; i < 3; ++i) {
    Run(0.25f);
    heard += Narrator->Clip()->Name() + " ";
    Run(0.25f);
  }
  EXPECT_EQ(heard, "Once Upon ATime ");
  EXPECT_EQ(ToldAfter(0.2f), "Story begins, Story begins, Story begins, Story ends, ");
  Manager.Play(story);
  Run(0.6f);
  Manager.StopCurrent();
  EXPECT_EQ(ToldAfter(1), "Story begins, Story begins, Story ends, ");
}

TEST_F(VoiceoverManagerTest, SwitchedOffLinesAreReportedAndNotHeard) {
  Manager.SetEnabled(false);
  Manager.Play(Line("Line"));
  EXPECT_EQ(ToldAfter(0.1f), "Line begins, Line ends, ");
  EXPECT_FALSE(Narrator->IsPlaying());
}

TEST_F(VoiceoverManagerTest, RandomLinesTakeTurns) {
  const struct {
    RandomVoiceoverMode Mode;
    int Heard;
  } rows[] = {{RandomVoiceoverMode::Exhaustive, 3}, {RandomVoiceoverMode::PreviousExcluded, 9}};
  for (const auto& row : rows) {
    const auto lines = MakeAsset<RandomVoiceover>("Lines");
    lines->RandomMode = row.Mode;
    for (const char* name : {"A", "B", "C"}) lines->Voiceovers.push_back(Line(name, 0.05f));
    lines->Reset();
    std::vector<std::string> heard;
    for (int i = 0; i < 9; ++i) {
      Manager.Play(lines);
      if (const std::string told = ToldAfter(0.2f); !told.empty()) heard.push_back(told);
    }
    EXPECT_EQ(int(heard.size()), row.Heard);
    for (size_t i = 0; i + 1 < heard.size(); ++i) EXPECT_NE(heard[i], heard[i + 1]);
    EXPECT_EQ(std::set(heard.begin(), heard.begin() + 3).size(), 3u);
  }
}

TEST_F(VoiceoverManagerTest, DollsStepBackWhileItSpeaks) {
  Mistakes none;
  const auto mixer = ParseAuthored(
      R"({ "groups": { "Dolls": {} }, "snapshots": { "NarratorSpeaks": { "Dolls": -9 }, "NarratorIsSilent": { "Dolls": 0 } } })",
      "", none);
  AudioService& audio = AudioService::Create({AudioMixer::Make("main", *mixer)});
  CoreServices::Set<IAudioService>(audio);
  Manager.Play(Line("Line"));
  Run(0.5f);
  EXPECT_NEAR(audio.GetMixerGroup("Dolls")->Gain(), 0.35, 0.01);
  Run(1);
  EXPECT_EQ(audio.GetMixerGroup("Dolls")->Gain(), 1);
}

TEST_F(VoiceoverManagerTest, AClipOfTheLanguageCountsAndIsLetGoAgain) {
  AssetFixture assets;
  for (const char* path : {"voices/Hello", "Audio/VO/de/Hello", "Audio/VO/Bye"})
    assets.AddPacked<AudioClip>(path, ClipSound::Pack(AudioFixture::Encode(4800)));
  assets.Add<AddressedVoiceover>("Hello", R"({ "AudioClip": ")" + GuidOfPath("voices/Hello").Digits() + "\" }");
  assets.Add<AddressedVoiceover>("Bye", "{}");
  assets.Use();
  SyncAssetLoader::Initialize();
  Run(0.1f);
  const struct {
    const char *Line, *Locale, *Heard;
  } rows[] = {{"Hello", "de", "Audio/VO/de/Hello"},
              {"Hello", "", "voices/Hello"},
              {"Hello", "fr", "voices/Hello"},
              {"Bye", "de", "Audio/VO/Bye"}};
  for (const auto& row : rows) {
    Manager.Play(Packaged::Find<VoiceoverResource>(row.Line), {.Locale = row.Locale});
    Run(0.05f);
    const auto loaded = [&] { return std::ranges::count(Assets::Report(), row.Heard, &LoadedAsset::Path) > 0; };
    EXPECT_TRUE(loaded()) << row.Line << " " << row.Locale;
    Run(0.2f);
    Narrator->SetClip(nullptr);
    Run(0.05f);
    EXPECT_FALSE(loaded()) << row.Heard;
  }
}

TEST_F(VoiceoverManagerTest, WhatWaitsCanBeTakenBack) {
  const Handle<SpokenLine> line = Line("Line"), queued = Line("Queued"), delayed = Line("Delayed");
  queued->IsQueueable = true;
  delayed->DelayDuration = 3;
  Manager.OnQueueEmpty.Add(&Listener, [this] { Told += "nobody waits, "; });
  const struct {
    std::function<void()> TakeBack;
    const char* Told;
  } rows[] = {
      {[] {}, "Line begins, Line ends, Queued begins, Queued ends, nobody waits, Delayed begins, Delayed ends, "},
      {[&] { Manager.CancelDelayed(*delayed); }, "Line begins, Line ends, Queued begins, Queued ends, nobody waits, "},
      {[&] { Manager.CancelQueued(*delayed); },
       "Line begins, Line ends, Queued begins, Queued ends, nobody waits, Delayed begins, Delayed ends, "},
      {[&] { Manager.ClearQueued(); }, "Line begins, Line ends, nobody waits, Delayed begins, Delayed ends, "},
      {[&] { Manager.ClearDelayed(), Manager.Cancel(*queued); }, "Line begins, Line ends, nobody waits, "},
      {[&] { Manager.UnloadAllVoiceovers(false); }, "Line begins, "}};
  for (const auto& row : rows) {
    Manager.Play(line);
    Run(0.1f);
    Manager.Play(queued);
    Manager.Play(delayed);
    Run(0.1f);
    EXPECT_EQ(Manager.Waiting().size(), 2u);
    row.TakeBack();
    EXPECT_EQ(ToldAfter(5), row.Told);
    Manager.Play(line);  // the end of a queue that was cleared is told at the next end
    Run(1.2f);
    Told.clear();
  }
}

TEST_F(VoiceoverManagerTest, WhoeverComesLaterHearsOfALineByItsClip) {
  const Handle<SpokenLine> line = Line("Line");
  const VoiceoverStart late{.OnEnd = {&Listener, [this](Ref<VoiceoverResource> told) {
                                        Told += told ? "late hears, " : "late hears of nobody, ";
                                      }}};
  Manager.AddCallback("Line", late);
  EXPECT_EQ(ToldAfter(0), "late hears of nobody, ");
  const std::function<void()> changes[] = {[] {}, [&] { Manager.RemoveCallback("Line", late); },
                                           [&] { Manager.ClearCallbacks(*line); }};
  for (const auto& change : changes) {
    Manager.Play(line);
    Run(0.1f);
    Manager.AddCallback("Line", late);
    change();
    EXPECT_EQ(ToldAfter(1.2f),
              &change == changes ? "Line begins, late hears, Line ends, " : "Line begins, Line ends, ");
  }
}

TEST_F(VoiceoverManagerTest, ASequenceCanBeSteppedThrough) {
  for (const bool isLooping : {false, true}) {
    const auto story = MakeAsset<VoiceoverSequence>("Story");
    story->Voiceovers = {Line("A"), Line("B"), Line("C")};
    story->IsLooping = isLooping;
    const auto name = [](const Handle<VoiceoverResource>& line) { return line ? line->Name() : "-"; };
    EXPECT_TRUE(story->IsCurrentFirst());
    std::string steps;
    for (int i = 0; i < 4; ++i) steps += name(story->Next());
    for (int i = 0; i < 5; ++i) steps += name(story->Previous());
    EXPECT_EQ(steps, isLooping ? "BCABACBAC" : "BC--CBA--");
    story->SetCurrent(*story->Last());
    story->SetCurrentIndex(7);
    EXPECT_TRUE(story->IsCurrentLast());
  }
}

TEST_F(VoiceoverManagerTest, MapsKnowTheirLinesInAnyLetterCase) {
  struct Map : TagVoiceoverMapAsset {
    explicit Map(std::vector<Entry> entries) { _entries = std::move(entries); }
  };
  const auto greetings = MakeAsset<RandomVoiceover>("Greetings");
  greetings->Voiceovers = {Line("Hello"), Line("Hi")};
  const Map map({{Tag("Kitchen"), greetings}});
  EXPECT_EQ(map.Find(Tag("kitchen")), greetings);
  EXPECT_FALSE(map.Find(Tag("Cellar")));
  EXPECT_TRUE(map.Contains(*greetings->Voiceovers[1]));
  EXPECT_FALSE(map.Contains(*Line("Bye")));
}
