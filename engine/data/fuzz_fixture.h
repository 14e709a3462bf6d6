#pragma once
// Whatever reads bytes from outside is given damaged ones in the test run (tests/fuzz): it ends in an Error or in
// nothing, and takes no more memory than they could need. Each reader is registered beside its format, in a file
// *_fuzz.cpp:
//
//   const FuzzSubject s_url({.Name = "Url",
//                            .Read = [](ByteView data) { Url::Parse(AsText(data)); },
//                            .Seeds = [] { return FuzzSeeds{FuzzText("https://example.org/a?b=c")}; }});
#include <string_view>
#include <vector>

#include "object/bytes.h"

using FuzzSeeds = std::vector<Bytes>;
inline Bytes FuzzText(std::string_view text) { return {text.begin(), text.end()}; }

struct FuzzSubjectInfo {
  const char* Name;
  void (*Read)(ByteView data);
  FuzzSeeds (*Seeds)();           // whole ones, to be damaged
  size_t FreeMemory = 64 * 1024;  // what may be taken for the smallest input
  bool HasOwnSessions = false;    // it makes a Session for each reading; else all share one
};

struct FuzzSubject {
  explicit FuzzSubject(const FuzzSubjectInfo& info) { All().push_back(info); }
  static std::vector<FuzzSubjectInfo>& All() {
    static std::vector<FuzzSubjectInfo> subjects;
    return subjects;
  }
};
