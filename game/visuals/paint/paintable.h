#pragma once
// PaintableTarget: a part of a prop, a wall or a floor that can get another colour, or a pattern in that colour. Paint
// covers what lies below it, whatever colours that has.
//
//   cake->GetCachedComponent<PaintableTarget>()->SetPaint({}, tomato->GetColor("Icing"));
//
// The materials need the shader "surface". Authored ones are never changed: each is copied once for all renderers here
// that share it.
#include <string>
#include <vector>

#include "assets/asset_ref.h"
#include "game/core/services/generic_data.h"
#include "game/visuals/swaps/material_copies.h"
#include "render/renderer.h"
#include "render/texture.h"

class Authoring;

class PaintableTarget : public Component {
  DESCRIBED;

 public:
  const std::string& ID() const { return _id; }
  const std::vector<Ref<Renderer>>& Renderers() const { return _renderers; }
  void SetPaint(const AssetRef<Texture>& texture, Color color);  // no texture: the colour alone
  void ClearPaint();

 protected:
  void OnDestroyed() override { ShowAuthored(); }
  // `texture` and `color` are what was set; none after a clear.
  virtual void SavePaint(const std::string* texture, const Color* color) {}

 private:
  void Show(const Handle<Texture>& texture);
  void ShowAuthored();
  void Author(Authoring& authoring);

  std::string _id;
  std::vector<Ref<Renderer>> _renderers;  // left out: all of its object and below
  AssetRef<Texture> _texture;
  Color _color;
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
