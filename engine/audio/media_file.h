#pragma once
// MediaFile: the bytes of a sound or a film, in memory, or read in place from a file. Any thread.
#include <memory>
#include <string>

#include "object/bytes.h"

class MediaFile {
 public:
  static std::shared_ptr<const MediaFile> Of(Bytes bytes);
  // A part of a file; size 0: up to its end. Throws an IoError. One that is replaced meanwhile stays readable.
  static std::shared_ptr<const MediaFile> Open(const std::string& path, uint64_t offset = 0, uint64_t size = 0);
  ~MediaFile();
  MediaFile(const MediaFile&) = delete;

  ByteView Data() const { return _data; }

 private:
  MediaFile() = default;
  Bytes _bytes;
  void* _map = nullptr;
  size_t _mapSize = 0;
  ByteView _data;
};
