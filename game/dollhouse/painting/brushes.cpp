// The two painters that trays lend:
//
//   "PaintBrush": { "Renderer": "Bristles" }        // has one colour, which its bristles and its splash show
//   "TextureBrush": { "SpriteToColor": "Roll" }     // has a pattern, and looks as its item says
#include "game/dollhouse/painting/painter.h"
#include "game/items/inventory/inventory_service.h"
#include "object/log.h"
#include "object/type.h"
#include "render/particles/particles.h"
#include "render/texture.h"
#include "text/rich_text.h"

class PaintBrush : public PainterComponent {
  DESCRIBED;

 private:
  bool TakeUp(const std::string& itemID) override;

  Ref<Renderer> _renderer;
};

class TextureBrush : public PainterComponent {
  DESCRIBED;

 private:
  bool TakeUp(const std::string& itemID) override;

  Ref<SpriteRenderer> _spriteToColor;
  AssetRef<Sprite> _assetReferenceSprite;
};

TYPE(PaintBrush, "Vantor.VIX.Painting.PaintBrush") {
  type.Base<PainterComponent>();
  type.Field("Renderer", &PaintBrush::_renderer);
}
TYPE(TextureBrush, "Vantor.VIX.Painting.TextureBrush") {
  type.Base<PainterComponent>();
  type.Field("SpriteToColor", &TextureBrush::_spriteToColor);
}

bool PaintBrush::TakeUp(const std::string& itemID) {
  const auto* record = GetItemRecord<PaintItemData>(itemID);
  if (!record) return false;
  SetTexture(record->TextureGuid);
  const std::string text = record->Color.value_or("");
  const std::optional<Color> color = ReadColor(text);
  if (!color && !text.empty()) Log::Error(itemID + " has no such colour as " + text, this);
  if (!color) return true;
  SetColor(*color);
  if (const Ref<SceneObject>& splash = PaintAppliedVfx())
    for (const Ref<ParticleSystem>& drops : splash->GetAllBelow<ParticleSystem>(Inactive::Include))
      drops->StartColor = ParticleColor::Of(*color);
  if (!_renderer) return true;
  PropertyBlock look;
  look.Set("_Color", *color);
  _renderer->SetBlock(look);
  return true;
}

bool TextureBrush::TakeUp(const std::string& itemID) {
  const auto* record = GetItemRecord<StageEditTextureItemData>(itemID);
  if (!record) return false;
  SetTexture(record->TextureGuid);
  _assetReferenceSprite = AssetRef<Sprite>(record->DraggableTextureGuid);
  _assetReferenceSprite.Load().Completed().Add(this, [this] {
    if (_spriteToColor) _spriteToColor->SetPicture(_assetReferenceSprite.Loaded());
  });
  return true;
}
