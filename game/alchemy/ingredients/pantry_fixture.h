#pragma once
// PantryFixture: a test's ingredients. It has whatever it is asked for; those that need tags are given some.
//
//   PantryFixture& foods = CoreServices::Own<IIngredientsService>(std::make_unique<PantryFixture>());
//   foods["Cheese"].Tags = {PropTags::NotVegan};
#include <map>
#include <memory>

#include "game/alchemy/ingredients/ingredient.h"

struct FoodFixture : Object, IIngredient {
  explicit FoodFixture(std::string id) : Id(std::move(id)) {}
  const std::string& ID() const override { return Id; }
  const std::vector<Tag>& IngredientTags() const override { return Tags; }
  const std::vector<Handle<IngredientDataAsset>>& IngredientDatas() const override { return Datas; }
  Color GetColor(const std::string&) const override { return {}; }
  std::string Id;
  std::vector<Tag> Tags;
  std::vector<Handle<IngredientDataAsset>> Datas;
};

struct PantryFixture : Object, IIngredientsService {
  FoodFixture& operator[](const std::string& id) const {
    std::unique_ptr<FoodFixture>& known = Known[id];
    if (!known) known = std::make_unique<FoodFixture>(id);
    return *known;
  }
  Ref<IIngredient> GetIngredient(const std::string& id) const override {
    return id.empty() ? Ref<IIngredient>() : Ref<IIngredient>((*this)[id]);
  }
  mutable std::map<std::string, std::unique_ptr<FoodFixture>> Known;
};
