#pragma once
// MediaDecoder: the system's decoders on one track of a MediaFile. What films and their sound are read with; one thread
// at a time.
#include <memory>

#include "audio/media_file.h"

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVIOContext;
struct AVPacket;
struct AVStream;

class MediaDecoder {
 public:
  static constexpr const char* FilmFormats = "matroska,webm,ogg,mov";
  static constexpr int LargestSide = 4096;  // of pictures

  // `formats`: those that may be in it, whatever its name says. Never follows it to another file. Throws a FormatError.
  MediaDecoder(std::shared_ptr<const MediaFile> file, const char* formats);
  ~MediaDecoder();
  MediaDecoder(const MediaDecoder&) = delete;

  const std::shared_ptr<const MediaFile>& File() const { return _file; }
  const AVFormatContext& Format() const { return *_format; }

  // The track that frames come from; all others are passed over. False when there is no decoder for it.
  bool OpenTrack(int index);
  const AVStream& Track() const;
  double Length() const;  // seconds, as the headers say; 0 if they do not

  bool NextFrame();  // false at the end; what is damaged is passed over
  const AVFrame& Frame() const { return *_frame; }
  // To the last place before `time` from where it can go on; in the track's own units.
  void Seek(int64_t time);

 private:
  static int ReadBytes(void* self, uint8_t* to, int size);
  static int64_t SeekBytes(void* self, int64_t offset, int from);
  void Close();

  std::shared_ptr<const MediaFile> _file;
  size_t _place = 0;
  AVIOContext* _input = nullptr;
  AVFormatContext* _format = nullptr;
  AVCodecContext* _codec = nullptr;
  AVPacket* _packet = nullptr;
  AVFrame* _frame = nullptr;
  int _track = -1;
  bool _hasRead = false;
  bool _isDrained = false;
};
