#include <algorithm>
#include <chrono>
#include <thread>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "scene/scene_object.h"
#include "tools/bench/bench.h"
#include "video/film_fixture.h"
#include "video/video_player.h"

extern "C" {
#include <libswscale/swscale.h>
}

namespace {
constexpr int Width = 1280, Height = 720;

std::shared_ptr<const MediaFile> Film(int pictures) {
  return MediaFile::Of(FilmFixture::Encode(pictures, {"eng"}, {.Width = Width, .Height = Height}));
}

double Milliseconds(std::chrono::steady_clock::time_point since) {
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - since).count();
}

// Against the decoder alone, with the conversion that every program needs.
BENCH("720p film, decoding") {
  constexpr int Pictures = 30;
  const std::shared_ptr<const MediaFile> film = Film(Pictures);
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
        while (reader.Next()) {
        }
      },
      bare);
}

// With frames as a player has them. The budget of the main thread is for a new picture.
BENCH("720p film, playing") {
  const Session session({.Stepped = false});
  VideoPlayer& player = SceneObject::Create("Cinema").AddComponent<VideoPlayer>();
  player.SetClip(VideoClip::Make("Film", Film(bench.IsOnce() ? 10 : 60)));
  FrameLoop::RunMeasuredFrame();
  const auto start = std::chrono::steady_clock::now();
  player.Play();
  while (!player.IsPlaying()) FrameLoop::RunMeasuredFrame();
  bench.Amount(100, "ms to the first picture", Milliseconds(start));

  std::vector<double> frames;
  int64_t shown = 0;
  while (player.IsPlaying()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    const auto frame = std::chrono::steady_clock::now();
    FrameLoop::RunMeasuredFrame();
    if (player.Frame() != shown) frames.push_back(Milliseconds(frame));
    shown = player.Frame();
  }
  std::nth_element(frames.begin(), frames.begin() + long(frames.size() / 2), frames.end());
  bench.Amount(1, "ms per picture", frames.empty() ? 0 : frames[frames.size() / 2]);
}
}  // namespace
