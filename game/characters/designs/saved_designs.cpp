#include "game/characters/designs/saved_designs.h"

#include <algorithm>
#include <array>

#include "assets/assets.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/characters/icons/character_icon_utilities.h"
#include "game/core/scene/pictures.h"
#include "game/core/services/core_services.h"
#include "game/items/inventory/inventory_service.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/save_manager.h"

namespace {
using SavedDesigns::Design;
using SavedDesigns::New;

ItemCollection& Collection() {
  return CoreServices::Get<IInventoryService>()->GetCollection(ClothingDesignerItem::CollectionID);
}

// The first gap among the designs, as they stand in their collection.
int NextTrayOrder(const ItemCollection& designs) {
  int order = 0;
  for (const auto& item : designs) {
    auto* design = dynamic_cast<ClothingDesignerItem*>(item.get());
    if (design && design->Data().TrayOrder != order) return order;
    ++order;
  }
  return order;
}

Design Make(const New& made, const ItemCollection& designs) {
  const auto design = std::dynamic_pointer_cast<ClothingDesignerItem>(
      CoreServices::Get<IInventoryService>()->CreateItem(ClothingDesignerItem::DefinitionID, 1));
  ClothingDesignerItemData& data = design->Data();
  data.ID = Guid::Parse(*data.InstanceID)->Digits();
  data.CollectionID = ClothingDesignerItem::CollectionID;
  data.TrayOrder = NextTrayOrder(designs);
  data.CreatedTimestamp = data.UsedTimestamp = DateTime::Now();
  data.TemplateGuids.emplace(), data.ItemGuids.emplace();
  for (const auto& [doll, pieces] : made.Pieces) {
    std::vector<Guid> guids, ids;
    for (const Handle<CharacterCustomizationAsset>& piece : pieces)
      if (const auto guid = Guid::Parse(piece->AssetGuid())) guids.push_back(*guid), ids.push_back(Guid::Make());
    if (guids.empty()) continue;
    data.TemplateGuids->Set(doll, std::move(guids));
    data.ItemGuids->Set(doll, std::move(ids));
  }
  return design;
}

void PutOn(ClothingDesignerItem& design, const New& made, const Outfit& pyjamas) {
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  const Ref<CustomizationSet> outfit = outfits->GetCurrentCustomizationSet(made.CharacterID);
  const Outfit* pieces = made.Pieces.Find(made.CharacterID);
  const std::vector<Guid>* ids = design.Data().ItemGuids->Find(made.CharacterID);
  if (!outfit || !pieces || !ids) return;
  for (size_t i = 0; i < std::min(pieces->size(), ids->size()); ++i) {
    const Handle<CharacterCustomizationAsset> worn = (*pieces)[i]->Copy();
    worn->ID = (*ids)[i].Digits();
    worn->CustomData.Set(ClothingDesignerItem::CustomDataKey, design.ID());
    outfit->Add(worn, pyjamas);
  }
  outfit->Save(outfits->GetCurrentCustomizationSetPath(made.CharacterID));
}

bool IsWorn(const CustomizationSet& outfit, const ClothingDesignerItem& design) {
  return std::ranges::any_of(outfit.CustomizationGuids(), [&](const CustomizationData& piece) {
    const std::string* id = piece.CustomData ? piece.CustomData->Find(ClothingDesignerItem::CustomDataKey) : nullptr;
    return id && *id == design.ID();
  });
}

// Its files, its place in the collection, and the clothes of all who wear it.
void Drop(ClothingDesignerItem& design, const TextMap<Outfit>& pyjamas) {
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  for (const auto& [doll, pieces] : pyjamas) {
    if (pieces.empty()) continue;  // better in undyed cloth than in nothing
    const std::string path = outfits->GetCurrentCustomizationSetPath(doll);
    const std::unique_ptr<CustomizationSet> worn = CustomizationSet::LoadData(path);
    if (!worn || !IsWorn(*worn, design)) continue;
    CustomizationSet night;
    for (const Handle<CharacterCustomizationAsset>& piece : pieces) night.Add(piece);
    night.Save(path);
    outfits->ReleaseCurrentCustomizationSet(doll);
  }
  design.DeleteSavedTextures();
  Collection().Remove(design, true);
}
}  // namespace

std::vector<Design> SavedDesigns::All() {
  std::vector<Design> designs;
  for (const auto& item : Collection())
    if (auto design = std::dynamic_pointer_cast<ClothingDesignerItem>(item);
        design && Guid::Parse(design->InstanceID()))
      designs.push_back(std::move(design));
  std::ranges::stable_sort(designs, std::greater(), [](const Design& design) { return design->UsedTimestamp(); });
  return designs;
}

Request<> SavedDesigns::Keep(New made) {
  static const Object s_everybody;
  const Promise<> promise;
  const Request<> kept = promise.Get();
  const auto encode = [](const Handle<Texture>& picture) {
    return picture ? Pictures::Encode(*picture) : Request<Bytes>();
  };
  const std::array pictures{std::pair(ClothingDesignerItem::TextureFileName, encode(made.Garment)),
                            std::pair(ClothingDesignerItem::ThumbnailFileName, encode(made.Thumbnail.Picture)),
                            std::pair(ClothingDesignerItem::ThumbnailOutlineFileName, encode(made.Thumbnail.Outline))};
  std::vector<Request<>> all;
  for (const auto& [name, picture] : pictures) all.push_back(picture);
  TextMap<Request<Handle<CustomizationSetAsset>>> nights;
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  for (const auto& [doll, pieces] : made.Pieces)
    all.push_back(nights.Set(
        doll, Assets::Load<CustomizationSetAsset>(outfits->GetFallbackCustomizationSetGuid(doll).value_or(""))));
  const Request<Bytes> icon = encode(made.Doll.Picture), iconOutline = encode(made.Doll.Outline);
  all.push_back(icon), all.push_back(iconOutline);

  Requests::WhenAll(all).Completed().Add(&s_everybody, [=] {
    const Request<Bytes>& garment = pictures.front().second;
    if (!garment.IsValid() || garment.Error())
      return promise.Fail(std::make_exception_ptr(InvalidOperationError("The design has no picture")));
    TextMap<Outfit> pyjamas;
    for (const auto& [doll, night] : nights)
      pyjamas.Set(doll, night.Result() ? night.Result()->Customizations : Outfit());
    if (made.Instead) Drop(*made.Instead, pyjamas);
    const Design design = Make(made, Collection());
    for (const auto& [name, picture] : pictures)
      if (picture.IsValid() && !picture.Error())
        RecordStore::Put(
            ClothingDesignerItem::GetFilePath(design->Data(), std::string(name) + ClothingDesignerItem::FileExtension),
            picture.Result());
    CharacterIconUtilities::PutIcon(made.CharacterID, icon.Result(), iconOutline.Result());
    PutOn(*design, made, pyjamas.Find(made.CharacterID) ? *pyjamas.Find(made.CharacterID) : Outfit());
    Collection().Add(design);
    ItemCollection::Save(Collection());
    RecordStore::Commit().Completed().Add(&s_everybody, [promise](const Request<>& safe) {
      if (safe.Error()) return promise.Fail(safe.Error());
      SaveManager::Instance().Save(ClothingDesignerItem::NewOutfitCreatedKey, true);
      promise.Succeed();
    });
  });
  return kept;
}
