/*
 * Swaps one run of bytes for another in a file or a folder's files. Each file is read whole,
 * opened as a kept file, searched byte by byte and written back only if something changed. An
 * error in one file ends the run, with the earlier files already written.
 */
#include "tools/records/file_patcher.h"

#include <filesystem>

#include "data/files.h"
#include "game/persistence/records/kept_file.h"
#include "object/error.h"

namespace {
Bytes Replaced(ByteView data, ByteView oldValue, ByteView newValue) {
  Bytes result;
  // Counts the bytes of oldValue matched but not yet written: with 1 2 to become 9, the input 3 1
  // 2 1 gives 3 9 1, its last 1 added after the loop.
  size_t matched = 0;
  for (const uint8_t byte : data) {
    if (byte != oldValue[matched]) {
      result.insert(result.end(), oldValue.begin(), oldValue.begin() + ptrdiff_t(matched));
      result.push_back(byte);
      matched = 0;
    } else if (++matched == oldValue.size()) {
      result.insert(result.end(), newValue.begin(), newValue.end());
      matched = 0;
    }
  }
  result.insert(result.end(), oldValue.begin(), oldValue.begin() + ptrdiff_t(matched));
  return result;
}
}  // namespace

void MessagePackFilePatcher::Replace(const std::string& path, ByteView oldValue, ByteView newValue) {
  // Replaced reads oldValue[0] at the first byte, so it needs at least one.
  if (oldValue.empty()) throw ArgumentError("oldValue");
  if (std::filesystem::is_directory(path)) {
    for (const std::string& file : Files::List(path)) Replace(path + "/" + file, oldValue, newValue);
    return;
  }
  std::optional<Bytes> data = Files::Read(path);
  if (!data) throw FileNotFoundError("There is no " + path);
  const KeptFile::Soundness state = KeptFile::Open(*data);
  if (state == KeptFile::Soundness::Damaged) return;  // a new checksum would hide it, and its copy would not step in
  Bytes replaced = Replaced(*data, oldValue, newValue);
  if (replaced == *data) return;
  Files::Write(path, state == KeptFile::Soundness::Sound ? KeptFile::Seal(std::move(replaced)) : replaced);
}
