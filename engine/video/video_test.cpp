#include <gmock/gmock.h>

#include "audio/audio.h"
#include "audio/audio_source.h"
#include "data/files.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "video/film_fixture.h"
#include "video/video_player.h"

namespace {
struct VideoTest : ::testing::Test {
  VideoTest() {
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
  Player.SetTime(1);
  Player.Prepare();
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

TEST_F(VideoTest, EachBadFilmFailsOnceOrEnds) {
  Bytes good = FilmFixture::Encode(20), cut(good.begin(), good.begin() + ptrdiff_t(good.size() * 2 / 3));
  const std::string folder = Files::Path(Folder::Cache);
  const auto write = [&](const char* name, const Bytes& data) {
    Files::Write(folder + "/" + name, data);
    return folder + "/" + name;
  };
  const std::string playlist = "#EXTM3U\n" + write("good.webm", good) + "\n";
  const std::pair<std::string, const char*> cases[] = {
      {"", "failed "},
      {folder + "/missing.webm", "failed "},
      {"https://example.org/film.webm", "failed "},
      {write("empty.webm", {}), "failed "},
      {write("junk.webm", Bytes(5000, 'x')), "failed "},
      {write("list.webm", {playlist.begin(), playlist.end()}), "failed "},
      {write("cut.webm", cut), "prepared started end "},
      {folder + "/good.webm", "prepared started end "}};
  for (const auto& [address, expected] : cases) {
    Heard.clear();
    Player.SetAddress(address);
    Player.Play();
    Frames(30);
    EXPECT_EQ(Heard, expected) << address;
  }
}
