// IngredientHint: what a finger holds can go in here: fruit into a jug.
//
//   "InnerHint": { "type": "IngredientHint", "HintPosition": ".", "Comparison": { "Tags": ["Fruit"], "Mode": "Or" } }
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/dollhouse/hints/hint.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/type.h"

class IngredientHint : public UIHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override {
    const auto provider = held.GetComponent<IIngredientProvider>();
    const Ref<IIngredient> ingredient = provider ? provider->GetIngredient() : nullptr;
    return ingredient && _comparison.AreTagsMatching(ingredient->IngredientTags());
  }

 private:
  TagComparison _comparison;  // of ingredients
};

TYPE(IngredientHint, "Vantor.VIX.Ingredients.IngredientHint") {
  type.Base<UIHint>();
  type.Field("Comparison", &IngredientHint::_comparison);
}
