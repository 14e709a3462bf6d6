#pragma once
// The game's command line.
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "object/error.h"
#include "object/maths.h"

class OptionsError : public Error {
  using Error::Error;
};

struct Options {
  bool IsHeadless = false, IsTimed = false, WantsHelp = false, IsVerbose = false;
  std::string Profile;  // empty: the player's own; for scripts a fresh one, thrown away at the end
  std::optional<Int2> Size;
  std::string Locale;
  uint32_t Seed = 1, Shuffle = 0, Rate = 60;
  std::vector<std::pair<std::string, std::string>> Settings;  // of the files behind --settings, then those of --set
  std::vector<std::pair<std::string, std::string>> Device;
  std::vector<std::string> Scripts;
  std::string OutFolder = ".", StatsFile;
  std::string LifeFile;  // between the lives of one scripted play: where the next one begins

  // All frames are equally long, by Rate, however long they take.
  bool IsStepped() const { return IsHeadless && !IsTimed; }
  static Options Read(int count, char** arguments);  // throws OptionsError
  static const char* Help();                         // help.txt
};
