#pragma once
// ClothingDesignerClothing: a garment of the clothing designer, as a doll wears it. On each model of clothes/designs.
//
//   if (const auto garment = doll->Root()->GetBelow<ClothingDesignerClothing>()) garment->SetDiffuseMap(texture);
//
// A piece that names a finished design (ClothingDesignerItem::CustomDataKey) shows that design, whatever became of the
// collection that it stood in; without a picture of it, the garment is of undyed linen. All who wear one design share
// its texture.
#include "game/characters/character_customization.h"
#include "loop/request.h"
#include "render/texture.h"

class Renderer;

class ClothingDesignerClothing : public CharacterCustomizationComponent {
 public:
  void Copy(const CharacterCustomization& piece) override;
  Request<> Arrival() const override { return _design; }
  bool IsFinished() const;  // it shows a design, and is not to be designed
  std::vector<Ref<Renderer>> Renderers() const;
  void SetDiffuseMap(const Handle<Texture>& texture);

 private:
  Request<Handle<Texture>> _design;
};
