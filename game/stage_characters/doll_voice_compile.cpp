// Whatever a VoiceMoment lets dolls say, each of them must know.
#include <map>
#include <set>

#include "authored/node.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr std::string_view VoicesFolder = "voices/", NarratorFolder = "narrator", ClipEnding = ".ogg",
                           ControllerEnding = ".controller.json";

// By speaker. "greeting_2" is also a "greeting".
std::map<std::string, std::set<std::string>> KnownLines(const SourceFiles& files) {
  std::map<std::string, std::set<std::string>> known;
  for (const auto& file : files) {
    if (!file->Path().starts_with(VoicesFolder) || !file->Path().ends_with(ClipEnding)) continue;
    const std::string key = file->Key().substr(VoicesFolder.size());
    const size_t slash = key.find('/');
    std::set<std::string>& lines = known[key.substr(0, slash)];
    lines.insert(key.substr(slash + 1));
    lines.insert(key.substr(slash + 1, key.rfind('_') - slash - 1));
  }
  known.erase(std::string(NarratorFolder));
  return known;
}

template <class F>
void ForEachMoment(const Node& node, const F& act) {
  const Node* type = node.Find("type");
  if (type && type->Text() == "VoiceMoment") act(node);
  for (const Node::Entry& member : node.Entries()) ForEachMoment(member.Value, act);
  for (const Node& item : node.Items()) ForEachMoment(item, act);
}

const SourceCheck s_spokenLines([](const SourceFiles& files, Mistakes& mistakes) {
  const auto known = KnownLines(files);
  for (const auto& file : files) {
    if (!file->Path().ends_with(ControllerEnding) || file->Text().find("VoiceMoment") == std::string_view::npos)
      continue;
    const std::optional<Node> controller = file->Authored();
    if (!controller) continue;
    ForEachMoment(*controller, [&](const Node& moment) {
      for (const char* field : {"Line", "OpeningLine"}) {
        const Node* line = moment.Find(field);
        if (!line) continue;
        for (const auto& [speaker, lines] : known)
          if (!lines.contains(std::string(line->Text())))
            mistakes.Add(*line, speaker + " has no line " + line->Shown() + " in voices/");
      }
    });
  }
});
}  // namespace
