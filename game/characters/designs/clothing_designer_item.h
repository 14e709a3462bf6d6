#pragma once
// ClothingDesignerItem: a garment that the child has designed. It stands in the collection "ClothingDesigner", and its
// pictures among the records: what a doll wears, and a small one of the garment itself.
//
//   for (const std::string& id : ClothingDesignerItem::GetAllItemCollectionIDs()) Show(inventory->GetCollection(id));
//   const Request<Handle<Texture>> picture = design->LoadThumbnail();     // empty: it has none
#include "game/items/inventory/item.h"
#include "game/serialization/records/vix_clothingdesigner.h"
#include "loop/request.h"
#include "render/texture.h"

class ClothingDesignerItem : public OrderedItem<ClothingDesignerItemData> {
 public:
  static constexpr const char *DefinitionID = "ClothingDesignerItem", *CollectionID = "ClothingDesigner",
                              *NewOutfitCreatedKey = "NewOutfitCreated";  // saved: the wardrobe has not shown it yet
  static constexpr const char *TextureFileName = "texture", *ThumbnailFileName = "thumbnail",
                              *ThumbnailOutlineFileName = "thumbnailOutline", *FileExtension = ".png",
                              *CustomDataKey = "ClothingDesignerItemID";  // on the pieces that a doll wears of it

  DateTime UsedTimestamp() const { return _data.UsedTimestamp; }
  void SetUsedTimestamp(DateTime time) { _data.UsedTimestamp = time; }

  // A name in the RecordStore. "InstanceID" comes from a file: what is no GUID names nothing, and the path is empty.
  static std::string GetFilePath(const ClothingDesignerItemData& data, const std::string& fileName);
  static Request<Handle<Texture>> LoadTexture(const Guid& design);
  Request<Handle<Texture>> LoadThumbnail() const;
  void DeleteSavedTextures() const;

  static std::vector<std::string> GetAllItemCollectionIDs();

  std::shared_ptr<IItem> Clone() const override;
};

// The collections of the inventory whose names contain a word: "WardrobeHats", "ClothingDesigner".
std::vector<std::string> FindItemCollectionIDs(std::string_view word);
