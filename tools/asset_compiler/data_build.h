#pragma once
// DataBuild: everything between assets/ and the folder that the game reads.
//
//   compile --> are there arrangements? -- no ---------------------------------------------------------> pack
//                        '-- yes --> pack --> export default saves --> compile again, with generated/ --> pack
#include <string>

#include "tools/asset_compiler/packing.h"

struct DataBuild {
  std::string Sources, Cache, Output;
  std::string Generated;
  CodeStamps Code;
  bool IsRelease = false;  // also adds to released_ids.txt

  struct Result {
    Mistakes Found;  // with any, nothing is packed
    int CompiledCount = 0;
    PackingResult Packed;
  };
  Result Run() const;  // outside of any session
};
