#include "game/characters/designs/saved_designs.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "assets/assets.h"
#include "device/app.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/characters/icons/character_icon_utilities.h"
#include "game/core/scene/pictures.h"
#include "game/core/services/core_services.h"
#include "game/items/inventory/inventory_service.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/save_manager.h"
#include "loop/session.h"
#include "object/log.h"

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
  data.CreatedTimestamp = data.UsedTimestamp = SavedDesigns::NextTimestamp();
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

// It takes off only what is in the way.
void AddTo(CustomizationSet& outfit, ClothingDesignerItem& design, const New& made, const Outfit& pyjamas) {
  const Outfit* pieces = made.Pieces.Find(made.CharacterID);
  const std::vector<Guid>* ids = design.Data().ItemGuids->Find(made.CharacterID);
  if (!pieces || !ids) return;
  for (size_t i = 0; i < std::min(pieces->size(), ids->size()); ++i) {
    const Handle<CharacterCustomizationAsset> worn = (*pieces)[i]->Copy();
    worn->ID = (*ids)[i].Digits();
    worn->CustomData.Set(ClothingDesignerItem::CustomDataKey, design.ID());
    outfit.Add(worn, pyjamas);
  }
}

// If that leaves something of the design that goes, the rest are its pyjamas.
void PutOn(ClothingDesignerItem& design, const New& made, const Outfit& pyjamas) {
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  const Ref<CustomizationSet> outfit = outfits->GetCurrentCustomizationSet(made.CharacterID);
  if (!outfit) return;
  AddTo(*outfit, design, made, pyjamas);
  if (made.Instead && !pyjamas.empty() && SavedDesigns::IsWorn(*outfit, *made.Instead)) {
    outfit->RemoveAll();
    for (const Handle<CharacterCustomizationAsset>& piece : pyjamas) outfit->Add(piece);
    AddTo(*outfit, design, made, pyjamas);
  }
  outfit->Save(outfits->GetCurrentCustomizationSetPath(made.CharacterID));
}

std::vector<std::string> FilesOf(ClothingDesignerItem& design) {
  std::vector<std::string> files;
  for (const char* name : {ClothingDesignerItem::TextureFileName, ClothingDesignerItem::ThumbnailFileName,
                           ClothingDesignerItem::ThumbnailOutlineFileName})
    files.push_back(
        ClothingDesignerItem::GetFilePath(design.Data(), std::string(name) + ClothingDesignerItem::FileExtension));
  return files;
}

// All that a new design changes, as it was. A commit that fails would come to disk with the next one: a design that the
// child was told is lost.
class BeforeDesign {
 public:
  BeforeDesign(const New& made, const ItemCollection& designs) : _designs(designs.begin(), designs.end()) {
    const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
    Remember({ItemCollection::GetFilePath(ClothingDesignerItem::CollectionID)});
    if (made.Instead) Remember(FilesOf(*made.Instead));
    for (const auto& [doll, pieces] : made.Pieces) _dolls.insert(doll);
    _dolls.insert(made.CharacterID);
    for (const std::string& doll : _dolls) {
      Remember({outfits->GetCurrentCustomizationSetPath(doll)});
      Remember(CharacterIconUtilities::RecordsOf(doll));
    }
  }

  void BringBack(ClothingDesignerItem& refused) const {
    for (const std::string& name : FilesOf(refused)) RecordStore::Remove(name);
    for (const auto& [name, data] : _records) data ? RecordStore::Put(name, *data) : RecordStore::Remove(name);
    Collection().Clear();
    for (const ItemCollection::ItemPtr& design : _designs) Collection().Add(design);
    for (const std::string& doll : _dolls)
      CoreServices::Get<ICharacterCustomizationService>()->ReleaseCurrentCustomizationSet(doll);
  }

 private:
  void Remember(const std::vector<std::string>& names) {
    for (const std::string& name : names) _records[name] = RecordStore::Read(name);
  }
  std::vector<ItemCollection::ItemPtr> _designs;
  std::set<std::string> _dolls;
  std::map<std::string, std::optional<Bytes>> _records;
};

// A new design on its way to become files.
struct Packing {
  explicit Packing(const New& made)
      : Garment{made.Garment, Encode(made.Thumbnail.Picture), Encode(made.Thumbnail.Outline)} {
    for (const auto& [doll, pieces] : made.Pieces)
      Nights.Set(
          doll,
          Assets::Load<CustomizationSetAsset>(
              CoreServices::Get<ICharacterCustomizationService>()->GetFallbackCustomizationSetGuid(doll).value_or("")));
    for (const auto& [doll, picture] : made.Undressed) Icons.Set(doll, Encode(picture));
    Icons.Set(made.CharacterID, Encode(made.Doll));
  }

  std::vector<Request<>> All() const {
    std::vector<Request<>> all(Garment.begin(), Garment.end());
    for (const auto& [doll, night] : Nights) all.push_back(night);
    for (const auto& [doll, files] : Icons) all.insert(all.end(), files.begin(), files.end());
    return all;
  }

  bool HasGarment() const { return Garment.front().IsValid() && !Garment.front().Error(); }
  Outfit PyjamasOf(const std::string& doll) const {
    const auto* night = Nights.Find(doll);
    return night && night->Result() ? night->Result()->Customizations : Outfit();
  }
  std::map<std::string, Bytes> FilesOf(ClothingDesignerItem& design) const {
    std::map<std::string, Bytes> files;
    const auto add = [&](const std::vector<std::string>& names, const auto& pictures) {
      for (size_t i = 0; i < names.size(); ++i)
        if (pictures[i].IsValid() && !pictures[i].Error()) files[names[i]] = pictures[i].Result();
    };
    add(::FilesOf(design), Garment);
    for (const auto& [doll, icon] : Icons) add(CharacterIconUtilities::RecordsOf(doll), icon);
    return files;
  }

  std::array<Request<Bytes>, 3> Garment;  // as FilesOf names them
  TextMap<std::array<Request<Bytes>, 2>> Icons;
  TextMap<Request<Handle<CustomizationSetAsset>>> Nights;  // pyjamas

 private:
  static Request<Bytes> Encode(const Handle<Texture>& picture) {
    return picture ? Pictures::Encode(*picture) : Request<Bytes>();
  }
  static std::array<Request<Bytes>, 2> Encode(const CapturedIcon& icon) {
    return {Encode(icon.Picture), Encode(icon.Outline)};
  }
};

// A design whose pictures are still being packed. The game waits for them only before it is put away or ends: it may
// never come back.
class ComingDesign : public Object {
 public:
  ComingDesign(std::vector<Request<>> pictures, std::function<void()> store)
      : _pictures(std::move(pictures)), _store(std::move(store)) {
    Requests::WhenAll(_pictures).Completed().Add(this, &ComingDesign::Finish);
    App::Keeping.Add(this, &ComingDesign::Finish);
  }
  bool HasCome() const { return !_store; }

 private:
  void Finish() {
    for (const Request<>& picture : _pictures) picture.Wait();
    if (const auto store = std::exchange(_store, nullptr)) store();
  }
  std::vector<Request<>> _pictures;
  std::function<void()> _store;
};
std::vector<std::unique_ptr<ComingDesign>> s_comingDesigns;
std::unique_ptr<ComingDesign> s_secured;
const SessionReset s_comingDesignsReset([] {
  s_comingDesigns.clear();
  s_secured = nullptr;
});

// Its files, its place in the collection, and the clothes of all who wear it but one, who gets a new design.
void Drop(ClothingDesignerItem& design, const Packing& packing, const std::string& exceptFor) {
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  for (const auto& [doll, pyjamas] : packing.Nights) {
    const Outfit pieces = packing.PyjamasOf(doll);
    if (doll == exceptFor || pieces.empty()) continue;  // better in undyed cloth than in nothing
    const std::string path = outfits->GetCurrentCustomizationSetPath(doll);
    const std::unique_ptr<CustomizationSet> worn = CustomizationSet::LoadData(path);
    if (!worn || !SavedDesigns::IsWorn(*worn, design)) continue;
    CustomizationSet night;
    for (const Handle<CharacterCustomizationAsset>& piece : pieces) night.Add(piece);
    night.Save(path);
    outfits->ReleaseCurrentCustomizationSet(doll);
  }
  design.DeleteSavedTextures();
  Collection().Remove(design, true);
}
}  // namespace

bool SavedDesigns::IsWorn(const CustomizationSet& outfit, const ClothingDesignerItem& design) {
  return std::ranges::any_of(outfit.CustomizationGuids(), [&](const CustomizationData& piece) {
    const std::string* id = piece.CustomData ? piece.CustomData->Find(ClothingDesignerItem::CustomDataKey) : nullptr;
    return id && *id == design.ID();
  });
}

std::vector<std::string> SavedDesigns::WhoWears(ClothingDesignerItem& design) {
  std::vector<std::string> dolls;
  if (!design.Data().ItemGuids) return dolls;
  for (const auto& [doll, pieces] : *design.Data().ItemGuids) {
    const std::unique_ptr<CustomizationSet> worn = CustomizationSet::LoadData(
        CoreServices::Get<ICharacterCustomizationService>()->GetCurrentCustomizationSetPath(doll));
    if (worn && IsWorn(*worn, design)) dolls.push_back(doll);
  }
  return dolls;
}

std::vector<Design> SavedDesigns::All() {
  std::vector<Design> designs;
  for (const auto& item : Collection())
    if (auto design = std::dynamic_pointer_cast<ClothingDesignerItem>(item);
        design && Guid::Parse(design->InstanceID()))
      designs.push_back(std::move(design));
  std::ranges::stable_sort(designs, std::greater(), [](const Design& design) { return design->UsedTimestamp(); });
  return designs;
}

DateTime SavedDesigns::NextTimestamp() {
  DateTime next = DateTime::Now();
  for (const Design& design : All())
    next.Ticks = std::max({next.Ticks, design->UsedTimestamp().Ticks + 1, design->Data().CreatedTimestamp.Ticks + 1});
  return next;
}

Request<> SavedDesigns::Keep(New made) {
  static const Object s_everybody;
  const Promise<> promise;
  const Packing packing(made);
  s_secured = nullptr;
  std::erase_if(s_comingDesigns, [](const auto& design) { return design->HasCome(); });
  s_comingDesigns.push_back(std::make_unique<ComingDesign>(packing.All(), [=] {
    if (!packing.HasGarment()) {
      Log::Error("A design has no picture, and is lost");
      return promise.Fail(std::make_exception_ptr(InvalidOperationError("The design has no picture")));
    }
    const auto before = std::make_shared<const BeforeDesign>(made, Collection());
    if (made.Instead) Drop(*made.Instead, packing, made.CharacterID);
    const Design design = Make(made, Collection());
    for (auto& [name, data] : packing.FilesOf(*design)) RecordStore::Put(name, data);
    PutOn(*design, made, packing.PyjamasOf(made.CharacterID));
    Collection().Add(design);
    ItemCollection::Save(Collection());
    RecordStore::PutForNextStart({});
    RecordStore::Commit().Completed().Add(&s_everybody, [=](const Request<>& safe) {
      if (safe.Error()) {
        before->BringBack(*design);
        return promise.Fail(safe.Error());
      }
      SaveManager::Instance().Save(ClothingDesignerItem::NewOutfitCreatedKey, true);
      promise.Succeed();
    });
  }));
  return promise.Get();
}

// The same files as Keep would write, from copies: nobody sees a difference meanwhile.
void SavedDesigns::Secure(const New& made) {
  const Packing packing(made);
  s_secured = std::make_unique<ComingDesign>(packing.All(), [=] {
    const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
    const Ref<CustomizationSet> worn = outfits->GetCurrentCustomizationSet(made.CharacterID);
    if (!packing.HasGarment() || !worn) return;
    const Design design = Make(made, Collection());
    std::map<std::string, Bytes> files = packing.FilesOf(*design);

    ItemCollection designs(ClothingDesignerItem::CollectionID);
    for (const ItemCollection::ItemPtr& item : Collection()) designs.Add(item);
    designs.Add(design);
    ByteStream stream;
    designs.Write(stream);
    files[ItemCollection::GetFilePath(designs.ID())] = stream.Take();

    const std::unique_ptr<CustomizationSet> outfit = worn->Copy();
    AddTo(*outfit, *design, made, packing.PyjamasOf(made.CharacterID));
    files[outfits->GetCurrentCustomizationSetPath(made.CharacterID)] = outfit->Write();
    RecordStore::PutForNextStart(files);
    RecordStore::Commit();
  });
}

void SavedDesigns::Forget() {
  if (!std::exchange(s_secured, nullptr)) return;
  RecordStore::PutForNextStart({});
  RecordStore::Commit();  // the game may end by an accident, too
}
