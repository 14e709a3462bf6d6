#pragma once
// FilmRecorder: what is seen and heard while a script plays, as a film. Of headless runs: they draw each picture in
// time, however long that takes.
#include <string>

#include "video/film_writer.h"

class FilmRecorder {
 public:
  FilmRecorder(const std::string& path, Int2 size);
  ~FilmRecorder();  // the film ends

  void BeginFrame();  // only what the film shows is drawn
  void EndFrame();

 private:
  bool IsDue() const;

  FilmWriter _film;
  const double _start;
  int _pictures = 0;
  const bool _wasDrawn;
};
