#pragma once
// SoundRecorder: what is heard while a script plays, as a file for whoever measures sounds. Of headless runs; nothing
// is drawn for it.
#include <string>

#include "object/object.h"

class AudioGroup;

class SoundRecorder {
 public:
  // path.wav, and path.txt: which sounds began, and when. Of one group of the mixer, or of everything.
  SoundRecorder(std::string path, Ref<AudioGroup> only);
  ~SoundRecorder();  // both are written

  void EndFrame();

 private:
  const std::string _path;
  const double _start;
  std::string _begun;
};
