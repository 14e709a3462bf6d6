#include "game/alchemy/recipes/alchemy_service.h"

#include <algorithm>

#include "game/alchemy/recipes/alchemy_asset_map.h"
#include "game/alchemy/recipes/alchemy_configuration.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/alchemy/recipes/combination_operation.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

size_t AlchemyService::TagsHash::operator()(std::span<const Tag> tags) const {
  size_t hash = 17;
  for (const Tag& tag : tags) hash = hash * 23 + std::hash<Tag>()(tag);
  return hash;
}
bool AlchemyService::SameTags::operator()(std::span<const Tag> a, std::span<const Tag> b) const {
  return std::ranges::equal(a, b);
}

AlchemyService::AlchemyService(Handle<AlchemyConfiguration> configuration, Handle<AlchemyAssetMapAsset> assetMap)
    : _configuration(std::move(configuration)), _assetMap(std::move(assetMap)) {}
AlchemyService::~AlchemyService() = default;

const Combination* AlchemyService::TryGetCombination(std::span<const Tag> tags) {
  if (std::exchange(_edition, _configuration->Edition()) != _configuration->Edition()) _found.clear();
  if (const auto known = _found.find(tags); known != _found.end()) return known->second;
  const Combination* best = nullptr;
  for (const Combination& recipe : _configuration->Combinations())
    if ((!best || recipe.Input->size() > best->Input->size()) && recipe.ContainsInput(tags)) best = &recipe;
  _found.emplace(std::vector(tags.begin(), tags.end()), best);
  return best;
}

const Combination* AlchemyService::TryGetExactCombination(std::span<const Tag> tags) const {
  for (const Combination& recipe : _configuration->Combinations())
    if (recipe.EqualsInput(tags)) return &recipe;
  return nullptr;
}

std::vector<const Combination*> AlchemyService::TryGetCombinations(std::span<const Tag> tags) const {
  std::vector<const Combination*> found;
  for (const Combination& recipe : _configuration->Combinations())
    if (recipe.ContainsInput(tags)) found.push_back(&recipe);
  return found;
}

AssetRef<Template> AlchemyService::TryGetAssetReference(const Tag& tag) const { return _assetMap->Find(tag); }

static std::vector<Tag> TagsOfAll(const std::vector<Ref<CombinableBehaviour>>& things) {
  std::vector<Tag> tags;
  for (const Ref<CombinableBehaviour>& thing : things)
    if (thing) tags.insert(tags.end(), thing->Tags().begin(), thing->Tags().end());
  return tags;
}

std::unique_ptr<CombinationOperation> AlchemyService::TryCombination(std::vector<Ref<CombinableBehaviour>> things) {
  const Combination* recipe = TryGetCombination(TagsOfAll(things));
  return Begin(recipe, std::move(things));
}

std::unique_ptr<CombinationOperation> AlchemyService::TryExactCombination(
    std::vector<Ref<CombinableBehaviour>> things) {
  const Combination* recipe = TryGetExactCombination(TagsOfAll(things));
  return Begin(recipe, std::move(things));
}

std::unique_ptr<CombinationOperation> AlchemyService::Begin(const Combination* recipe,
                                                            std::vector<Ref<CombinableBehaviour>> things) const {
  if (!recipe) return nullptr;
  std::vector<AssetRef<Template>> results;
  for (const Tag& tag : *recipe->Output)
    if (const AssetRef<Template> result = TryGetAssetReference(tag)) results.push_back(result);
  return std::make_unique<CombinationOperation>(*recipe, std::move(things), std::move(results));
}

class AlchemySettings : public ModuleSettings {
  DESCRIBED;

 public:
  const Handle<AlchemyAssetMapAsset>& AssetMap() const { return _assetMap; }

 private:
  Handle<AlchemyAssetMapAsset> _assetMap;
};

class AlchemyInitializer : public ModuleInitializer<AlchemySettings> {
 protected:
  void InitializeModule() override {
    if (!Settings().AssetMap()) Fail("IAlchemyAssetMap is null.");
    const Handle<AlchemyConfiguration> configuration = DynamicConfiguration::Create<AlchemyConfiguration>();
    CoreServices::Own<IAlchemyService>(std::make_unique<AlchemyService>(configuration, Settings().AssetMap()));
    configuration->Load();
    OnSuccess();
  }
  bool IsModuleInitialized() const override { return bool(CoreServices::Get<IAlchemyService>()); }
};

TYPE(AlchemySettings, "Vantor.Alchemy.AlchemySettings") {
  type.Base<ModuleSettings>();
  type.Field("AssetMap", &AlchemySettings::_assetMap);
}
TYPE(AlchemyInitializer, "Vantor.Alchemy.Initialization.AlchemyInitializer") { type.Base<ModuleInitializer<>>(); }
