#pragma once
// DefaultSaves: each arrangement is spawned in its running room, without a window and with a fresh profile, and what
// the room then saves becomes an archive: "rooms/kitchen.arrangement.json" that of generated/rooms/kitchen.tar. The
// same arrangement gives the same bytes.
//
//   DefaultSaves saves(generated, stamps);
//   saves.Export(saves.Changed(arrangements), data, mistakes);
#include <string>
#include <vector>

#include "authored/mistakes.h"
#include "tools/asset_compiler/compile_cache.h"

struct ArrangedFile {
  std::string Source, Key;
  std::string Reach;  // another one whenever something has changed that its room could meet
};

class DefaultSaves {
 public:
  DefaultSaves(std::string generated, std::string stamps)
      : _generated(std::move(generated)), _stamps(std::move(stamps)) {}
  static bool IsArrangement(const CompiledFile& file);

  bool Forget(const std::vector<ArrangedFile>& present) const;  // deletes all others' archives; true: there were some
  std::vector<ArrangedFile> Changed(const std::vector<ArrangedFile>& present) const;  // since their archives were made

  // `data` has the packed files. Runs sessions of its own.
  void Export(const std::vector<ArrangedFile>& arrangements, const std::string& data, Mistakes& mistakes) const;

 private:
  std::string ArchiveOf(const ArrangedFile& file) const { return _generated + "/" + file.Key + ".tar"; }
  std::string StampFileOf(const ArrangedFile& file) const { return _stamps + "/" + file.Key; }
  std::string StampOf(const ArrangedFile& file) const;  // with the archive as it is

  std::string _generated, _stamps;  // folders
};
