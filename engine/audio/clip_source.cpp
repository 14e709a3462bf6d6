// Clips are read by Vorbis' own library: it starts in no time and is exact to the sample.
#include <vorbis/vorbisfile.h>

#include <cstring>

#include "audio/media_file.h"
#include "audio/sound_source.h"
#include "object/error.h"

namespace {
class ClipSource final : public SoundSource {
 public:
  explicit ClipSource(std::shared_ptr<const MediaFile> file) : _file(std::move(file)) {
    if (ov_open_callbacks(this, &_ogg, nullptr, 0, {&ReadBytes, &SeekBytes, nullptr, &Place}) < 0)
      throw FormatError("Not an Ogg Vorbis file");
    const vorbis_info& about = *ov_info(&_ogg, 0);
    _info = {ov_pcm_total(&_ogg, -1), int(about.rate), about.channels};
    if (_info.IsSound()) return;
    ov_clear(&_ogg);
    throw FormatError("Not a sound of one or two channels");
  }
  ~ClipSource() override { ov_clear(&_ogg); }

  void Seek(int64_t sample) override { _isBroken |= ov_pcm_seek(&_ogg, sample) < 0; }

  std::optional<SoundPiece> Next() override {
    constexpr int most = 4096;
    while (!_isBroken) {
      float** channels = nullptr;
      const int64_t first = ov_pcm_tell(&_ogg);
      const long count = ov_read_float(&_ogg, &channels, most, nullptr);
      if (count == OV_HOLE) continue;
      _isBroken = count < 0;
      if (count <= 0) break;
      if (ov_info(&_ogg, -1)->channels == _info.Channels) return SoundPiece{first, count, channels};
    }
    return {};
  }

 private:
  static size_t ReadBytes(void* to, size_t size, size_t count, void* self) {
    ClipSource& source = *static_cast<ClipSource*>(self);
    const ByteView rest = source._file->Data().subspan(source._place);
    count = std::min(count, rest.size() / size);
    std::memcpy(to, rest.data(), size * count);
    source._place += size * count;
    return count;
  }
  static int SeekBytes(void* self, ogg_int64_t offset, int from) {
    ClipSource& source = *static_cast<ClipSource*>(self);
    const auto size = int64_t(source._file->Data().size());
    const int64_t place = offset + (from == SEEK_CUR ? int64_t(source._place) : from == SEEK_END ? size : 0);
    if (place < 0 || place > size) return -1;
    source._place = size_t(place);
    return 0;
  }
  static long Place(void* self) { return long(static_cast<ClipSource*>(self)->_place); }

  std::shared_ptr<const MediaFile> _file;
  size_t _place = 0;
  bool _isBroken = false;  // the library must not be asked again: it would go on with half of its tables
  OggVorbis_File _ogg{};
};
}  // namespace

std::unique_ptr<SoundSource> SoundSource::OfClip(std::shared_ptr<const MediaFile> file) {
  return std::make_unique<ClipSource>(std::move(file));
}
