// Every language says what English says, so that no family meets a label in another language.
#include <map>
#include <set>

#include "authored/node_text.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr std::string_view Folder = "Configs/Localization/", English = "en";

const SourceCheck s_texts([](const SourceFiles& files, Mistakes& mistakes) {
  struct Language {
    std::string File;  // one of its tables
    std::set<std::string> Keys;
  };
  std::map<std::string, Language, std::less<>> languages;
  for (const auto& file : files) {
    const std::string& path = file->Path();
    const size_t end = path.starts_with(Folder) ? path.find('/', Folder.size()) : path.npos;
    if (end == path.npos || !path.ends_with(".json")) continue;
    Language& language = languages[path.substr(Folder.size(), end - Folder.size())];
    if (language.File.empty()) language.File = path;
    Mistakes toldElsewhere;
    if (const auto texts = ParseAuthored(file->Text(), path, toldElsewhere))
      for (const Node::Entry& text : texts->Entries()) language.Keys.insert(text.Key);
  }
  const std::set<std::string> needed = languages[std::string(English)].Keys;
  for (const auto& [id, language] : languages)
    for (const std::string& key : needed)
      if (!language.Keys.count(key)) mistakes.Add(language.File, 1, "there is no text \"" + key + "\" as in English");
});
}  // namespace
