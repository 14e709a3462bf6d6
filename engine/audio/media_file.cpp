#include "audio/media_file.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "data/files.h"
#include "object/error.h"

std::shared_ptr<const MediaFile> MediaFile::Of(Bytes bytes) {
  const std::shared_ptr<MediaFile> file(new MediaFile());
  file->_bytes = std::move(bytes);
  file->_data = file->_bytes;
  return file;
}

std::shared_ptr<const MediaFile> MediaFile::Open(const std::string& path, uint64_t offset, uint64_t size) {
  Files::Finish(path);
  const int opened = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (opened < 0) throw FileNotFoundError("No file " + path);
  struct stat info {};
  const bool isKnown = fstat(opened, &info) == 0 && S_ISREG(info.st_mode);
  const uint64_t all = isKnown ? uint64_t(info.st_size) : 0;
  if (size == 0 && offset < all) size = all - offset;
  const std::shared_ptr<MediaFile> file(new MediaFile());
  if (size > 0 && offset + size <= all) {
    const uint64_t start = offset - offset % uint64_t(sysconf(_SC_PAGESIZE));
    file->_mapSize = size_t(offset + size - start);
    file->_map = mmap(nullptr, file->_mapSize, PROT_READ, MAP_PRIVATE, opened, off_t(start));
    if (file->_map != MAP_FAILED)
      file->_data = {static_cast<const uint8_t*>(file->_map) + (offset - start), size_t(size)};
  }
  close(opened);
  if (file->_data.empty()) throw IoError("Nothing can be read from " + path);
  return file;
}

MediaFile::~MediaFile() {
  if (_map && _map != MAP_FAILED) munmap(_map, _mapSize);
}
