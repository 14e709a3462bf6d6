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
#include "object/everybody.h"
#include "object/log.h"

namespace {
using SavedDesigns::Design;
using SavedDesigns::New;

ItemCollection& Collection() {
  return CoreServices::Get<IInventoryService>()->GetCollection(ClothingDesignerItem::CollectionID);
}

ICharacterCustomizationService& Outfits() { return *CoreServices::Get<ICharacterCustomizationService>(); }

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
void PutOn(CustomizationSet& outfit, ClothingDesignerItem& design, const New& made, const Outfit& pyjamas) {
  AddTo(outfit, design, made, pyjamas);
  if (!made.Instead || pyjamas.empty() || !SavedDesigns::IsWorn(outfit, *made.Instead)) return;
  outfit.RemoveAll();
  for (const Handle<CharacterCustomizationAsset>& piece : pyjamas) outfit.Add(piece);
  AddTo(outfit, design, made, pyjamas);
}

std::vector<std::string> FilesOf(ClothingDesignerItem& design) {
  std::vector<std::string> files;
  for (const char* name : {ClothingDesignerItem::TextureFileName, ClothingDesignerItem::ThumbnailFileName,
                           ClothingDesignerItem::ThumbnailOutlineFileName})
    files.push_back(
        ClothingDesignerItem::GetFilePath(design.Data(), std::string(name) + ClothingDesignerItem::FileExtension));
  return files;
}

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

// A new design with all files that change by it, made from copies: nobody sees a difference until it is adopted.
class Draft {
 public:
  Draft(const New& made, const Packing& packing) : _new(made), _pyjamas(packing.PyjamasOf(made.CharacterID)) {
    ItemCollection designs(ClothingDesignerItem::CollectionID);
    AddAllButTheLeaving(designs, Collection());
    _design = Make(made, designs);
    designs.Add(_design);
    AddFile(designs);
    const ItemCollection& former = made.Instead ? SavedDesigns::CollectionOf(*made.Instead) : Collection();
    if (&former != &Collection()) {
      ItemCollection others(former.ID());
      AddAllButTheLeaving(others, former);
      AddFile(others);
    }
    for (auto& [name, data] : packing.FilesOf(*_design)) _files[name] = std::move(data);
    if (made.Instead) Drop(*made.Instead, packing);
    if (!made.Sketch.empty()) _files[made.Sketch] = std::nullopt;
    if (const Ref<CustomizationSet> worn = Outfits().GetCurrentCustomizationSet(made.CharacterID)) {
      const std::unique_ptr<CustomizationSet> outfit = worn->Copy();
      PutOn(*outfit, *_design, made, _pyjamas);
      _files[Outfits().GetCurrentCustomizationSetPath(made.CharacterID)] = outfit->Write();
    }
  }

  const RecordStore::Changes& Files() const { return _files; }

  // Once these are safe, what lives follows. It may have changed since, and is saved as it is now.
  void Adopt() const {
    for (const auto& [name, data] : _files)
      if (data) RecordStore::Put(name, *data);
    if (!_new.Sketch.empty()) RecordStore::Remove(_new.Sketch);
    if (_new.Instead) {
      _new.Instead->DeleteSavedTextures();
      ItemCollection& former = SavedDesigns::CollectionOf(*_new.Instead);
      former.Remove(*_new.Instead, true);
      if (&former != &Collection()) ItemCollection::Save(former);
    }
    Collection().Add(_design);
    ItemCollection::Save(Collection());
    for (const std::string& doll : _undressed) Outfits().ReleaseCurrentCustomizationSet(doll);
    if (const Ref<CustomizationSet> worn = Outfits().GetCurrentCustomizationSet(_new.CharacterID)) {
      PutOn(*worn, *_design, _new, _pyjamas);
      worn->Save(Outfits().GetCurrentCustomizationSetPath(_new.CharacterID));
    }
  }

 private:
  void AddAllButTheLeaving(ItemCollection& copy, const ItemCollection& designs) const {
    for (const ItemCollection::ItemPtr& design : designs)
      if (design != _new.Instead) copy.Add(design);
  }
  void AddFile(const ItemCollection& designs) {
    ByteStream stream;
    designs.Write(stream);
    _files[ItemCollection::GetFilePath(designs.ID())] = stream.Take();
  }

  // Its files, and the clothes of all who wear it but of the one who gets the new design.
  void Drop(ClothingDesignerItem& design, const Packing& packing) {
    for (const std::string& name : FilesOf(design)) _files[name] = std::nullopt;
    for (const std::string& doll : SavedDesigns::WhoWears(design)) {
      const Outfit pyjamas = packing.PyjamasOf(doll);
      if (doll == _new.CharacterID || pyjamas.empty()) continue;  // better in undyed cloth than in nothing
      CustomizationSet night;
      for (const Handle<CharacterCustomizationAsset>& piece : pyjamas) night.Add(piece);
      _files[Outfits().GetCurrentCustomizationSetPath(doll)] = night.Write();
      _undressed.push_back(doll);
    }
  }

  New _new;
  Outfit _pyjamas;  // of who wears it at once
  Design _design;
  RecordStore::Changes _files;
  std::vector<std::string> _undressed;
};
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

// An older game, or another one, may have kept designs elsewhere.
ItemCollection& SavedDesigns::CollectionOf(const ClothingDesignerItem& design) {
  for (const std::string& id : ClothingDesignerItem::GetAllItemCollectionIDs())
    if (ItemCollection& designs = CoreServices::Get<IInventoryService>()->GetCollection(id); designs.Contains(design))
      return designs;
  return Collection();
}

std::vector<Design> SavedDesigns::All() {
  std::vector<Design> designs;
  for (const std::string& id : ClothingDesignerItem::GetAllItemCollectionIDs())
    for (const auto& item : CoreServices::Get<IInventoryService>()->GetCollection(id))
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
  const Promise<> promise;
  const Packing packing(made);
  s_secured = nullptr;
  std::erase_if(s_comingDesigns, [](const auto& design) { return design->HasCome(); });
  s_comingDesigns.push_back(std::make_unique<ComingDesign>(packing.All(), [=] {
    if (!packing.HasGarment()) {
      Log::Error("A design has no picture, and is lost");
      return promise.Fail(std::make_exception_ptr(InvalidOperationError("The design has no picture")));
    }
    const auto draft = std::make_shared<const Draft>(made, packing);
    RecordStore::PutForNextStart(draft->Files());
    RecordStore::Commit().Completed().Add(&Everybody(), [=](const Request<>& safe) {
      RecordStore::PutForNextStart({});
      if (safe.Error()) return promise.Fail(safe.Error());
      draft->Adopt();
      SaveManager::Instance().Save(ClothingDesignerItem::NewOutfitCreatedKey, true);
      promise.Succeed();
    });
  }));
  return promise.Get();
}

void SavedDesigns::Secure(const New& made) {
  const Packing packing(made);
  s_secured = std::make_unique<ComingDesign>(packing.All(), [=] {
    if (!packing.HasGarment()) return;
    RecordStore::PutForNextStart(Draft(made, packing).Files());
    RecordStore::Commit();
  });
}

void SavedDesigns::Forget() {
  if (!std::exchange(s_secured, nullptr)) return;
  RecordStore::PutForNextStart({});
  RecordStore::Commit();  // the game may end by an accident, too
}
