#include "game/characters/dress_up/appearance_item.h"

#include <algorithm>

#include "assets/assets.h"
#include "canvas/graphic.h"
#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/characters/designs/saved_designs.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/core/services/core_services.h"
#include "game/items/inventory/inventory_service.h"
#include "object/log.h"
#include "object/type.h"

TYPE(IAppearanceItem, "Vantor.VIX.DressUp.IAppearanceItem") {}
TYPE(AppearanceItem, "Vantor.VIX.DressUp.AppearanceItem") {
  type.Base<CarouselElement>();
  type.Field("EquippedIcon", &AppearanceItem::_equippedIcon);
}

namespace {
// What a design is for the doll that stands here; of its pieces each has an id of its own.
std::optional<AppearanceItemData> RecordOf(const ClothingDesignerItemData& design, const std::string& character) {
  const auto* pieces = design.TemplateGuids ? design.TemplateGuids->Find(character) : nullptr;
  const auto* ids = design.ItemGuids ? design.ItemGuids->Find(character) : nullptr;
  if (!pieces || !ids) return {};
  const auto digits = [&](const std::vector<Guid>& guids) {
    std::vector<std::string> texts;
    for (const Guid& guid : guids) texts.push_back(guid.Digits());
    TextMap<std::vector<std::string>> map;
    map.Set(character, std::move(texts));
    return map;
  };
  AppearanceItemData record;
  record.ItemGuids = digits(*ids);
  record.CharacterCustomizationAssetGuids = digits(*pieces);
  return record;
}

std::string TextOf(const std::optional<TextMap<std::vector<std::string>>>& lists) {
  std::string text;
  if (!lists) return text;
  for (const auto& [character, guids] : *lists) {
    text += (text.empty() ? "" : ", ") + character + ':';
    for (const std::string& guid : guids) text += ' ' + guid;
  }
  return text;
}
std::string TextOf(const AppearanceItemData& data) {
  return "AppearanceItemData:\r\n\tIcon GUID: " + data.IconGuid.value_or("") +
         "\r\n\tIcon Outline GUID: " + data.IconOutlineGuid.value_or("") +
         "\r\n\tItem GUID: " + TextOf(data.ItemGuids) +
         "\r\n\tCharacter Customization Asset GUID: " + TextOf(data.CharacterCustomizationAssetGuids);
}
}  // namespace

void AppearanceItem::Initialize(const std::string& id, const AssetRef<Sprite>&, const std::shared_ptr<IItem>& item) {
  CarouselElement::Initialize(id, {}, item);
  _item = item;
  _editor = CoreServices::Get<IAppearanceEditorService>();
  const std::optional<AppearanceItemData> data = Record();
  if (!data) return Log::Error("Could not load CustomItemData", this);
  if (data->IconGuid) ShowPicture(AssetRef<Sprite>(data->IconGuid));
  ShowDesign(item);
  if (!_editor) return;
  _editor->AppearanceChangedAndLoaded.Add(this, &AppearanceItem::OnAppearanceChangedAndLoaded);
  LoadPieces(*data);
  ShowMark();
}

std::optional<AppearanceItemData> AppearanceItem::Record() const {
  if (const auto* design = _item ? _item->TryGetData<ClothingDesignerItemData>() : nullptr)
    return _editor ? RecordOf(*design, _editor->CharacterID()) : std::nullopt;
  const auto* known = GetItemRecord<AppearanceItemData>(Id());
  return known ? std::optional(*known) : std::nullopt;
}

void AppearanceItem::ShowDesign(const std::shared_ptr<IItem>& item) {
  const auto* design = dynamic_cast<ClothingDesignerItem*>(item.get());
  if (!design || !_image) return;
  design->LoadThumbnail().Completed().Add(this, [this](const Request<>& loaded) {
    const Handle<Texture>& thumbnail = loaded.As<Handle<Texture>>().Result();
    if (!thumbnail) return;
    _image->SetPicture(Sprite::Make(thumbnail, {0, 0}));
    _image->SetEnabled(true);
  });
}

void AppearanceItem::LoadPieces(const AppearanceItemData& data) {
  const std::string& character = _editor->CharacterID();
  const auto listOf = [&](const auto& map) {
    const auto* list = map ? map->Find(character) : nullptr;
    return list ? *list : std::vector<std::string>();
  };
  const std::vector<std::string> guids = listOf(data.CharacterCustomizationAssetGuids), ids = listOf(data.ItemGuids);
  for (size_t i = 0; i < guids.size(); ++i) {
    const auto load = Assets::Load<CharacterCustomizationAsset>(guids[i]);
    if (!load.IsValid()) continue;
    _pieces.push_back({i < ids.size() ? ids[i] : Id(), load});
    load.Completed().Add(this, &AppearanceItem::OnPieceLoaded);
  }
}

void AppearanceItem::OnPieceLoaded(Request<> load) {
  if (load.Error())
    Log::Error("Failed to load character customization asset " + ErrorText(load.Error()) + "\r\n" +
                   TextOf(Record().value_or(AppearanceItemData())),
               this);
  const bool isComplete = std::ranges::all_of(_pieces, [](const Piece& piece) { return piece.Load.IsDone(); });
  if (!isComplete) return;
  if (_isSetToApply) return IsBroken() ? SetToApply(false) : Apply();
  ShowMark();
  if (IsApplied()) ItemApplied(Ref<IAppearanceItem>(this));
}

bool AppearanceItem::IsBroken() const {
  return std::ranges::any_of(_pieces, [](const Piece& piece) { return bool(piece.Load.Error()); });
}

Outfit AppearanceItem::Pieces() const {
  Outfit pieces;
  const auto* design = dynamic_cast<ClothingDesignerItem*>(_item.get());
  for (const Piece& piece : _pieces) {
    Handle<CharacterCustomizationAsset> asset = piece.Load.Result();
    if (!asset) return {};
    if (design) {
      asset = asset->Copy();
      asset->ID = piece.ItemID;
      asset->CustomData.Set(ClothingDesignerItem::CustomDataKey, Id());
    }
    pieces.push_back(std::move(asset));
  }
  return pieces;
}

bool AppearanceItem::IsApplied() const {
  const Ref<CustomizationSet> outfit = _editor ? _editor->GetCustomizationSet() : nullptr;
  if (!outfit || _pieces.empty()) return false;
  const Outfit worn = outfit->Customizations();
  const bool isDesign = dynamic_cast<ClothingDesignerItem*>(_item.get());
  return std::ranges::all_of(_pieces, [&](const Piece& piece) {
    // The same garment may hang under several tabs, as another item each.
    const Handle<CharacterCustomizationAsset> asset = isDesign ? nullptr : piece.Load.Result();
    const std::string& id = asset ? asset->ID : piece.ItemID;
    return std::ranges::any_of(worn, [&](const auto& one) { return one->ID == id; });
  });
}

// Later, if its pieces are still on their way.
void AppearanceItem::Apply() {
  const Outfit pieces = Pieces();
  if (!_editor || pieces.empty()) return;
  _editor->Apply(pieces);
}

void AppearanceItem::UnApply() {
  const Outfit pieces = Pieces();
  if (!_editor || pieces.empty())
    return Log::Error("UnApply() was called before the CharacterCustomizationAsset finished loading", this);
  _editor->Remove(pieces);
}

void AppearanceItem::SetToApply(bool isSetToApply) {
  _isSetToApply = isSetToApply;
  ShowMark();
}

void AppearanceItem::RemoveEquippedIcon() {
  if (_equippedIcon) _equippedIcon->SetEnabled(false);
}

void AppearanceItem::ShowMark() {
  if (_equippedIcon) _equippedIcon->SetEnabled(_isSetToApply || IsApplied());
}

// A tap that came while the doll was still getting dressed has changed nothing yet: it does now.
void AppearanceItem::OnAppearanceChangedAndLoaded() {
  if (std::exchange(_isSetToApply, false) && !IsApplied()) Apply();
  ShowMark();
  if (IsApplied()) ItemApplied(Ref<IAppearanceItem>(this));
}

void AppearanceItem::OnClicked() {
  if (const auto design = std::dynamic_pointer_cast<ClothingDesignerItem>(_item)) {
    design->SetUsedTimestamp(SavedDesigns::NextTimestamp());
    ItemCollection::Save(SavedDesigns::CollectionOf(*design));
  }
  CarouselElement::OnClicked();
}

void AppearanceItem::OnDestroyed() {
  for (const Piece& piece : _pieces) piece.Load.Release();
}
