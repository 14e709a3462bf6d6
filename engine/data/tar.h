#pragma once
// Tar archives of plain files, as default saves come in.
#include <memory>
#include <string>
#include <string_view>

#include "data/bytes.h"

// Writes the archive's files below a folder; everything else in it is left out. Without `overwrite` a file that is
// there already stays. The first entry that is damaged, or that would land outside, ends it with an error; what was
// written before stays.
void ExtractTar(ByteView archive, const std::string& folder, bool overwrite);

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
