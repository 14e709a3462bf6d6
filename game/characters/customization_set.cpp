/*
 * Holds the pieces a doll wears, oldest first, and keeps them from sharing a region. A piece is
 * either there as an asset or known only by its stored data until Load has fetched it. Conflicts
 * are settled in Add for pieces that are there, and on arrival for the others. Loaded is raised
 * when the last open request has ended, and saving works at any time between.
 */
#include "game/characters/customization_set.h"

#include <algorithm>

#include "assets/assets.h"
#include "game/persistence/records/record_store.h"
#include "game/serialization/serializer.h"
#include "object/log.h"

namespace {
const MessagePackSerializer s_outfitSerializer;

bool Has(const std::vector<std::string>& names, const std::string& name) { return std::ranges::count(names, name); }
}  // namespace

CustomizationSet::~CustomizationSet() {
  // Finished requests have left _loads already, so only the open ones are released.
  for (const Request<>& load : _loads) load.Release();
}

const std::string& CustomizationSet::Piece::ID() const {
  static const std::string s_unknown;
  return Asset ? Asset->ID : Stored.ItemID ? *Stored.ItemID : s_unknown;
}

std::unique_ptr<CustomizationSet> CustomizationSet::Copy() const {
  auto copy = std::make_unique<CustomizationSet>();
  // Requests are not copied: what has not arrived stays without an asset in the copy until Load is
  // called on it.
  for (const Piece& piece : _pieces) copy->_pieces.push_back({piece.Asset, piece.Stored, {}});
  return copy;
}

bool CustomizationSet::IsLoading() const { return !_loads.empty(); }

Outfit CustomizationSet::Customizations() const {
  Outfit worn;
  for (const Piece& piece : _pieces)
    if (piece.Asset) worn.push_back(piece.Asset);
  return worn;
}

void CustomizationSet::Add(const Handle<CharacterCustomizationAsset>& piece, const Outfit& fallback) {
  if (!piece || std::ranges::find(_pieces, piece->ID, &Piece::ID) != _pieces.end()) return;
  // A snapshot, since Remove changes _pieces. The new piece's regions are passed on so that no
  // fallback returns there: if a top replaces a dress on top and legs, the pyjama trousers come
  // back but not the pyjama top.
  const Outfit before = Customizations();
  for (auto worn = before.rbegin(); worn != before.rend(); ++worn)
    if ((*worn)->SharesRegion(*piece)) Remove((*worn)->ID, fallback, piece->Region);
  // Kept for MakeRoom, which may have to take pieces off long after this call.
  if (!fallback.empty()) _fallback = fallback;
  BeginLoad(_pieces.emplace_back(Piece{piece, {}, {}}), piece->AssetGuid());
}

void CustomizationSet::Remove(const std::string& id, const Outfit& fallback,
                              const std::vector<std::string>& ignoredRegions) {
  const auto found = std::ranges::find(_pieces, id, &Piece::ID);
  if (found == _pieces.end()) return;
  // Copied before the erase, which ends the life of what found points to.
  const Handle<CharacterCustomizationAsset> piece = found->Asset;
  _pieces.erase(found);
  // A piece that has not arrived has no known regions, so nothing can take its place.
  if (!piece) return;
  for (const std::string& region : piece->Region)
    for (const Handle<CharacterCustomizationAsset>& other : fallback)
      if (other && Has(other->Region, region) && !Has(ignoredRegions, region)) Add(other);
}

void CustomizationSet::RemoveAll(const Outfit& fallback) {
  const Outfit before = Customizations();
  for (const Handle<CharacterCustomizationAsset>& worn : before) {
    const bool stays = std::ranges::any_of(fallback, [&](const auto& piece) { return piece && piece->ID == worn->ID; });
    if (!stays) Remove(worn->ID, fallback);
  }
}

// A piece that is there already is asked for all the same, so that every change is told in a later frame.
void CustomizationSet::BeginLoad(Piece& piece, const std::string& guid) {
  piece.Loading = Assets::Load<CharacterCustomizationAsset>(guid);
  if (!piece.Loading.IsValid()) return;
  _loads.push_back(piece.Loading);
  piece.Loading.Completed().Add(this, &CustomizationSet::OnArrived);
}

void CustomizationSet::OnArrived(Request<> load) {
  // Done even if the piece was taken off meanwhile, or IsLoading would never end.
  std::erase(_loads, load);
  const auto found = std::ranges::find(_pieces, load, &Piece::Loading);
  if (found != _pieces.end() && !found->Asset) {
    if (const auto arrived = load.As<Handle<CharacterCustomizationAsset>>().Result()) {
      // A copy, because the id and data set below belong to this doll alone.
      found->Asset = arrived->Copy();
      if (found->Stored.ItemID) found->Asset->ID = *found->Stored.ItemID;
      found->Asset->CustomData = found->Stored.CustomData.value_or(TextMap<std::string>());
      // The handle goes by value, as MakeRoom may erase this very piece.
      MakeRoom(found->Asset);
    } else {
      Log::Error("A piece of clothing is missing: " + found->ID() + " (" + found->Stored.AssetGuid.value_or("") + ")");
      _pieces.erase(found);
    }
  }
  // MakeRoom may have added a fallback and with it a new request; Loaded then waits for that too.
  if (IsLoading()) return;
  _fallback.clear();
  Loaded(*this);
}

// Only now is it known which regions it takes. Of two in one place the newer stays.
void CustomizationSet::MakeRoom(Handle<CharacterCustomizationAsset> arrived) {
  bool isOlder = true;  // than `arrived`
  for (const Handle<CharacterCustomizationAsset>& worn : Customizations()) {
    if (worn == arrived) {
      isOlder = false;
    } else if (worn->SharesRegion(*arrived)) {
      Remove((isOlder ? worn : arrived)->ID, _fallback, (isOlder ? arrived : worn)->Region);
      // The arrived piece has just lost to a newer one, so it must not push out others.
      if (!isOlder) return;
    }
  }
}

std::vector<CustomizationData> CustomizationSet::CustomizationGuids() const {
  std::vector<CustomizationData> stored;
  for (const Piece& piece : _pieces) {
    const CustomizationData data =
        piece.Asset ? CustomizationData{piece.Asset->AssetGuid(), piece.Asset->CustomData, piece.Asset->ID}
                    : piece.Stored;
    // Pieces on their way are kept by their stored data; one without a GUID could not be found
    // again and is left out.
    if (data.AssetGuid && !data.AssetGuid->empty()) stored.push_back(data);
  }
  return stored;
}

void CustomizationSet::SetCustomizationGuids(const std::optional<std::vector<CustomizationData>>& pieces) {
  _pieces.clear();
  if (!pieces) return;
  for (const CustomizationData& piece : *pieces) {
    // Of two with the same item id the first stays. Pieces without an id are not compared.
    const bool isTwin =
        piece.ItemID && std::ranges::count(_pieces, piece.ItemID, [](const Piece& p) { return p.Stored.ItemID; });
    if (piece.AssetGuid && !piece.AssetGuid->empty() && !isTwin) _pieces.push_back({{}, piece, {}});
  }
}

void CustomizationSet::Load() {
  // The GUID is there for certain: SetCustomizationGuids lets no piece in without one. A second
  // call does not ask twice.
  for (Piece& piece : _pieces)
    if (!piece.Asset && !piece.Loading.IsValid()) BeginLoad(piece, *piece.Stored.AssetGuid);
}

Bytes CustomizationSet::Write() const {
  ByteStream stream;
  s_outfitSerializer.WriteObject(stream, *this);
  return stream.Take();
}

void CustomizationSet::Save(const std::string& path) const { RecordStore::Put(path, Write()); }

std::unique_ptr<CustomizationSet> CustomizationSet::LoadData(const std::string& path) {
  std::optional<Bytes> file = RecordStore::Read(path);
  // Null means no record or one without an outfit; the caller tells them apart by
  // RecordStore::Exists.
  if (!file) return nullptr;
  auto set = std::make_unique<CustomizationSet>();
  ByteStream stream(std::move(*file));
  if (!s_outfitSerializer.Read(stream, Types::Of<CustomizationSet>(), set.get())) return nullptr;
  return set;
}
