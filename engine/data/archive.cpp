#include "data/archive.h"

#include <archive.h>
#include <archive_entry.h>

#include <filesystem>

#include "data/files.h"
#include "object/error.h"

namespace {
using Reader = std::unique_ptr<archive, int (*)(archive*)>;

[[noreturn]] void Fail(archive* archive) {
  const char* text = archive_error_string(archive);
  throw FormatError(std::string("Archive: ") + (text ? text : "damaged"));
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

struct ArchiveOutput {
  Bytes Data;
  archive* Writer = archive_write_new();

  ArchiveOutput() = default;
  ArchiveOutput(const ArchiveOutput&) = delete;
  ~ArchiveOutput() { archive_write_free(Writer); }

  void Open() {
    archive_write_set_bytes_in_last_block(Writer, 1);
    archive_write_open(
        Writer, this, nullptr,
        [](archive*, void* self, const void* data, size_t size) {
          const auto* bytes = static_cast<const uint8_t*>(data);
          Bytes& all = static_cast<ArchiveOutput*>(self)->Data;
          all.insert(all.end(), bytes, bytes + size);
          return la_ssize_t(size);
        },
        nullptr);
  }

  void Add(std::string_view name, ByteView data) {
    const std::unique_ptr<archive_entry, void (*)(archive_entry*)> entry(archive_entry_new(), archive_entry_free);
    archive_entry_set_pathname(entry.get(), std::string(name).c_str());
    archive_entry_set_size(entry.get(), int64_t(data.size()));
    archive_entry_set_filetype(entry.get(), AE_IFREG);
    archive_entry_set_perm(entry.get(), 0644);
    archive_entry_set_mtime(entry.get(), 0, 0);
    if (archive_write_header(Writer, entry.get()) != ARCHIVE_OK)
      throw ArgumentError("name", archive_error_string(Writer));
    archive_write_data(Writer, data.data(), data.size());
  }

  Bytes Finish() {
    archive_write_close(Writer);
    return std::move(Data);
  }
};

TarWriter::TarWriter() : _archive(std::make_unique<ArchiveOutput>()) {
  archive_write_set_format_ustar(_archive->Writer);
  _archive->Open();
}
TarWriter::~TarWriter() = default;
void TarWriter::Add(std::string_view name, ByteView data) { _archive->Add(name, data); }
Bytes TarWriter::Finish() { return _archive->Finish(); }

ZipArchiveWriter::ZipArchiveWriter(const std::string& password, int compressionLevel)
    : _archive(std::make_unique<ArchiveOutput>()) {
  if (compressionLevel < 0 || compressionLevel > 9) throw RangeError("compressionLevel");
  archive* writer = _archive->Writer;
  archive_write_set_format_zip(writer);
  archive_write_set_format_option(writer, "zip", "compression-level", std::to_string(compressionLevel).c_str());
  if (!password.empty()) {
    if (archive_write_set_format_option(writer, "zip", "encryption", "aes256") != ARCHIVE_OK)
      throw NotSupportedError("This system cannot encrypt archives");
    archive_write_set_passphrase(writer, password.c_str());
  }
  _archive->Open();
}
ZipArchiveWriter::~ZipArchiveWriter() = default;

void ZipArchiveWriter::AddFile(const std::string& path, std::string_view entryName) {
  const std::optional<Bytes> data = Files::Read(path);
  if (!data) throw FileNotFoundError("There is no " + path);
  _archive->Add(entryName, *data);
}
Bytes ZipArchiveWriter::Finish() { return _archive->Finish(); }

void ZipArchiveReader::ExtractAll(const std::string& path) const {
  const Reader reader(archive_read_new(), archive_read_free);
  archive_read_support_format_zip(reader.get());
  if (!_password.empty()) archive_read_add_passphrase(reader.get(), _password.c_str());
  if (archive_read_open_memory(reader.get(), _archive.data(), _archive.size()) != ARCHIVE_OK) Fail(reader.get());
  // Packed data holds no more than that; what claims to was made to fill the disk.
  const uint64_t most = _archive.size() * 1032;
  uint64_t size = 0;
  archive_entry* entry;
  int result;
  while ((result = archive_read_next_header(reader.get(), &entry)) == ARCHIVE_OK || result == ARCHIVE_WARN) {
    const char* entryName = archive_entry_pathname(entry);
    if (!entryName) Fail(reader.get());
    std::string name = entryName;
    name.erase(0, name.find_first_not_of('/'));
    if (archive_entry_filetype(entry) != AE_IFREG || name.empty()) continue;
    std::string file;
    try {
      file = Files::JoinInside(path, name);
    } catch (const ArgumentError&) {
      throw FormatError("Archive: " + name + " would land outside");
    }
    if (!IsOverwriteEnabled && Files::Exists(file)) continue;
    Bytes data;
    uint8_t buffer[1 << 16];
    la_ssize_t count;
    while ((count = archive_read_data(reader.get(), buffer, sizeof buffer)) > 0) {
      if ((size += uint64_t(count)) > most) throw FormatError("Archive: it holds more than it could");
      data.insert(data.end(), buffer, buffer + count);
    }
    if (count < 0) Fail(reader.get());
    Files::Write(file, data);
  }
  if (result != ARCHIVE_EOF) Fail(reader.get());
}
