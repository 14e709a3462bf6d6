#pragma once
// What the build leaves in build/generated for people: a text to begin with. Nothing of it goes into the game.
//
//   const SourceExport s_songs([](const SourceFiles& files, const std::string& folder) { ... });
#include "tools/asset_compiler/source_kind.h"

struct SourceExport {
  using Run = void (*)(const SourceFiles& files, const std::string& folder);
  explicit SourceExport(Run run) { All().push_back(run); }
  static std::vector<Run>& All() {
    static std::vector<Run> s_all;
    return s_all;
  }
};
