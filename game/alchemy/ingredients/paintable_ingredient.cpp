// PaintableIngredient: gives a part of a thing the colour of the ingredient that it gets.
//
//   "PaintableIngredient": { "IngredientColourOverrideKey": "Filling" }
//   "wire": [{ "on": "IngredientReceiver.IngredientProcessed", "call": "PaintableIngredient.ProcessIngredient" }]
#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/visuals/paint/paintable.h"
#include "object/type.h"

class PaintableIngredient : public Component {
  DESCRIBED;

 public:
  void ProcessIngredient(Ref<IIngredientReceiver>, Ref<IIngredient> ingredient) { Paint(ingredient); }
  void Paint(Ref<IIngredient> ingredient) {  // for an IngredientTransferOutput
    if (!ingredient) throw NullArgumentError("ingredient");
    if (_paintable) _paintable->SetPaint({}, ingredient->GetColor(_ingredientColourOverrideKey));
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_paintable, GetBelow<PaintableTarget>(Inactive::Include)); }
  Ref<PaintableTarget> _paintable;
  std::string _ingredientColourOverrideKey;
};

TYPE(PaintableIngredient, "Vantor.VIX.Ingredients.PaintableIngredient") {
  type.Base<Component>();
  type.Field("Paintable", &PaintableIngredient::_paintable);
  type.Field("IngredientColourOverrideKey", &PaintableIngredient::_ingredientColourOverrideKey);
  type.Method("ProcessIngredient", &PaintableIngredient::ProcessIngredient);
  type.Method("Paint", &PaintableIngredient::Paint);
  type.Authoring(&PaintableIngredient::Author);
}
