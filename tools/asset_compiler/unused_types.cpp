// What authors may use has an example: a type that neither data names nor code makes is told.
#include <algorithm>

#include "animation/state_behaviour.h"
#include "assets/asset.h"
#include "object/used_by_code.h"
#include "scene/component.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
struct Exception {
  const char* Name;
  const char* Reason;
};
constexpr Exception s_exceptions[] = {
    {"AddressedSettingsAsset", "names settings that a maker's own build brings later"},
    {"AudioSettings", "for a maker's own build"},
    {"PlatformSpecificModuleSettings", "for a maker's build for several devices"},
    {"PreloadSettings", "for a maker's own build"},
    {"UniqueProjectIdentifier", "for a maker with several games"},
    {"JsonSerializerAsset", "chosen by whoever writes files of another kind"},
    {"MessagePackSerializerAsset", "the same"},
    {"CharacterHeadAsset", "our dolls have head and skin in one piece with the body"},
    {"CharacterSkinAsset", "the same"},
    {"Context", "an older form, with which nothing new begins"},
    {"State", "the same"},
    {"TouchSource", "code derives from it"},
    {"AppearanceCategoryCollectionElement", "only the wardrobe's own carousel makes it"},
    {"DialogView", "for questions on letters that stand in a room: ours are on paper"},
    {"TransformSync", "for garments of several parts: ours follow their bones"},
};

bool IsForAuthors(const TypeInfo& type) {
  return type.IsConcrete() && (type.Is<Component>() || type.Is<Asset>() || type.Is<StateBehaviour>());
}

const SourceCheck s_unused([](const SourceFiles& files, Mistakes& mistakes) {
  std::vector<const TypeInfo*> used;
  std::set<std::string, std::less<>> named;
  for (const auto& file : files) {
    named.insert(file->UsedTypes().begin(), file->UsedTypes().end());
    for (const DeclaredAsset& asset : file->Declared()) named.insert(asset.Type);
  }
  if (!named.contains("Vantor.Workbench.Shelf")) return;  // a small project of a test
  for (const std::string& name : named)
    if (const TypeInfo* type = Types::Find(name)) used.push_back(type);
  for (const std::type_info* type : UsedByCode::All()) used.push_back(&Types::Of(*type));
  const auto isUsed = [&](const TypeInfo& type) {
    return std::ranges::any_of(used, [&](const TypeInfo* one) { return one->DerivesFrom(type); }) ||
           std::ranges::any_of(Types::LookedFor(), [&](auto* finds) { return finds(type); }) ||
           std::ranges::any_of(s_exceptions, [&](const Exception& one) { return type.Name() == one.Name; });
  };
  for (const TypeInfo* type : Types::All())
    if (IsForAuthors(*type) && !isUsed(*type))
      mistakes.Warn(std::string_view("Workbench"),
                    std::string(type->Name()) +
                        ": neither a room nor the workbench uses it. Give it an example, as "
                        "game/workbench/README.md shows.");
});
}  // namespace
