#pragma once
// The recipes as the text of the configuration "Alchemy": for the build, and for whoever changes some of them.
//
//   JsonConfigurationFileWriter::WriteFile("Alchemy.json", recipes);
//   { "Combinations": [{ "Input": ["Tomato", "Knife"], "Output": ["TomatoSliced"] }] }
#include <string>
#include <vector>

struct Combination;

namespace Vantor::Alchemy {  // the records of the same names are what savers write
struct CombinationSurrogate {
  std::vector<std::string> Input, Output;  // names of tags, whether or not there are such
};

struct ConfigurationSurrogate {
  std::vector<CombinationSurrogate> Combinations;

  ConfigurationSurrogate() = default;
  explicit ConfigurationSurrogate(const std::vector<Combination>& recipes);
  std::vector<std::string> GetUniqueTagNames() const;  // in their order, each once, whatever its letters' case
  std::string ToJson() const;
};
}  // namespace Vantor::Alchemy

namespace JsonConfigurationFileWriter {
void WriteFile(const std::string& path, const std::vector<Combination>& recipes);  // in place of what was there
}
