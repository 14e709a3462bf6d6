#pragma once
// What takes paint: walls, floors, furniture, and the icing of cakes. Whoever holds a brush over a surface asks for its
// IPaintable on the object that the ray has met:
//
//   if (surface->RootPaintable() && _tagComparison.AreTagsMatching(surface->Tags())) surface->PreviewPaint({}, violet);
//   surface->ClearPreview();                                // the brush has left it, or will not paint after all
//   surface->SetPaint({}, violet);                          // it was let go there; this ends the preview too
//
// Paint covers what lies below it; furniture gives it a "Coat", the one colour of its model whose place paint takes.
// The materials need the shader "surface". Authored ones are never changed: each is copied once for all renderers here
// that share it, and they wear the authored ones again as soon as neither paint nor a preview is seen.
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "animation/tween.h"
#include "assets/asset_ref.h"
#include "game/core/services/generic_data.h"
#include "game/scene/tags/tag.h"
#include "game/visuals/swaps/material_copies.h"
#include "render/renderer.h"
#include "render/texture.h"

class Authoring;
class PaintableTarget;
class SceneObjectTags;

class IPaintable {
 public:
  virtual ~IPaintable() = default;
  virtual std::span<const Tag> Tags() const = 0;     // what kind of surface it is: Retexturable takes patterns
  virtual Ref<PaintableTarget> RootPaintable() = 0;  // whose look changes; empty: nobody's, to be passed over
  virtual void ClearPaint() = 0;
  virtual void ClearPreview() = 0;
  // Fades in. No texture and a colour of 0 0 0 0: shows how the surface would look without its paint.
  virtual void PreviewPaint(const Handle<Texture>& texture, Color color) = 0;
  virtual void SetPaint(const AssetRef<Texture>& texture, Color color) = 0;  // no texture: the colour alone
};

class PaintableTarget : public Component, public IPaintable {
  DESCRIBED;

 public:
  const std::string& ID() const { return _id; }
  const std::vector<Ref<Renderer>>& Renderers() const { return _renderers; }

  std::span<const Tag> Tags() const override;
  Ref<PaintableTarget> RootPaintable() override;
  void ClearPaint() override;
  void ClearPreview() override;
  void PreviewPaint(const Handle<Texture>& texture, Color color) override;
  void SetPaint(const AssetRef<Texture>& texture, Color color) override;

 protected:
  void OnStart() override;
  void OnDestroyed() override;
  // Takes up what was saved, "#RRGGBB" or "#RRGGBBAA" and the texture's GUID; both empty: it was not painted.
  void Restore(const std::string& texture, const std::string& color);
  // `texture` and `color` are what was set; none after a clear.
  virtual void SavePaint(const std::string* texture, const Color* color) {}

 private:
  struct Layer {
    Handle<Texture> Pattern;
    Color Tint;
  };
  void Wear(const std::string& texture, Color color);  // as soon as the texture is there
  void ShowLayers();
  void ShowPreview(float alpha);
  bool TakesPaint(const Material& material) const;
  void Author(Authoring& authoring);

  std::string _id;
  Ref<SceneObjectTags> _sceneObjectTags;  // left out: those of its object, or of the nearest one above that has some
  std::vector<Ref<Renderer>> _renderers;  // left out: all of its Model, or else of its object and below
  // Painted along with them: what other things of the room have entered into its registry under these keys.
  bool _useRegistryService = false;
  std::vector<std::string> _registryKeys;
  std::vector<std::string> _slots;  // names of the materials that take paint; none: all
  Color _coat{0, 0, 0, 0};          // none: paint covers everything. White: what has no colour but its light

  AssetRef<Texture> _texture;               // of its paint; while that is on its way, it looks as before
  std::optional<Layer> _applied, _preview;  // what is seen
  bool _isClearing = false;                 // the preview is its own paint, on its way out
  Tween _fade;
  MaterialCopies _copies;
};

// Stays painted: the thing's record keeps it.
class PaintableComponent : public PaintableTarget, public IGenericDataReceiver {
  DESCRIBED;

 public:
  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override;
  void DataOutOfScope() override {}

 protected:
  void SavePaint(const std::string* texture, const Color* color) override;

 private:
  std::string Key(const char* value) const { return ID().empty() ? value : ID() + '_' + value; }
  std::shared_ptr<IGenericData> _data;
};

// Stays painted, and belongs to no thing: the walls and floors of rooms. SaveManager keeps it by its PaintableID, which
// is its own for ever.
class SavablePaintableComponent : public PaintableTarget {
  DESCRIBED;

 protected:
  void OnWake() override;
  void SavePaint(const std::string* texture, const Color* color) override;

 private:
  std::string TextureKey() const { return "SavablePaintable_" + _paintableID + "_GUID"; }
  std::string ColorKey() const { return "SavablePaintable_" + _paintableID + "_COLOR"; }
  std::string _paintableID;
};

// Another collider of the same surface: a door of the fridge, a side wall.
class PaintableDelegateComponent : public Component, public IPaintable {
  DESCRIBED;

 public:
  std::span<const Tag> Tags() const override;
  Ref<PaintableTarget> RootPaintable() override { return _paintableComponent; }
  void ClearPaint() override;
  void ClearPreview() override;
  void PreviewPaint(const Handle<Texture>& texture, Color color) override;
  void SetPaint(const AssetRef<Texture>& texture, Color color) override;

 private:
  void Author(Authoring& authoring);
  Ref<PaintableTarget> _paintableComponent;  // left out: the nearest one above
};
