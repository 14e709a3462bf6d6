#pragma once
// Archives of plain files: tar, as default saves come in, and zip, for whoever packs a folder.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "object/bytes.h"

struct TarFile {
  std::string Name;  // relative, and never leads out of the folder that it is put into
  Bytes Data;
};
// All or nothing: whatever is damaged in an archive, or would land outside, is an error. What is no plain file is left
// out.
std::vector<TarFile> ReadTar(ByteView archive);

// Equal files give equal bytes, whenever they are packed.
class TarWriter {
 public:
  TarWriter();
  ~TarWriter();
  void Add(std::string_view name, ByteView data);
  Bytes Finish();

 private:
  std::unique_ptr<struct ArchiveOutput> _archive;
};

// Throws a FormatError at the first thing that is damaged, needs another password, or would land outside of the folder.
class ZipArchiveReader {
 public:
  explicit ZipArchiveReader(ByteView archive, std::string password = {}) : _archive(archive), _password(password) {}
  bool IsOverwriteEnabled = false;  // else files that are there already stay as they are
  void ExtractAll(const std::string& path) const;

 private:
  ByteView _archive;  // the caller's
  std::string _password;
};

class ZipArchiveWriter {
 public:
  explicit ZipArchiveWriter(const std::string& password = {}, int compressionLevel = 6);  // 0 to 9
  ~ZipArchiveWriter();
  void AddFile(const std::string& path, std::string_view entryName);
  Bytes Finish();

 private:
  std::unique_ptr<struct ArchiveOutput> _archive;
};
