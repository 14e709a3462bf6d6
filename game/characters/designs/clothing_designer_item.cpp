#include "game/characters/designs/clothing_designer_item.h"

#include "game/core/scene/pictures.h"
#include "game/items/inventory/item_definition.h"
#include "game/persistence/records/record_store.h"
#include "game/serialization/type_names.h"
#include "object/log.h"
#include "object/type.h"

TYPE(ClothingDesignerItem, "Vantor.VIX.ClothingDesigner.Inventory.ClothingDesignerItem") {
  type.Module("Vantor.VIX.ClothingDesigner", "0.0.0.0");
}

// Each design is an item of its own, with an id that no other one ever has.
class ClothingDesignerItemDefinition : public VIXItemDefinition<ClothingDesignerItem> {
 public:
  ClothingDesignerItemDefinition() : VIXItemDefinition(ClothingDesignerItem::DefinitionID, true) {
    _name = "CLOTHING_DESIGNER_ITEM_NAME";
    _description = "CLOTHING_DESIGNER_ITEM_DESCRIPTION";
  }
};
TYPE(ClothingDesignerItemDefinition, "Vantor.VIX.ClothingDesigner.Inventory.ClothingDesignerItemDefinition") {
  type.Base<ItemDefinition>();
}

static const SavedTypes s_savedDesigns{&typeid(ClothingDesignerItem)};

static std::string PathOf(const Guid& design, const std::string& fileName) {
  return design ? "com.vantor.vix.clothing-designer/ClothingDesignerItem/1/" + design.Text() + '/' + fileName : "";
}

static Request<Handle<Texture>> LoadPicture(const std::string& path) {
  return Pictures::Load(RecordStore::ReadAsync(path), path);
}

std::string ClothingDesignerItem::GetFilePath(const ClothingDesignerItemData& data, const std::string& fileName) {
  return PathOf(Guid::Parse(data.InstanceID.value_or("")).value_or(Guid()), fileName);
}

Request<Handle<Texture>> ClothingDesignerItem::LoadTexture(const Guid& design) {
  const std::string path = PathOf(design, std::string(TextureFileName) + FileExtension);
  if (!RecordStore::Exists(path)) Log::Error("A design has lost its picture " + path);
  return LoadPicture(path);
}

Request<Handle<Texture>> ClothingDesignerItem::LoadThumbnail() const {
  return LoadPicture(GetFilePath(_data, std::string(ThumbnailFileName) + FileExtension));
}

void ClothingDesignerItem::DeleteSavedTextures() const {
  for (const char* name : {TextureFileName, ThumbnailFileName, ThumbnailOutlineFileName})
    RecordStore::Remove(GetFilePath(_data, std::string(name) + FileExtension));
}

std::vector<std::string> ClothingDesignerItem::GetAllItemCollectionIDs() { return FindItemCollectionIDs(CollectionID); }

std::shared_ptr<IItem> ClothingDesignerItem::Clone() const {
  auto clone = std::make_shared<ClothingDesignerItem>();
  clone->_data = _data;
  return clone;
}

// Beside them stand unfinished files, and a folder of damaged ones.
std::vector<std::string> FindItemCollectionIDs(std::string_view word) {
  constexpr std::string_view Folder = "Inventory/", Ending = ".bin";
  std::vector<std::string> found;
  for (const std::string& name : RecordStore::List(Folder)) {
    const std::string_view file = std::string_view(name).starts_with(Folder)
                                      ? std::string_view(name).substr(Folder.size())
                                      : std::string_view(name);
    if (!file.ends_with(Ending) || file.find('/') != file.npos) continue;
    const std::string_view id = file.substr(0, file.size() - Ending.size());
    if (id.find(word) != id.npos) found.emplace_back(id);
  }
  return found;
}
