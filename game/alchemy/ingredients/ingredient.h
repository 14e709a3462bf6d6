#pragma once
// IIngredient: what something edible is made of, wherever that has gone: into a pot, a glass, a cake.
//
//   if (const Ref<IIngredient> tomato = IngredientNamed("Tomato")) soup->SetColor(tomato->GetColor("Stew"));
//
// Things keep its ID. Whoever wants more of an ingredient than a colour adds a kind of IngredientDataAsset.
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "assets/template.h"
#include "game/core/values/dictionaries.h"
#include "game/scene/tags/tag.h"
#include "object/described.h"
#include "object/maths.h"

class IngredientDataAsset : public Asset {
  DESCRIBED;

 protected:
  IngredientDataAsset() = default;
};

class IIngredient {
 public:
  virtual ~IIngredient() = default;
  virtual const std::string& ID() const = 0;
  virtual const std::vector<Tag>& IngredientTags() const = 0;
  virtual const std::vector<Handle<IngredientDataAsset>>& IngredientDatas() const = 0;
  virtual Color GetColor(
      const std::string& purpose = {}) const = 0;  // "Juice"; without one of its own, its base colour

  template <class T>
  Ref<T> GetData() const {  // the first of that kind
    for (const Handle<IngredientDataAsset>& data : IngredientDatas())
      if (const Handle<T> found = data.template As<T>()) return found;
    return {};
  }
};

class IngredientAsset : public Asset, public IIngredient {
  DESCRIBED;

 public:
  const std::string& ID() const override { return _id; }
  const std::vector<Tag>& IngredientTags() const override { return _ingredientTags; }
  const std::vector<Handle<IngredientDataAsset>>& IngredientDatas() const override { return _ingredientDatas; }
  Color GetColor(const std::string& purpose) const override;

 private:
  std::string _id;
  Color _defaultColor;
  StringColorDictionary _colorOverrides;
  std::vector<Tag> _ingredientTags;
  std::vector<Handle<IngredientDataAsset>> _ingredientDatas;
};

// The piece that shows it in a pot, a bowl, a ladle; some may want another one than the rest.
class ChunkIngredientData : public IngredientDataAsset {
  DESCRIBED;

 public:
  struct TaggedChunk {
    ::Tag Tag;
    AssetRef<Template> AssetReference;
  };
  AssetRef<Template> GetChunkAsset(const Tag& place = {}) const;

 private:
  AssetRef<Template> _chunkAssetReference;
  std::vector<TaggedChunk> _chunkAssetReferencesByTag;
};

// The whole thing, to be seen where it went in.
class WholeIngredientData : public IngredientDataAsset {
  DESCRIBED;

 public:
  const AssetRef<Template>& WholeAssetReference() const { return _wholeAssetReference; }

 private:
  AssetRef<Template> _wholeAssetReference;
};

class IIngredientsService {
 public:
  virtual ~IIngredientsService() = default;
  virtual Ref<IIngredient> GetIngredient(const std::string& id) const = 0;  // whatever the letter case; or none
};
Ref<IIngredient> IngredientNamed(const std::string& id);  // none, too, where there is no service
