#include "data/tar.h"

#include <archive.h>
#include <archive_entry.h>

#include <filesystem>

#include "data/files.h"
#include "object/error.h"

namespace {
using Reader = std::unique_ptr<archive, int (*)(archive*)>;

[[noreturn]] void Fail(archive* archive) {
  const char* text = archive_error_string(archive);
  throw FormatError(std::string("Tar archive: ") + (text ? text : "damaged"));
}

Bytes ReadEntry(archive* archive, size_t size) {
  Bytes data(size);
  size_t filled = 0;
  while (filled < size) {
    const la_ssize_t count = archive_read_data(archive, data.data() + filled, size - filled);
    if (count <= 0) Fail(archive);
    filled += size_t(count);
  }
  return data;
}
}  // namespace

std::vector<TarFile> ReadTar(ByteView archive) {
  const Reader reader(archive_read_new(), archive_read_free);
  archive_read_support_format_tar(reader.get());
  archive_read_support_format_empty(reader.get());
  if (archive_read_open_memory(reader.get(), archive.data(), archive.size()) != ARCHIVE_OK) Fail(reader.get());
  std::vector<TarFile> files;
  uint64_t size = 0;
  archive_entry* entry;
  int result;
  while ((result = archive_read_next_header(reader.get(), &entry)) == ARCHIVE_OK || result == ARCHIVE_WARN) {
    const char* name = archive_entry_pathname(entry);
    if (!name) Fail(reader.get());
    if (archive_entry_filetype(entry) != AE_IFREG || archive_entry_hardlink(entry)) continue;
    Files::JoinInside(".", name);  // refuses what leads outside
    // Sparse entries may claim more than the archive could hold.
    if (archive_entry_size(entry) < 0 || (size += uint64_t(archive_entry_size(entry))) > archive.size())
      Fail(reader.get());
    files.push_back({std::filesystem::path(name).lexically_normal().string(),
                     ReadEntry(reader.get(), size_t(archive_entry_size(entry)))});
  }
  if (result != ARCHIVE_EOF) Fail(reader.get());
  return files;
}

struct TarWriter::Archive {
  Bytes Data;
  archive* Writer = archive_write_new();
  ~Archive() { archive_write_free(Writer); }
};

TarWriter::TarWriter() : _archive(std::make_unique<Archive>()) {
  archive* writer = _archive->Writer;
  archive_write_set_format_ustar(writer);
  archive_write_set_bytes_in_last_block(writer, 1);
  archive_write_open(
      writer, _archive.get(), nullptr,
      [](archive*, void* self, const void* data, size_t size) {
        const auto* bytes = static_cast<const uint8_t*>(data);
        Bytes& all = static_cast<Archive*>(self)->Data;
        all.insert(all.end(), bytes, bytes + size);
        return la_ssize_t(size);
      },
      nullptr);
}

TarWriter::~TarWriter() = default;

void TarWriter::Add(std::string_view name, ByteView data) {
  const std::unique_ptr<archive_entry, void (*)(archive_entry*)> entry(archive_entry_new(), archive_entry_free);
  archive_entry_set_pathname(entry.get(), std::string(name).c_str());
  archive_entry_set_size(entry.get(), int64_t(data.size()));
  archive_entry_set_filetype(entry.get(), AE_IFREG);
  archive_entry_set_perm(entry.get(), 0644);
  archive_entry_set_mtime(entry.get(), 0, 0);
  if (archive_write_header(_archive->Writer, entry.get()) != ARCHIVE_OK)
    throw ArgumentError("name", archive_error_string(_archive->Writer));
  archive_write_data(_archive->Writer, data.data(), data.size());
}

Bytes TarWriter::Finish() {
  archive_write_close(_archive->Writer);
  return std::move(_archive->Data);
}
