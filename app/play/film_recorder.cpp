/*
 * Captures sound for as long as the recorder lives, and has a frame drawn only when the film's
 * next picture is due; EndFrame relies on BeginFrame having decided that for the same frame.
 */
#include "app/play/film_recorder.h"

#include "audio/audio.h"
#include "loop/time.h"
#include "render/screen.h"

FilmRecorder::FilmRecorder(const std::string& path, Int2 size)
    : _film(path, size), _start(Time::RealTime()), _wasDrawn(Screen::IsDrawn) {
  Audio::StartCapture();
}

FilmRecorder::~FilmRecorder() {
  Screen::IsDrawn = _wasDrawn;
  _film.SetSound(Audio::StopCapture());
  _film.Finish();
}

// Picture n is due n / Rate seconds after the start; the millisecond absorbs rounding, which could
// otherwise put a picture off by a frame.
bool FilmRecorder::IsDue() const { return Time::RealTime() - _start > double(_pictures) / FilmWriter::Rate - 1e-3; }

void FilmRecorder::BeginFrame() { Screen::IsDrawn = IsDue(); }

void FilmRecorder::EndFrame() {
  if (!Screen::IsDrawn) return;
  _film.AddPicture(Screen::Read());
  ++_pictures;
}
