// IngredientVisualizer: colours parts of a machine or jug like the liquid that is in it.
#include "game/alchemy/liquids/liquid.h"
#include "game/visuals/liquid/liquid_renderer.h"
#include "object/type.h"
#include "render/renderer.h"
#include "scene/component.h"

class IngredientVisualizer : public Component {
  DESCRIBED;

 public:
  enum class Channel { Albedo, Metallic, TopLayerLiquid };  // the material's, its paint's, that of a LiquidRenderer

  void OnLiquidChanged(const Liquid& liquid) {
    for (const Ref<Renderer>& renderer : _renderers) {
      if (!renderer || renderer->Materials().empty()) continue;
      if (_channel == Channel::TopLayerLiquid) {
        if (const auto drink = renderer->GetComponent<LiquidRenderer>()) drink->SetTopLayerColor(liquid.Color());
        continue;
      }
      const Handle<Material>& material = renderer->OwnMaterials()[0];
      Color color = liquid.Color();
      if (_maintainRendererAlpha) color.A = material->Get<Color>(Property()).A;
      material->Set(Property(), color);
    }
  }

 private:
  NameHash Property() const { return _channel == Channel::Metallic ? "_TilingColor" : "_Color"; }

  Channel _channel = Channel::Albedo;
  std::vector<Ref<Renderer>> _renderers;
  bool _maintainRendererAlpha = false;
};

TYPE(IngredientVisualizer::Channel, "Vantor.VIX.Liquids.IngredientVisualizer.Channel") {
  type.Member("Albedo", IngredientVisualizer::Channel::Albedo);
  type.Member("Metallic", IngredientVisualizer::Channel::Metallic);
  type.Member("TopLayerLiquid", IngredientVisualizer::Channel::TopLayerLiquid);
}
TYPE(IngredientVisualizer, "Vantor.VIX.Liquids.IngredientVisualizer") {
  type.Base<Component>();
  type.Field("Channel", &IngredientVisualizer::_channel);
  type.Field("Renderers", &IngredientVisualizer::_renderers);
  type.Field("MaintainRendererAlpha", &IngredientVisualizer::_maintainRendererAlpha);
  type.Method("OnLiquidChanged", &IngredientVisualizer::OnLiquidChanged);
}
