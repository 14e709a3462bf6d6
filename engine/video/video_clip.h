#pragma once
// VideoClip: a packaged film. Authored as WebM: VP9 with Vorbis, a key picture each second.
#include <span>

#include "assets/asset.h"
#include "object/maths.h"
#include "video/film_reader.h"

class VideoClip : public Asset {
 public:
  static Handle<VideoClip> Make(std::string name, std::shared_ptr<const MediaFile> file);  // throws a FormatError
  void Fill(std::shared_ptr<const MediaFile> file, FilmInfo info);                         // by loaders

  double Length() const { return _info.Length; }  // seconds
  Int2 Size() const { return {_info.Width, _info.Height}; }
  std::span<const FilmTrack> Tracks() const { return _info.Tracks; }
  const std::shared_ptr<const MediaFile>& File() const { return _file; }

 private:
  std::shared_ptr<const MediaFile> _file;
  FilmInfo _info;
};
