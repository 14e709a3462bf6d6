// IngredientsServiceInitializer: all ingredients that there are, found by their IDs.
#include <map>

#include "game/alchemy/ingredients/ingredient.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/core/values/texts.h"
#include "object/type.h"

namespace {
class IngredientsService : public Object, public IIngredientsService {
 public:
  explicit IngredientsService(const std::vector<Handle<IngredientAsset>>& ingredients) {
    for (const Handle<IngredientAsset>& ingredient : ingredients)
      if (ingredient && !_ingredients.try_emplace(ingredient->ID(), ingredient).second)
        throw ArgumentError("ingredients", "There are two called " + ingredient->ID());
  }
  Ref<IIngredient> GetIngredient(const std::string& id) const override {
    const auto found = _ingredients.find(id);
    return found == _ingredients.end() ? Ref<IIngredient>() : Ref<IIngredient>(found->second);
  }

 private:
  std::map<std::string, Handle<IngredientAsset>, IgnoringCase> _ingredients;
};
}  // namespace

Ref<IIngredient> IngredientNamed(const std::string& id) {
  const auto service = CoreServices::Get<IIngredientsService>();
  return service ? service->GetIngredient(id) : Ref<IIngredient>();
}

class IngredientsServiceInitializer : public ScriptableInitializer {
  DESCRIBED;

 public:
  void Initialize() override {
    CoreServices::Own<IIngredientsService>(std::make_unique<IngredientsService>(_ingredients));
    OnSuccess();
  }

 private:
  std::vector<Handle<IngredientAsset>> _ingredients;
};

TYPE(IngredientsServiceInitializer, "Vantor.VIX.Ingredients.IngredientsServiceInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("Ingredients", &IngredientsServiceInitializer::_ingredients);
}
