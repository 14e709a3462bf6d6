#pragma once
// BowlContent: one of the things that a bowl can be full of: a stew, which has the colour of what is in it, or a bed of
// salad.
#include "assets/asset_ref.h"
#include "game/visuals/displays/template_display.h"
#include "game/visuals/particles/async_particle_effect.h"

class Authoring;
class IIngredient;
class VisualHandler;

class BowlContent : public Component {
  DESCRIBED;

 public:
  const std::string& ID() const { return _id; }
  virtual void LoadContent();
  void UnloadContent();
  virtual void UpdateContent(const IIngredient& ingredient) {}
  void PlayNewServing();

 protected:
  void OnDestroyed() override;
  virtual void OnShown() {}
  virtual void OnNewServingVFXLoaded() {}
  Ref<SceneObject> Shown() const { return _display.Shown(); }  // empty while it loads
  Ref<ParticleSystem> ServingVfx() const { return _servingVFX.ParticleSystem(); }

 private:
  void Author(Authoring& authoring);
  std::string _id;
  AssetRef<Template> _assetReference;
  Ref<VisualHandler> _visualHandler;  // that outlines it
  AddressedAsyncParticleEffect _servingVFX;
  Ref<SceneObject> _vfxPlacement;
  Event<Ref<BowlContent>> _served;
  TemplateDisplay _display;
};
