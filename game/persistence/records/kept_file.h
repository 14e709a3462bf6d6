#pragma once
// KeptFile: a file that survives damage. A checksum stands behind its bytes, and a copy of both in another folder.
//
//   const KeptFile::Found found = file.Read();       // any thread
//   if (found.Damage) Tell(*found.Damage);
//
// Files of former versions have neither, and are taken as they are.
#include <optional>
#include <string>

#include "object/bytes.h"

struct KeptFile {
  std::string Path, CopyPath;

  struct Found {
    std::optional<Bytes> Data;    // the copy's, if the file is damaged or lost; none: there is nothing sound
    std::optional<Bytes> Damage;  // what lay in its place then; empty for a lost file
  };
  Found Read() const;
  std::optional<Bytes> ReadCopy() const;  // none: there is no sound one

  static Bytes Seal(Bytes data);  // with the checksum
  enum class Soundness { Sound, Damaged, Unsealed };
  static Soundness Open(Bytes& sealed);  // takes the checksum off, if there is one
};
