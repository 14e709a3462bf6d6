// WholeIngredientVisualizer: the fruit itself, swimming in the jug that its juice is in.
#include "assets/template.h"
#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient.h"
#include "game/alchemy/liquids/liquid.h"
#include "game/visuals/displays/template_display.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/log.h"
#include "object/type.h"
#include "render/renderer.h"

class WholeIngredientVisualizer : public Component {
  DESCRIBED;

 public:
  void OnLiquidChanged(const Liquid& liquid) {
    if (!liquid.HasIngredient()) return;
    const auto whole = liquid.Ingredient->GetData<WholeIngredientData>();
    if (!whole)
      return Log::Error("WholeIngredientVisualizer: " + liquid.Ingredient->ID() +
                            " does not contain a WholeIngredientData, add one to the IngredientDatas list",
                        this);
    _whole.Show(whole->WholeAssetReference(), _ingredientMarker, _visualHandler);
  }

 protected:
  void OnWake() override { _whole.Arrived.Add(this, &WholeIngredientVisualizer::Fit); }
  void OnDestroyed() override { _whole.Clear(); }

 private:
  void Author(Authoring& authoring) {
    authoring.Default(_visualHandler, GetBelow<VisualHandler>(Inactive::Include));
    authoring.Default(_ingredientMarker, OwnObject().Find("IngredientMarker"));
  }

  // Its largest side becomes as long as there is room.
  void Fit(Ref<SceneObject> shown) {
    if (!shown) return;
    shown->SetLocalPosition({});
    const auto renderers = shown->GetAllBelow<Renderer>(Inactive::Include);
    if (renderers.empty()) return;
    Bounds around = renderers[0]->WorldBounds();
    for (const Ref<Renderer>& renderer : renderers) around.Include(renderer->WorldBounds());
    const Vec3 size = around.Size();
    shown->SetLocalScale(Vec3(_maximumSize / std::max({size.x, size.y, size.z})));
  }

  Ref<VisualHandler> _visualHandler;
  Ref<SceneObject> _ingredientMarker;
  float _maximumSize = 0.25f;
  TemplateDisplay _whole;
};

TYPE(WholeIngredientVisualizer, "Vantor.VIX.Liquids.WholeIngredientVisualizer") {
  type.Base<Component>();
  type.Field("VisualHandler", &WholeIngredientVisualizer::_visualHandler);
  type.Field("IngredientMarker", &WholeIngredientVisualizer::_ingredientMarker);
  type.Field("MaximumSize", &WholeIngredientVisualizer::_maximumSize).NonNegative();
  type.Method("OnLiquidChanged", &WholeIngredientVisualizer::OnLiquidChanged);
  type.Authoring(&WholeIngredientVisualizer::Author);
}
