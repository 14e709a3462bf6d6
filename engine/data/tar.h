#pragma once
// Tar archives of plain files, as default saves come in.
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
  struct Archive;
  std::unique_ptr<Archive> _archive;
};
