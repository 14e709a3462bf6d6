// Labels name texts that there are. What English says and another language does not is told: until it is translated,
// families there read English.
#include <map>

#include "authored/node_text.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr std::string_view Folder = "Configs/Localization/", English = "en";
constexpr std::string_view Help = "Configs/Help.json";   // a server may send it, and says only "Question" and "Answer"
using Texts = std::map<std::string, Node, std::less<>>;  // by key

void CheckKeys(const Node& node, const Texts& texts, Mistakes& mistakes) {
  for (const Node& item : node.Items()) CheckKeys(item, texts, mistakes);
  const bool isHelp = node.File() == Help;
  const Node* call = node.Find("call");
  const bool isSet = call && call->Text().ends_with(".SetLocalizationKey");
  for (const Node::Entry& entry : node.Entries()) {
    const bool isKey = entry.Key.ends_with("LocalizationKey") || (isSet && entry.Key == "with") ||
                       (isHelp && (entry.Key == "Question" || entry.Key == "Answer"));
    if (isKey && !entry.Value.Text().empty() && !texts.contains(entry.Value.Text()))
      mistakes.Add(entry.Value, entry.Key + ": there is no text " + entry.Value.Shown() + " in " + std::string(Folder) +
                                    std::string(English));
    CheckKeys(entry.Value, texts, mistakes);
  }
}

const SourceCheck s_texts([](const SourceFiles& files, Mistakes& mistakes) {
  std::map<std::string, Texts> languages;
  for (const auto& file : files) {
    const std::string& path = file->Path();
    const size_t end = path.starts_with(Folder) ? path.find('/', Folder.size()) : path.npos;
    if (end == path.npos || !path.ends_with(".json")) continue;
    Texts& texts = languages[path.substr(Folder.size(), end - Folder.size())];
    Mistakes toldElsewhere;
    if (const auto table = ParseAuthored(file->Text(), path, toldElsewhere))
      for (const Node::Entry& text : table->Entries()) texts.emplace(text.Key, text.Value);
  }
  const Texts& english = languages[std::string(English)];
  for (const auto& file : files) {
    const bool hasKeys = file->Path() == Help || file->Text().find("LocalizationKey") != std::string_view::npos;
    if (!file->Path().ends_with(".json") || !hasKeys) continue;
    Mistakes toldElsewhere;
    if (const auto node = ParseAuthored(file->Text(), file->Path(), toldElsewhere)) CheckKeys(*node, english, mistakes);
  }
  for (const auto& [key, text] : english) {
    std::string missing;
    for (const auto& [language, texts] : languages)
      if (!texts.contains(key)) missing += (missing.empty() ? "" : ", ") + language;
    if (!missing.empty()) mistakes.Warn(text, '"' + key + "\" is not translated yet into " + missing);
  }
});
}  // namespace
