#pragma once
// CustomizationSet: what one doll wears. No two pieces share a region of the body, or an id.
//
//   set.Add(dress, pyjamas);                     // top and trousers come off
//   set.Remove("OutfitDefaultVE", pyjamas);      // what the pyjamas have for those regions goes on
//   set.Loaded.Add(this, &Mirror::OnDressed);    // in a later frame
//
// Its file holds the GUID of each piece; read back, the pieces arrive one by one. One that never comes is left out.
#include <memory>
#include <optional>

#include "game/characters/character_customization.h"
#include "game/serialization/records/characters.h"
#include "loop/request.h"

class CustomizationSet : public Object {
 public:
  CustomizationSet() = default;
  CustomizationSet(const CustomizationSet&) = delete;
  ~CustomizationSet() override;

  Event<Ref<CustomizationSet>> Loaded;             // after changes, once all pieces are there
  std::unique_ptr<CustomizationSet> Copy() const;  // also with pieces that are still to come
  bool IsLoading() const;
  Outfit Customizations() const;  // as they were put on

  // Takes off whatever is in the way. Where that leaves another region bare, `fallback` has something for it.
  void Add(const Handle<CharacterCustomizationAsset>& piece, const Outfit& fallback = {});
  void Remove(const std::string& id, const Outfit& fallback = {}, const std::vector<std::string>& ignoredRegions = {});
  void RemoveAll(const Outfit& fallback = {});  // all but the pieces of `fallback`

  Bytes Write() const;                       // as its file holds it
  void Save(const std::string& path) const;  // in the RecordStore: on disk with its next commit
  // Still without its pieces: see Load. Null if there is no file; a damaged one is a FormatError.
  static std::unique_ptr<CustomizationSet> LoadData(const std::string& path);

  // The stored form. Pieces that are still to come count too: a child who leaves at once finds them tomorrow.
  std::vector<CustomizationData> CustomizationGuids() const;
  void SetCustomizationGuids(const std::optional<std::vector<CustomizationData>>& pieces);
  void Load();  // what was set so

 private:
  struct Piece {
    Handle<CharacterCustomizationAsset> Asset;  // empty until it arrives
    CustomizationData Stored;                   // what is known until then
    Request<> Loading;
    const std::string& ID() const;
  };
  void BeginLoad(Piece& piece, const std::string& guid);
  void OnArrived(Request<> load);
  void MakeRoom(Handle<CharacterCustomizationAsset> arrived);

  std::vector<Piece> _pieces;     // as they were put on
  std::vector<Request<>> _loads;  // also of pieces that are off again
  Outfit _fallback;               // for pieces that turn out to be in the way when they arrive
};
