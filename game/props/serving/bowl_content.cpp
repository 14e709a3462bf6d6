#include "game/props/serving/bowl_content.h"

#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/type.h"
#include "render/particles/particles.h"
#include "render/renderer.h"

void BowlContent::Author(Authoring& authoring) { authoring.Default(_visualHandler, GetAbove<VisualHandler>()); }

void BowlContent::LoadContent() {
  _display.Arrived.Add(this, &BowlContent::OnShown);
  _display.Show(_assetReference, OwnObject(), _visualHandler);
}
void BowlContent::UnloadContent() { _display.Clear(); }

void BowlContent::PlayNewServing() {
  const SceneObject& place = _vfxPlacement ? *_vfxPlacement : OwnObject();
  _servingVFX.Loaded.Add(this, &BowlContent::OnNewServingVFXLoaded);
  _servingVFX.Play(place.Position(), place.Rotation(), OwnObject());
  _served(this);
}

void BowlContent::OnDestroyed() {
  _display.Clear();
  _servingVFX.Stop();
}

class SolidContent : public BowlContent {};

class LiquidContent : public BowlContent {
  DESCRIBED;

 public:
  void LoadContent() override {
    _liquidColor = _color;
    BowlContent::LoadContent();
  }
  void UpdateContent(const IIngredient& ingredient) override {
    _liquidColor = ingredient.GetColor(_colorKey);
    OnShown();
    OnNewServingVFXLoaded();
  }

 protected:
  void OnShown() override {
    const auto renderer = Shown() ? Shown()->GetBelow<Renderer>() : nullptr;
    if (renderer && !renderer->Materials().empty()) renderer->OwnMaterials()[0]->Set("_Color", _liquidColor);
  }
  void OnNewServingVFXLoaded() override {
    if (!ServingVfx()) return;
    for (const Ref<ParticleSystem>& part : ServingVfx()->GetAllBelow<ParticleSystem>(Inactive::Include))
      part->StartColor = ParticleColor::Of(_liquidColor);
  }

 private:
  std::string _colorKey;
  Color _color;  // of a helping without anything in it
  Color _liquidColor;
};

TYPE(BowlContent, "Vantor.VIX.Content.Bowl.BowlContent") {
  type.Base<Component>();
  type.Field("ID", &BowlContent::_id);
  type.Field("AssetReference", &BowlContent::_assetReference);
  type.Field("VisualHandler", &BowlContent::_visualHandler);
  type.Field("ServingVFXPrefab", &BowlContent::_servingVFX);
  type.Field("VfxPlacement", &BowlContent::_vfxPlacement);
  type.Event("Served", &BowlContent::_served);
  type.Authoring(&BowlContent::Author);
}
TYPE(SolidContent, "Vantor.VIX.Content.Bowl.SolidContent") { type.Base<BowlContent>(); }
TYPE(LiquidContent, "Vantor.VIX.Content.Bowl.LiquidContent") {
  type.Base<BowlContent>();
  type.Field("ColorKey", &LiquidContent::_colorKey);
  type.Field("Color", &LiquidContent::_color);
}
