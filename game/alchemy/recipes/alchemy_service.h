#pragma once
// IAlchemyService: the cook book. Which things make something together, and what.
//
//   const auto alchemy = CoreServices::Get<IAlchemyService>();
//   if (alchemy && alchemy->TryGetCombination(tags)) hint.Show();
//
// Of several recipes that fit, the one with the most ingredients counts, and of those the first. What nobody has a
// recipe for makes nothing.
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "assets/asset_ref.h"
#include "assets/template.h"
#include "game/scene/tags/tag.h"

class AlchemyAssetMapAsset;
class AlchemyConfiguration;
class CombinableBehaviour;
class CombinationOperation;
struct Combination;

class IAlchemyService {
 public:
  virtual ~IAlchemyService() = default;

  // Null: none. It stays where it is until the book changes, so keep no pointer to it.
  virtual const Combination* TryGetCombination(std::span<const Tag> tags) = 0;
  virtual const Combination* TryGetExactCombination(std::span<const Tag> tags) const = 0;  // that takes all of them
  virtual std::vector<const Combination*> TryGetCombinations(std::span<const Tag> tags) const = 0;
  // The placeholder of what bears that tag; empty: there is none.
  virtual AssetRef<Template> TryGetAssetReference(const Tag& tag) const = 0;
  // The recipe of these things, ready to be carried out; null: there is none.
  virtual std::unique_ptr<CombinationOperation> TryCombination(std::vector<Ref<CombinableBehaviour>> things) = 0;
  virtual std::unique_ptr<CombinationOperation> TryExactCombination(std::vector<Ref<CombinableBehaviour>> things) = 0;
};

class AlchemyService : public Object, public IAlchemyService {
 public:
  AlchemyService(Handle<AlchemyConfiguration> configuration, Handle<AlchemyAssetMapAsset> assetMap);
  ~AlchemyService() override;

  const Combination* TryGetCombination(std::span<const Tag> tags) override;
  const Combination* TryGetExactCombination(std::span<const Tag> tags) const override;
  std::vector<const Combination*> TryGetCombinations(std::span<const Tag> tags) const override;
  AssetRef<Template> TryGetAssetReference(const Tag& tag) const override;
  std::unique_ptr<CombinationOperation> TryCombination(std::vector<Ref<CombinableBehaviour>> things) override;
  std::unique_ptr<CombinationOperation> TryExactCombination(std::vector<Ref<CombinableBehaviour>> things) override;

 private:
  struct TagsHash {
    using is_transparent = void;
    size_t operator()(std::span<const Tag> tags) const;
  };
  struct SameTags {
    using is_transparent = void;
    bool operator()(std::span<const Tag> a, std::span<const Tag> b) const;
  };

  std::unique_ptr<CombinationOperation> Begin(const Combination* recipe,
                                              std::vector<Ref<CombinableBehaviour>> things) const;

  Handle<AlchemyConfiguration> _configuration;
  Handle<AlchemyAssetMapAsset> _assetMap;
  int _edition = 0;  // of the book, at the last question
  std::unordered_map<std::vector<Tag>, const Combination*, TagsHash, SameTags> _found;  // null: they make nothing
};
