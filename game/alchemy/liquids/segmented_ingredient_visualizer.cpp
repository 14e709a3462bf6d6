// SegmentedIngredientVisualizer: pieces of what a drink is made of swim on it, in the tub of a machine.
//
//   "SegmentedIngredientVisualizer": { "SegmentLayout": "Pieces" }
//   "wire": [{ "on": "LiquidDispenser.LiquidChanged", "call": "SegmentedIngredientVisualizer.OnLiquidChanged" }]
#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient.h"
#include "game/alchemy/liquids/liquid.h"
#include "game/alchemy/segments/segment_layout.h"
#include "object/type.h"

class SegmentedIngredientVisualizer : public Component {
  DESCRIBED;

 public:
  void OnLiquidChanged(const Liquid& liquid) {
    if (!_segmentLayout) return;
    _segmentLayout->Clear();
    const auto pieces = liquid.HasIngredient() ? liquid.Ingredient->GetData<ChunkIngredientData>() : nullptr;
    if (pieces) _segmentLayout->AssignAsset(pieces->GetChunkAsset(_segmentIngredientTag));
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_segmentLayout, GetBelow<SegmentLayout>(Inactive::Include)); }

  Ref<SegmentLayout> _segmentLayout;
  Tag _segmentIngredientTag;  // of the place, for ingredients that have another piece for it
};

TYPE(SegmentedIngredientVisualizer, "Vantor.VIX.Liquids.SegmentedIngredientVisualizer") {
  type.Base<Component>();
  type.Field("SegmentLayout", &SegmentedIngredientVisualizer::_segmentLayout);
  type.Field("SegmentIngredientTag", &SegmentedIngredientVisualizer::_segmentIngredientTag);
  type.Method("OnLiquidChanged", &SegmentedIngredientVisualizer::OnLiquidChanged);
  type.Authoring(&SegmentedIngredientVisualizer::Author);
}
