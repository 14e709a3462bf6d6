// Who makes a thing writes its content, NAME.content.template.json. Its placeholder, NAME, which saves, trays and
// arrangements name, is the same for all but for the two templates that it tells; so the build writes it, unless there
// is one written by hand.
#include "data/json.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr std::string_view Content = ".content.template.json";

const SourceFeed s_placeholders([](const SourceFiles& files) {
  std::vector<FedFile> placeholders;
  for (const auto& content : files) {
    if (!content->Path().ends_with(Content)) continue;
    const std::string key = content->Path().substr(0, content->Path().size() - Content.size());
    const std::string path = key + ".template.json";
    if (SourceAt(files, path)) continue;
    const ValueMap proxy{{"AssetReference", key + ".content"}, {"PrefabReference", key}};
    placeholders.push_back({.Path = path,
                            .Text = WriteJson(ValueMap{{"extends", "props/base/placeholder"},
                                                       {"components", ValueMap{{"CompositeObjectProxy", proxy}}}})});
  }
  return placeholders;
});
}  // namespace
