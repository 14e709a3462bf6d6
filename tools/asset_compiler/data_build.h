#pragma once
// DataBuild: everything between assets/ and the folder that the game reads.
//
//   compile --> is each room furnished as it now is? -- yes ----------------------------------------------> pack
//                        '-- no --> pack --> furnish those that have changed --> compile again, with them --> pack
#include <string>

#include "tools/asset_compiler/code_stamps.h"
#include "tools/asset_compiler/packing.h"

struct DataBuild {
  std::string Sources, Cache, Output;
  std::string Generated;
  CodeStamps Code;
  bool IsRelease = false;   // also adds to released_ids.txt
  bool OnlyChecks = false;  // packs nothing

  struct Result {
    Mistakes Found;  // with any, nothing is packed
    int CompiledCount = 0, FurnishedCount = 0;
    PackingResult Packed;
  };
  Result Run() const;  // outside of any session
};
