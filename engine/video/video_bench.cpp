#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "data/ffmpeg.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "scene/scene_object.h"
#include "tools/bench/bench.h"
#include "video/film_fixture.h"
#include "video/video_player.h"

namespace {
constexpr int Width = 1280, Height = 720;

std::shared_ptr<const MediaFile> Film(int pictures) {
  return MediaFile::Of(FilmFixture::Encode(pictures, {"eng"}, {.Width = Width, .Height = Height, .IsBusy = true}));
}

double Milliseconds(std::chrono::steady_clock::time_point since) {
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - since).count();
}

// Against the decoder alone, with the conversion that every program needs.
BENCH("720p film, decoding") {
  const std::shared_ptr<const MediaFile> film = Film(bench.IsOnce() ? 2 : 15);
  const auto bare = [&] {
    MediaDecoder decoder(film, MediaDecoder::FilmFormats);
    decoder.OpenTrack(0);
    Bytes pixels(size_t(Width) * Height * 4);
    uint8_t* rows[] = {pixels.data()};
    const int steps[] = {Width * 4};
    SwsContext* scaler = sws_getContext(Width, Height, AV_PIX_FMT_YUV420P, Width, Height, AV_PIX_FMT_RGBA, SWS_POINT,
                                        nullptr, nullptr, nullptr);
    while (decoder.NextFrame())
      sws_scale(scaler, decoder.Frame().data, decoder.Frame().linesize, 0, Height, rows, steps);
    sws_freeContext(scaler);
  };
  bench.Ratio(
      1.2,
      [&] {
        FilmReader reader(film);
        for (auto picture = reader.Next(); picture;) picture = reader.Next(0, std::move(picture->Pixels.Pixels));
      },
      bare);
}

BENCH("720p film, from Play to the first picture") {
  const Session session({.Stepped = false});
  const Handle<VideoClip> film = VideoClip::Make("Film", Film(6));
  double fastest = Unlimited;
  for (int round = 0; round < (bench.IsOnce() ? 1 : 5); ++round) {
    VideoPlayer& player = SceneObject::Create("Cinema").AddComponent<VideoPlayer>();
    player.SetClip(film);
    player.SetTrackVolume(0, 1);
    const auto start = std::chrono::steady_clock::now();
    player.Play();
    while (!player.IsPlaying()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      FrameLoop::RunMeasuredFrame();
    }
    fastest = std::min(fastest, Milliseconds(start));
    DestroyNow(player.OwnObject());
  }
  bench.Amount(100, "ms", fastest);
}

// With sound, and with frames as a player has them. The main thread's work includes sending a picture to the device.
BENCH("720p film, playing") {
  const Session session({.Stepped = false});
  VideoPlayer& player = SceneObject::Create("Cinema").AddComponent<VideoPlayer>();
  player.SetClip(VideoClip::Make("Film", Film(bench.IsOnce() ? 4 : 45)));
  player.SetTrackVolume(0, 1);
  player.Loop = true;
  int turns = 0;
  player.EndReached.Add(&player, [&] { ++turns; });
  player.GetTexture()->DeviceTexture();
  FrameLoop::RunMeasuredFrame();
  const auto taken = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
  const double before = taken();
  double most = before;

  player.Play();
  std::vector<double> frames;
  for (int64_t shown = 0; turns < 2; shown = player.Frame()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    most = std::max(most, taken());
    const auto frame = std::chrono::steady_clock::now();
    FrameLoop::RunMeasuredFrame();
    player.GetTexture()->DeviceTexture();
    if (player.Frame() != shown) frames.push_back(Milliseconds(frame));
  }
  std::nth_element(frames.begin(), frames.begin() + long(frames.size() / 2), frames.end());
  bench.Amount(1, "ms a picture", frames.at(frames.size() / 2));
  bench.Amount(40, "MB", (most - before) / 1e6);
}
}  // namespace
