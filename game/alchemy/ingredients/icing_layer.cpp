// IcingLayer: the icing of a cake, a bun, a pie. It is not seen until an ingredient comes; then it also covers the
// pieces that are stacked on this one.
//
//   "IcingLayer": { "PaintableTarget": "Icing/PaintableTarget", "IcingTextureReference": "textures/icing" }
//   "wire": [{ "on": "IngredientReceiver.IngredientProcessed", "call": "IcingLayer.IngredientProcessed" }]
//
// It keeps nothing itself: the receiver remembers the ingredient, and tells again when the room is opened.
#include "animation/animator.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/recipes/transfer.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/composite_object.h"
#include "game/visuals/outlines/outline_effect.h"
#include "game/visuals/paint/paintable.h"
#include "object/type.h"

// Carries just the ID; colour and texture don't travel with it.
struct IcingTransferData : TransferData {
  explicit IcingTransferData(std::string id) : IngredientID(std::move(id)) {}
  const std::string IngredientID;
};

// There are two ways in: IngredientProcessed ices this layer and, if ApplyToStackedAnchors is set,
// the stack as well; ProcessIngredient ices this layer alone.
class IcingLayer : public Component, public ITransferInput {
  DESCRIBED;

 public:
  void IngredientProcessed(Ref<IIngredientReceiver>, Ref<IIngredient> ingredient) {
    ProcessIngredient(ingredient);
    if (_applyToStackedAnchors) IceStack(ingredient);
  }
  void ProcessIngredient(Ref<IIngredient> ingredient);
  std::shared_ptr<const TransferData> GetTransferData() override {
    // Until an ingredient has been painted there is nothing to hand on, which is told by null and
    // not by an empty ID.
    return _ingredientID.empty() ? nullptr : std::make_shared<IcingTransferData>(_ingredientID);
  }

 private:
  void IceStack(Ref<IIngredient> ingredient);

  Ref<PaintableTarget> _paintableTarget;
  std::string _ingredientColorOverride;
  bool _applyToStackedAnchors = false;
  Ref<Animator> _icingAnimator;
  std::string _icingAnimationTrigger;
  AssetRef<Texture> _icingTextureReference;
  Ref<OutlineEffect> _outlineEffect;
  // Empty until the first ingredient is painted; a later one replaces it.
  std::string _ingredientID;
};

TYPE(IcingLayer, "Vantor.VIX.Content.IcingLayer") {
  type.Base<Component>();
  type.Field("PaintableTarget", &IcingLayer::_paintableTarget);
  type.Field("IngredientColorOverride", &IcingLayer::_ingredientColorOverride);
  type.Field("ApplyToStackedAnchors", &IcingLayer::_applyToStackedAnchors);
  type.Field("IcingAnimator", &IcingLayer::_icingAnimator);
  type.Field("IcingAnimationTrigger", &IcingLayer::_icingAnimationTrigger);
  type.Field("IcingTextureReference", &IcingLayer::_icingTextureReference);
  type.Field("OutlineEffect", &IcingLayer::_outlineEffect);
  type.Method("IngredientProcessed", &IcingLayer::IngredientProcessed);
  type.Method("ProcessIngredient", &IcingLayer::ProcessIngredient);
}

void IcingLayer::ProcessIngredient(Ref<IIngredient> ingredient) {
  // Thrown before anything is changed, so the layer keeps the look and the ID it had.
  if (!ingredient) throw NullArgumentError("ingredient");
  // Without a target the ID isn't kept either, so GetTransferData goes on returning null if it did
  // before.
  if (!_paintableTarget) return;
  for (const Ref<Renderer>& renderer : _paintableTarget->Renderers()) {
    // Renderers already on are skipped, so a second ingredient doesn't add them to the outline
    // again. It still repaints them, as SetPaint below works on the whole target.
    if (!renderer || renderer->IsEnabled()) continue;
    renderer->SetEnabled(true);
    if (_outlineEffect) _outlineEffect->AddRenderer(renderer);
  }
  _ingredientID = ingredient->ID();
  _paintableTarget->SetPaint(_icingTextureReference, ingredient->GetColor(_ingredientColorOverride));
  // The animation is optional: with no animator, one that isn't ready or an empty trigger, the
  // paint is already on and only the movement is missing.
  if (_icingAnimator && _icingAnimator->IsReady() && !_icingAnimationTrigger.empty())
    _icingAnimator->SetTrigger(std::string_view(_icingAnimationTrigger));
}

// Calls ProcessIngredient on the others and not IngredientProcessed: two layers that both apply to
// stacks could otherwise keep calling each other without end.
void IcingLayer::IceStack(Ref<IIngredient> ingredient) {
  const auto composite = GetAbove<CompositeObject>();
  if (!composite) return;
  // Walks from each anchor of the composite to its attachments and searches each of them from its
  // root down. That search can come upon this layer too, which is iced already and therefore left
  // out.
  for (const Ref<IAnchor>& anchor : composite->GetCachedComponents<IAnchor>())
    for (const Ref<IAttachment>& attachment : anchor->Attachments())
      for (const Ref<IcingLayer>& layer : attachment->Root()->GetAllBelow<IcingLayer>())
        if (layer.Get() != this) layer->ProcessIngredient(ingredient);
}
