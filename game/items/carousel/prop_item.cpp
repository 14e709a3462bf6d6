/*
 * Fills the tile of a prop from its inventory record, looked up by id: the record yields the
 * asset's GUID and the icon, and the picture passed in goes unused.
 */
#include "game/items/carousel/carousel_element.h"
#include "game/items/inventory/inventory_service.h"
#include "game/serialization/records/vix_inventory.h"
#include "object/type.h"

// PropItem: the tile of a thing. It shows the picture that the thing's record names, and places a new one each time.
class PropItem : public CarouselElement, public IDollhouseItem {
  DESCRIBED;

 public:
  void Initialize(const std::string& id, const AssetRef<Sprite>& picture, const std::shared_ptr<IItem>& item) override;
  const std::string& AssetGUID() const override { return _assetGuid; }
  bool IsInstanced() const override { return true; }
  bool IsTool() const override { return false; }

 private:
  std::string _assetGuid;
};

TYPE(IDollhouseItem, "Vantor.VIX.IDollhouseItem") {}
TYPE(PropItem, "Vantor.VIX.Trays.StageEdit.PropItem") { type.Base<CarouselElement>(); }

void PropItem::Initialize(const std::string& id, const AssetRef<Sprite>& picture, const std::shared_ptr<IItem>& item) {
  CarouselElement::Initialize(id, {}, item);
  const PropItemData* data = GetItemRecord<PropItemData>(id);
  // With no record the asset GUID stays as it was, and neither icon nor debug text is set here.
  if (!data) return;
  _assetGuid = data->AssetGuid.value_or("");
  const AssetRef<Sprite> icon(data->IconGuid);
  // A record without an icon key still leaves something to see: the debug text.
  icon.HasKey() ? ShowPicture(icon) : ShowDebugText();
}
