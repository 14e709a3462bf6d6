#include <gtest/gtest.h>

#include <random>

#include "audio/audio.h"
#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "object/log.h"

namespace {
TEST(AudioClipTest, AnyPlaceGivesTheSamplesOfAStraightRun) {
  for (const int channels : {1, 2}) {
    const int64_t length = 12 * 48000 + 123;
    const Bytes file = AudioFixture::Encode(length, channels);
    const std::vector<float> all = AudioFixture::SamplesOf(file);
    ASSERT_EQ(int64_t(all.size()), length * channels);
    for (int64_t i = 0; i < length; i += 997)
      ASSERT_NEAR(all[size_t(i * channels)], AudioFixture::Tone(double(i) / 48000), 0.1) << i;

    SoundReader reader(MediaFile::Of(file));
    std::mt19937 random(7);
    for (int i = 0; i < 300; ++i) {
      const int64_t first = i == 0 ? length - 100 : int64_t(random() % uint32_t(length));
      std::vector<float> part(size_t(700 * channels));
      reader.Read(first, part);
      const size_t known = std::min(part.size(), all.size() - size_t(first * channels));
      ASSERT_TRUE(std::equal(part.begin(), part.begin() + int64_t(known), all.begin() + first * channels)) << first;
      ASSERT_TRUE(std::all_of(part.begin() + int64_t(known), part.end(), [](float s) { return s == 0; }));
    }
  }
}

// Encoders change the length of their blocks at each beat, and readers of Ogg pages count those wrongly.
TEST(AudioClipTest, BeatsLeaveNoHoles) {
  constexpr int64_t Length = 20 * 48000, Longest = 48;
  const auto drum = [](double seconds) {
    const double beat = std::fmod(seconds, 0.11);
    return float(0.1 * std::sin(2000 * seconds) + 0.6 * std::exp(-200 * beat) * std::sin(9000 * beat));
  };
  const std::vector<float> heard = AudioFixture::SamplesOf(AudioFixture::Encode(Length, 1, 48000, drum));
  int64_t silent = 0;
  for (int64_t i = 0; i < Length - Longest; ++i) {
    silent = heard[size_t(i)] == 0 ? silent + 1 : 0;
    ASSERT_LT(silent, Longest) << "before " << double(i) / 48000 << " s";
  }
}

TEST(AudioClipTest, DamageFurtherInKeepsTheLengthAndDamageInFrontIsTold) {
  Log::Print = Log::Printing::Errors;
  const Bytes sound = AudioFixture::Encode(5 * 48000);
  const std::vector<float> whole = AudioFixture::SamplesOf(sound);
  std::mt19937 random(3);
  for (int round = 0; round < 30; ++round) {
    Bytes damaged = sound;
    const size_t from = damaged.size() / 2;
    for (size_t i = 0; i < 200; ++i) damaged[from + i] = uint8_t(random());
    const std::vector<float> heard = AudioFixture::SamplesOf(damaged);
    ASSERT_EQ(heard.size(), whole.size());
    EXPECT_TRUE(std::equal(heard.begin(), heard.begin() + 48000, whole.begin()));
    EXPECT_TRUE(std::equal(heard.end() - 4800, heard.end(), whole.end() - 4800)) << "what follows has lost its place";
  }

  Bytes junk(5000);
  for (uint8_t& byte : junk) byte = uint8_t(random());
  for (const Bytes& bad : {Bytes(), junk, Bytes(sound.begin(), sound.begin() + 40)})
    EXPECT_THROW(SoundReader(MediaFile::Of(bad)), FormatError);
}

// As the frame after its first play finds it.
std::shared_ptr<const DecodedSound> DecodedBy(AudioClip& clip) {
  clip.Open();
  FrameLoop::RunFrame(0.01f);
  return clip.Open().Decoded;
}

TEST(AudioClipTest, PackedSoundsKnowTheirLengthAndThoseThatLieAreSilent) {
  AudioFixture audio;
  const Bytes file = AudioFixture::Encode(12'345, 2, 44100);
  const Bytes packed = ClipSound::Pack(file);
  const ClipSound sound = ClipSound::Unpack(packed);
  EXPECT_EQ(sound.Info, (SoundInfo{12'345, 44100, 2}));
  EXPECT_TRUE(std::ranges::equal(sound.File->Data(), file));

  Bytes junk = packed;
  std::fill_n(junk.begin(), file.size(), uint8_t(7));
  const Handle<AudioClip> clip = MakeAsset<AudioClip>("junk");
  clip->Fill(ClipSound::Unpack(junk));
  AudioSource& source = SceneObject::Create("Source").AddComponent<AudioSource>();
  source.SetClip(clip);
  Audio::StartCapture();
  source.Play();
  for (int i = 0; i < 3; ++i) FrameLoop::RunFrame(0.1f);
  const std::vector<float> heard = Audio::StopCapture();
  EXPECT_FALSE(heard.empty());
  EXPECT_TRUE(std::all_of(heard.begin(), heard.end(), [](float sample) { return sample == 0; }));

  std::fill(junk.end() - int64_t(sizeof(SoundInfo)), junk.end(), uint8_t(0));
  EXPECT_THROW(ClipSound::Unpack(junk), FormatError);
  EXPECT_THROW(ClipSound::Unpack(Bytes(5)), FormatError);
  EXPECT_THROW(ClipSound::Pack(Bytes(5000, 7)), FormatError);
}

TEST(AudioClipTest, UnloadingFreesTheDecodedSound) {
  AudioFixture audio;
  const size_t before = AudioClip::DecodedInUse();
  const Handle<AudioClip> clip = audio.MakeClip("line", 48000);
  std::shared_ptr<const DecodedSound> playing = DecodedBy(*clip);
  EXPECT_EQ(AudioClip::DecodedInUse() - before, 48000 * sizeof(float));
  clip->Unload();
  EXPECT_EQ(playing->Samples.size(), 48000u) << "what plays goes on";
  playing = nullptr;
  EXPECT_EQ(AudioClip::DecodedInUse(), before);
  clip->Open();
  clip->Unload();
  FrameLoop::RunFrame(0.01f);
  EXPECT_EQ(AudioClip::DecodedInUse(), before) << "what was still being decoded";
  EXPECT_TRUE(DecodedBy(*clip));
}

TEST(AudioClipTest, WhatWasNotPlayedForLongestMakesRoom) {
  AudioFixture audio;
  const Handle<AudioClip> pop = audio.MakeClip("pop", 4800);
  const std::shared_ptr<const DecodedSound> decoded = DecodedBy(*pop);
  const Bytes line = audio.Encode(5 * 48000, 2);
  std::vector<Handle<AudioClip>> lines;
  for (int i = 0; i < 10; ++i) {
    DecodedBy(*lines.emplace_back(AudioClip::Make("line", line)));
    EXPECT_EQ(pop->Open().Decoded, decoded);
  }
  EXPECT_LE(AudioClip::DecodedInUse(), 16'000'000u);
}
}  // namespace
