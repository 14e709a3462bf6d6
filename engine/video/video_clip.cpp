#include "video/video_clip.h"

#include "assets/asset_format.h"
#include "object/type.h"

TYPE(VideoClip, "Vantor.Engine.VideoClip") {}

namespace {
const AssetFormat s_videoClipFormat = AssetFormat::For<VideoClip>([](PackedData& data) {
  const auto file = MediaFile::Open(data.Place.Path, data.Place.Offset, data.Place.Size);
  return [file, info = FilmReader(file).Info()](VideoClip& clip, const HeldAssets&) { clip.Fill(file, info); };
});
}  // namespace

Handle<VideoClip> VideoClip::Make(std::string name, std::shared_ptr<const MediaFile> file) {
  const FilmInfo info = FilmReader(file).Info();
  Handle<VideoClip> clip = MakeAsset<VideoClip>(std::move(name));
  clip->Fill(std::move(file), info);
  return clip;
}

void VideoClip::Fill(std::shared_ptr<const MediaFile> file, FilmInfo info) {
  _file = std::move(file);
  _info = std::move(info);
}
