#include <gmock/gmock.h>

#include <thread>

#include "assets/asset_fixture.h"
#include "audio/audio.h"
#include "audio/audio_fixture.h"
#include "audio/audio_source.h"
#include "audio/card_fixture.h"
#include "audio/sound_reader.h"
#include "data/files.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "render/render_fixture.h"
#include "video/film_fixture.h"
#include "video/film_writer.h"
#include "video/video_player.h"

namespace {
struct VideoTest : ::testing::Test {
  explicit VideoTest(const SessionOptions& options = {}) : Run(options) {
    const auto note = [this](Event<>& event, const char* name) {
      event.Add(&Player, [this, name] { Heard += std::string(name) + " "; });
    };
    note(Player.Prepared, "prepared");
    note(Player.Started, "started");
    note(Player.EndReached, "end");
    note(Player.Seeked, "seeked");
    Player.Failed.Add(&Player, [this] { Heard += "failed "; });
  }
  static void Frames(int count, float seconds = 1.0f / FilmFixture::Rate) {
    for (int i = 0; i < count; ++i) FrameLoop::RunFrame(seconds);
  }
  int Shown() const {
    const Picture picture = Player.GetTexture()->Pixels();
    return FilmFixture::PictureOf(picture.Pixels[0]);
  }
  static Handle<VideoClip> Clip(int pictures, const std::vector<const char*>& languages = {}) {
    return VideoClip::Make("Film", MediaFile::Of(FilmFixture::Encode(pictures, languages)));
  }

  Session Run;
  VideoPlayer& Player = SceneObject::Create("Cinema").AddComponent<VideoPlayer>();
  std::string Heard;
};
}  // namespace

TEST_F(VideoTest, ItsPaceIsItsSpeedAndTheGames) {
  Player.SetClip(Clip(60));
  Player.Speed = 2;
  Player.FollowsGame = true;
  Player.Play();
  while (!Player.IsPlaying()) Frames(1);
  Frames(6);
  EXPECT_EQ(Shown(), 12);
  Time::Scale = 0;
  Frames(1);
  const int held = Shown();
  Frames(10);
  EXPECT_EQ(Shown(), held);
  Time::Scale = 0.5f;
  Frames(1);
  Frames(6);
  EXPECT_NEAR(Shown(), held + 6, 1);
  Time::Scale = 1;
  Player.Speed = 4;
  Frames(40);
  EXPECT_THAT(Heard, testing::HasSubstr("end"));
}

TEST_F(VideoTest, PicturesFollowTheClockToOneEnd) {
  Player.SetClip(Clip(20));
  Player.Play();
  EXPECT_EQ(Heard, "") << "never inside the call";
  while (!Player.IsPlaying()) Frames(1);
  EXPECT_EQ(Shown(), 0);
  Frames(6);
  EXPECT_EQ(Shown(), 6);
  EXPECT_EQ(Player.Frame(), 6);
  Player.Pause();
  Frames(5);
  EXPECT_EQ(Shown(), 6);
  EXPECT_TRUE(Player.IsPaused());
  Player.Play();
  Frames(2, 0.1f);
  EXPECT_EQ(Shown(), 12) << "late pictures are passed over";
  Frames(20);
  EXPECT_EQ(Heard, "prepared started end ");
  EXPECT_EQ(Shown(), 19) << "the last picture stays";
  Player.Play();
  Frames(40);
  EXPECT_EQ(Heard, "prepared started end started end ");
}

TEST_F(VideoTest, SeeksToThePictureAndTurnsInLoops) {
  Player.SetClip(Clip(60));
  Player.Prepare();
  Player.SetTime(1);
  Frames(4);
  EXPECT_EQ(Shown(), 30);
  for (const int picture : {47, 3, 59, 31}) {
    Player.SetTime((picture + 0.4) / FilmFixture::Rate);
    Frames(3);
    EXPECT_EQ(Shown(), picture);
  }
  EXPECT_EQ(Heard, "prepared seeked seeked seeked seeked ");
  Heard.clear();
  Player.Loop = true;
  Player.Play();
  Frames(100);
  EXPECT_EQ(Heard, "started end end ");
  EXPECT_TRUE(Player.IsPlaying());
  Player.OwnObject().SetActive(false);
  EXPECT_FALSE(Player.IsPlaying());
}

TEST_F(VideoTest, OneTrackIsHeardAndFollowsItsSource) {
  const Handle<VideoClip> film = Clip(30, {"eng", "fre"});
  ASSERT_EQ(film->Tracks().size(), 2u);
  EXPECT_EQ(film->Tracks()[1].Language, "fre");
  AudioSource& source = SceneObject::Create("Speaker").AddComponent<AudioSource>();
  Player.SetClip(film);
  Player.RouteTrack(1, source);
  Player.Play();
  while (!Player.IsPlaying()) Frames(1);
  Audio::StartCapture();
  Frames(10);
  const std::vector<float> heard = Audio::StopCapture();
  int turns = 0;  // of the tone through zero: the second track has twice as many
  for (size_t i = 2; i < heard.size(); i += 2) turns += (heard[i] < 0) != (heard[i - 2] < 0);
  const double seconds = double(heard.size()) / 2 / 48000;
  EXPECT_NEAR(turns / seconds, 2 * 48000 * 0.1 / 6.2832, 40);
  source.Mute = true;
  Audio::StartCapture();
  Frames(4);
  const std::vector<float> muted = Audio::StopCapture();
  EXPECT_TRUE(std::all_of(muted.end() - 2000, muted.end(), [](float sample) { return sample == 0; }));
}

TEST_F(VideoTest, SoundAndPictureComeTogether) {
  constexpr int Clap = 12;
  Player.SetClip(VideoClip::Make("Clapper", MediaFile::Of(FilmFixture::Encode(30, {"eng"}, {.SilentPictures = Clap}))));
  Player.SetTrackVolume(0, 1);
  Player.Play();
  Audio::StartCapture();
  int seen = 0;
  for (int frame = 1; frame <= 30; ++frame) {
    Frames(1);
    if (!seen && Shown() >= Clap) seen = frame;
  }
  const std::vector<float> heard = Audio::StopCapture();
  const auto first = std::find_if(heard.begin(), heard.end(), [](float sample) { return std::abs(sample) > 0.05f; });
  ASSERT_NE(first, heard.end());
  EXPECT_NEAR(double(first - heard.begin()) / 2 / 48000, double(seen) / FilmFixture::Rate, 0.04);
}

TEST_F(VideoTest, BeyondTheEndMeansTheEnd) {
  Bytes cut = FilmFixture::Encode(70);
  cut.resize(cut.size() * 2 / 3);
  for (const bool isCut : {false, true}) {
    Heard.clear();
    Player.SetClip(isCut ? VideoClip::Make("Cut", MediaFile::Of(cut)) : Clip(20));
    Player.SetTime(1e30);
    Player.Play();
    Frames(3);
    EXPECT_EQ(Heard, "prepared started end ");
    EXPECT_THAT(Shown(), isCut ? testing::Matcher<int>(testing::Gt(25)) : testing::Matcher<int>(19));
  }
}

// As a screen does that sets everything again each time.
TEST_F(VideoTest, PlayedAgainFromInsidePrepared) {
  const Handle<VideoClip> film = Clip(20);
  const auto setUp = [&] {
    Player.SetClip(film);
    Player.SetTime(0.2);
    Player.SendFrameReady = true;
  };
  std::vector<int64_t> ready;
  Player.FrameReady.Add(&Player, [&](int64_t frame) {
    EXPECT_EQ(Shown(), frame);
    ready.push_back(frame);
    Player.SendFrameReady = false;
  });
  setUp();
  Player.Prepare();
  Object screen;
  Player.Prepared.Add(&screen, [&] {
    setUp();
    Player.Play();
  });
  Frames(1);
  EXPECT_EQ(Heard, "prepared ") << "a seek is told in a later frame";
  Frames(20);
  EXPECT_EQ(Heard, "prepared seeked started end ");
  EXPECT_THAT(ready, testing::ElementsAre(6));
}

TEST_F(VideoTest, AnythingInsideAnyHandler) {
  const Handle<VideoClip> first = Clip(4), second = Clip(3);
  const std::function<void(VideoPlayer&)> tricks[] = {
      [&](VideoPlayer& player) { player.SetClip(second); }, [](VideoPlayer& player) { player.Stop(); },
      [](VideoPlayer& player) { player.SetTime(0.05); }, [](VideoPlayer& player) { throw Error("a broken screen"); },
      [](VideoPlayer& player) { DestroyNow(player); }};
  for (const auto& trick : tricks) {
    for (Event<> VideoPlayer::*event : {&VideoPlayer::Prepared, &VideoPlayer::Started, &VideoPlayer::EndReached}) {
      const Ref<VideoPlayer> player = SceneObject::Create("Cinema").AddComponent<VideoPlayer>();
      Object screen, listener;
      int ends = 0, tricked = 0;
      player->EndReached.Add(&listener, [&] { ++ends; });
      player->Failed.Add(&listener, [] { ADD_FAILURE(); });
      ((*player).*event).Add(&screen, [&] {
        if (tricked++) return;
        ends = 0;
        player->Play();
        trick(*player);
        if (player) player->Play();
      });
      player->SetClip(first);
      player->Play();
      Frames(16);
      EXPECT_EQ(ends, player ? 1 : 0);
    }
  }
}

TEST_F(VideoTest, EachBadFilmFailsOnceOrEnds) {
  const Bytes good = FilmFixture::Encode(20, {"eng"});
  const std::string folder = Files::Path(Folder::Cache);
  const auto write = [&](const char* name, const Bytes& data) {
    Files::Write(folder + "/" + name, data);
    return folder + "/" + name;
  };
  const std::string playlist = "#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXT-X-MEDIA-SEQUENCE:0\n#EXTINF:1,\n" +
                               write("good.webm", good) + "\n#EXT-X-ENDLIST\n";
  VideoPlayer::ResolveAddress = [&](std::string_view address) {
    return address.ends_with("cached.webm") ? std::optional(folder + "/good.webm") : std::nullopt;
  };
  constexpr const char *Fails = "failed ", *Ends = "prepared started end ";
  const std::pair<std::string, const char*> cases[] = {
      {"", Fails},
      {folder + "/missing.webm", Fails},
      {folder, Fails},
      {"https://example.org/film.webm", Fails},
      {write("empty.webm", {}), Fails},
      {write("junk.webm", Bytes(5000, 'x')), Fails},
      {write("list.webm", {playlist.begin(), playlist.end()}), Fails},
      {write("sound.webm", AudioFixture::Encode(4800)), Fails},
      {write("no pictures.webm", FilmFixture::Encode(0, {"eng"})), Fails},
      {write("wide.webm", FilmFixture::Encode(2, {}, {.StatedWidth = 20000})), Fails},
      {write("wider than it says.webm", FilmFixture::Encode(2, {}, {.Width = 5000, .Height = 16, .StatedWidth = 64})),
       Fails},
      {write("cut.webm", {good.begin(), good.end() - ptrdiff_t(good.size() / 6)}), Ends},
      {write("no length.webm", FilmFixture::Encode(20, {"eng"}, {.StatesLength = false})), Ends},
      {write("leap.webm", FilmFixture::Encode(20, {}, {.StatesLength = false, .Leap = 100000})), Ends},
      {"https://example.org/cached.webm", Ends}};
  Player.SetTrackVolume(0, 1);
  for (const auto& [address, expected] : cases) {
    Heard.clear();
    Player.SetAddress(address);
    Player.Play();
    Frames(FilmFixture::Rate);
    EXPECT_EQ(Heard, expected) << address;
    Frames(5);
    EXPECT_EQ(Heard, expected) << address;
  }
  Heard.clear();
  Player.SetEnabled(false);
  Player.Play();
  Frames(3);
  EXPECT_EQ(Heard, Fails);
}

// Workers have time enough between these frames, but each frame is worth six pictures.
struct SlowVideoTest : VideoTest {
  SlowVideoTest() : VideoTest({.Stepped = false}) {}
  const CardFixture Card{"/missing/card"};
};

TEST_F(SlowVideoTest, PicturesNeverFallBehindTheSound) {
  Player.SetClip(Clip(78));
  int dropped = 0;
  Player.FrameDropped.Add(&Player, [&] { ++dropped; });
  Player.Play();
  while (!Player.IsPlaying()) Frames(1, 0);
  for (int i = 1; i <= 12; ++i) {
    const int before = Shown();
    Frames(1, 0.2f);
    while (Shown() == before) Frames(1, 0);  // on a loaded machine
    EXPECT_GE(Shown(), 6 * i - 9);
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  EXPECT_GT(dropped, 5);
}

namespace {
// The upper half in pink, the lower in grey; twice as wide as high.
struct VideoPictures : ::testing::Test, RenderFixture {
  void Prepare(int width = 64) {
    const FilmOptions options{.Width = width, .Height = width / 2, .Paint = {{101, 141, 188}}};
    Player.SetClip(VideoClip::Make("Pink", MediaFile::Of(FilmFixture::Encode(1, {}, options))));
    Player.Prepare();
    Frame();
  }
  // Pink, grey, blue, half of pink and blue, or nothing.
  static char NameOf(std::array<int, 4> pixel) {
    const std::pair<char, Vec3> known[] = {
        {'p', {0xD0, 0x40, 0x80}}, {'g', Vec3(28)}, {'b', {0, 0, 255}}, {'h', {0x68, 0x20, 0xC0}}, {'.', Vec3(0)}};
    for (const auto& [name, color] : known)
      if (glm::distance(color, Vec3(pixel[0], pixel[1], pixel[2])) < 7) return name;
    return '?';
  }
  static std::string Column(const Picture& picture, int x) {  // from the top
    std::string seen;
    for (const int y : {58, 40, 22, 6}) seen += NameOf(Pixel(picture, x, y));
    return seen;
  }
  VideoPlayer& Player = SceneObject::Create("Cinema").AddComponent<VideoPlayer>();
};
}  // namespace

TEST_F(VideoPictures, KeepTheirColoursToTheEdgeAtAnyWidth) {
  for (const int width : {64, 72, 68}) {
    Prepare(width);
    const Picture picture = Player.GetTexture()->Pixels();
    ASSERT_EQ(picture.Width, width);
    for (int x = 0; x < width; ++x) {
      EXPECT_EQ(NameOf(Pixel(picture, x, picture.Height - 2)), 'p') << x << " of " << width;
      EXPECT_EQ(NameOf(Pixel(picture, x, 1)), 'g') << x << " of " << width;
    }
  }
}

TEST_F(VideoPictures, BeforeAndBehindWhatACameraSees) {
  Prepare();
  Put(Quad(0.5f), Paint({0, 0, 1, 1}));
  struct Case {
    VideoAspect Fit;
    bool InFront;
    float Alpha;
    const char *Side, *Middle;
    float Narrowest = 0;
  };
  for (const Case& one : {Case{VideoAspect::FitInside, true, 1, ".pg.", ".pg."},
                          {VideoAspect::FitInside, false, 1, ".pg.", ".bb."},
                          {VideoAspect::FitHorizontally, true, 1, ".pg.", ".pg."},
                          {VideoAspect::None, true, 1, ".pg.", ".pg."},
                          {VideoAspect::FitOutside, false, 1, "ppgg", "pbbg"},
                          {VideoAspect::FitOutside, true, 1, ".pg.", ".pg.", 2},
                          {VideoAspect::FitVertically, true, 1, "ppgg", "ppgg"},
                          {VideoAspect::Stretch, true, 0.5f, "????", "?h??"}}) {
    Player.Fit = one.Fit;
    Player.Narrowest = one.Narrowest;
    Player.ShowOnCamera(Eye, one.InFront, one.Alpha);
    Frame();
    EXPECT_EQ(Column(Screen::Read(), 3), one.Side) << int(one.Fit);
    EXPECT_EQ(Column(Screen::Read(), 32), one.Middle) << int(one.Fit);
  }
  Player.ShowOnCamera(Eye, true);
  Player.SetEnabled(false);
  Frame();
  EXPECT_EQ(Column(Screen::Read(), 32), ".bb.");
  Player.SetEnabled(true);
  Prepare();
  EXPECT_EQ(Column(Screen::Read(), 32), "ppgg") << "it still knows its camera";
}

TEST_F(VideoPictures, OnATextureAndOnARenderer) {
  const Handle<RenderTexture> target = RenderTexture::Make({.Width = 64, .Height = 64});
  const Handle<Material> plain = Paint({1, 1, 1, 1});
  MeshRenderer& television = Put(Quad(0.5f), plain);
  Player.ShowOnTexture(target);
  Player.ShowOnRenderer(television, "_MainTex");
  Prepare();
  EXPECT_EQ(Column(target->Pixels(), 3), "ppgg");
  EXPECT_EQ(Column(Screen::Read(), 32), ".pg.");
}

TEST(FilmWriterTest, WhatIsWrittenIsSeenAndHeardAgain) {
  const AssetFixture folder;
  const std::string path = folder.Folder + "/film.webm";
  EXPECT_THROW(FilmWriter(folder.Folder + "/nowhere/film.webm", {96, 64}), IoError);
  {
    FilmWriter film(path, {96, 64});
    Picture picture{192, 128, 4, Bytes(192 * 128 * 4, 255)};
    for (int i = 0; i < 12; ++i) {
      for (size_t pixel = 0; pixel < picture.Pixels.size(); pixel += 4) {
        const bool isLow = pixel < picture.Pixels.size() / 2;
        picture.Pixels[pixel] = isLow ? 200 : uint8_t(40 + i * 10);
        picture.Pixels[pixel + 1] = 120;
        picture.Pixels[pixel + 2] = 60;
      }
      film.AddPicture(picture);
    }
    std::vector<float> sound(2 * 48000 * 12 / FilmWriter::Rate);
    for (size_t i = 0; i < sound.size(); ++i) sound[i] = 0.3f * float(std::sin(double(i / 2) * 0.05));
    film.SetSound(sound);
    film.Finish();
  }
  const auto file = MediaFile::Open(path);
  FilmReader reader(file);
  EXPECT_NEAR(reader.Info().Length, 0.4, 0.04);
  const std::optional<FilmPicture> seen = reader.At(8.5 / FilmWriter::Rate);
  ASSERT_TRUE(seen);
  const auto red = [&](int x, int y) { return int(seen->Pixels.Pixels[size_t(y * 96 + x) * 4]); };
  EXPECT_NEAR(red(48, 10), 200, 4);
  EXPECT_NEAR(red(48, 54), 120, 4);
  const SoundInfo sound = SoundReader(file, 0).Info();
  EXPECT_EQ(sound.Channels, 2);
  EXPECT_NEAR(double(sound.Samples), 48000 * 0.4, 2000);
}
