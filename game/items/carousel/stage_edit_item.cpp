// Tiles that lend a tool to paint with. Pulled out, they give it to the finger; tapped, they only hop, as if they
// wanted to be pulled.
#include "animation/tween.h"
#include "assets/template.h"
#include "canvas/graphic.h"
#include "game/items/carousel/carousel_asset_operation.h"
#include "game/items/carousel/carousel_element.h"
#include "game/items/inventory/inventory_service.h"
#include "object/type.h"
#include "text/rich_text.h"

class StageEditItem : public CarouselElement, public IDollhouseItem {
  DESCRIBED;

 public:
  const std::string& AssetGUID() const override { return _assetGuid; }
  bool IsInstanced() const override { return false; }
  bool IsTool() const override { return true; }

 protected:
  void SetTool(const std::optional<std::string>& guid) {
    _assetGuid = guid.value_or("");
    _tool = AssetRef<Template>(_assetGuid);
    _tool.Load();  // already now: the quickest finger is at the wall a tenth of a second after it has left the tray
  }
  void OnClicked() override;

 private:
  std::string _assetGuid;
  AssetRef<Template> _tool;
  Ref<SceneObject> _hopping;
  Tween _hop;
};

// A jar of paint in the colour of its record. The one without a colour takes paint off, and shows its own picture.
class PaintItem : public StageEditItem {
  DESCRIBED;

 public:
  void Initialize(const std::string& id, const AssetRef<Sprite>& picture, const std::shared_ptr<IItem>& item) override;

 private:
  Ref<SceneObject> _jar;
  std::vector<Ref<Image>> _imagesToColor;
};

// A roll of paper, as pictured by its record; its background, too, may be a picture of its own.
class TextureItem : public StageEditItem {
  DESCRIBED;

 public:
  void Initialize(const std::string& id, const AssetRef<Sprite>& picture, const std::shared_ptr<IItem>& item) override;

 private:
  AssetRef<Sprite> _background;
};

TYPE(StageEditItem, "Vantor.VIX.Trays.StageEdit.StageEditItem") {
  type.Base<CarouselElement>();
  type.Field("Hopping", &StageEditItem::_hopping);
}
TYPE(PaintItem, "Vantor.VIX.Trays.StageEdit.PaintItem") {
  type.Base<StageEditItem>();
  type.Field("Jar", &PaintItem::_jar);
  type.Field("ImagesToColor", &PaintItem::_imagesToColor);
}
TYPE(TextureItem, "Vantor.VIX.Trays.StageEdit.TextureItem") { type.Base<StageEditItem>(); }

void StageEditItem::OnClicked() {
  constexpr Vec3 Height{0, 22, 0};
  CarouselElement::OnClicked();
  if (_hopping && !_hop.IsPlaying()) _hop = Tweens::PunchPosition(_hopping, Height, 0.5f, 3, 0.2f);
}

void PaintItem::Initialize(const std::string& id, const AssetRef<Sprite>& picture, const std::shared_ptr<IItem>& item) {
  CarouselElement::Initialize(id, {}, item);
  const auto* record = GetItemRecord<PaintItemData>(id);
  if (!record) return;
  SetTool(record->AssetGuid);
  const bool takesPaintOff = record->Color.value_or("").empty();
  if (_jar) _jar->SetActive(!takesPaintOff);
  if (_image) _image->SetEnabled(takesPaintOff);
  if (const std::optional<Color> color = ReadColor(record->Color.value_or("")))
    for (const Ref<Image>& image : _imagesToColor) image->SetOwnColor(*color);
}

void TextureItem::Initialize(const std::string& id, const AssetRef<Sprite>& picture,
                             const std::shared_ptr<IItem>& item) {
  CarouselElement::Initialize(id, {}, item);
  const auto* record = GetItemRecord<StageEditTextureItemData>(id);
  if (!record) return;
  SetTool(record->AssetGuid);
  const AssetRef<Sprite> icon(record->IconTextureGuid);
  ShowPicture(icon);
  _background = AssetRef<Sprite>(record->BackgroundTextureGuid);
  CarouselAssetOperation::Show(_background, _colorRampedBackgroundImage);
  if (!icon.HasKey() && !_background.HasKey()) ShowDebugText();
}
