/*
 * Keeps the outfit of each doll in memory while it is in use, and in the RecordStore between runs.
 * Whoever asks gets the held set, or one read from the record, whose pieces then begin to load; it
 * stays held until released, and changes reach the store only by a save. Default outfits are
 * loaded beside this: they become the first record of a doll that has none, and otherwise fill the
 * regions where nothing is worn.
 */
#include "game/characters/character_customization_service.h"

#include <algorithm>
#include <map>

#include "assets/assets.h"
#include "data/files.h"
#include "game/characters/customization_set.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/persistence/records/record_store.h"
#include "object/type.h"

TYPE(CustomizationsDescriptorAsset, "Vantor.Characters.Customization.Assets.CustomizationsDescriptorAsset") {
  type.Base<Asset>();
  type.Field("CharacterID", &CustomizationsDescriptorAsset::CharacterID);
  type.Field("DefaultOutfit", &CustomizationsDescriptorAsset::DefaultOutfit);
  type.Field("FallbackOutfit", &CustomizationsDescriptorAsset::FallbackOutfit);
}

namespace {
using OutfitDescriptor = Handle<CustomizationsDescriptorAsset>;

class CharacterCustomizationService : public Object, public ICharacterCustomizationService {
 public:
  CharacterCustomizationService(std::vector<OutfitDescriptor> descriptors, bool updateCurrentCharacterSet);

  Ref<CustomizationSet> GetCurrentCustomizationSet(const std::string& characterId) override;
  std::string GetCurrentCustomizationSetPath(const std::string& characterId) const override;
  std::optional<std::string> GetFallbackCustomizationSetGuid(const std::string& characterId) const override;
  void SaveAndReleaseCurrentCustomizationSet(const std::string& characterId) override;
  void ReleaseCurrentCustomizationSet(const std::string& characterId) override { _currentSets.erase(characterId); }
  std::string GetCurrentOutfit(const std::string& characterId) override;

 private:
  const CustomizationsDescriptorAsset* Find(const std::string& characterId) const;
  std::unique_ptr<CustomizationSet> Read(const std::string& characterId);
  void LoadDefault(const CustomizationsDescriptorAsset& descriptor);
  void OnDefaultLoaded(const std::string& characterId, const Handle<CustomizationSetAsset>& outfit);
  void Merge(const std::string& characterId, const Outfit& defaultOutfit);

  std::map<std::string, std::unique_ptr<CustomizationSet>> _currentSets;  // by character id
  std::vector<OutfitDescriptor> _descriptors;
  bool _updatesCurrentSets;
};

CharacterCustomizationService::CharacterCustomizationService(std::vector<OutfitDescriptor> descriptors,
                                                             bool updateCurrentCharacterSet)
    : _descriptors(std::move(descriptors)), _updatesCurrentSets(updateCurrentCharacterSet) {
  // Without updating, only a doll that has no record yet costs a load. With it each default is
  // loaded, and merged where a record exists.
  for (const OutfitDescriptor& descriptor : _descriptors)
    if (_updatesCurrentSets || !RecordStore::Exists(GetCurrentCustomizationSetPath(descriptor->CharacterID)))
      LoadDefault(*descriptor);
}

const CustomizationsDescriptorAsset* CharacterCustomizationService::Find(const std::string& characterId) const {
  // The first descriptor with this id wins. The pointer leads into an asset that _descriptors
  // holds.
  const auto found = std::ranges::find_if(_descriptors, [&](auto& one) { return one->CharacterID == characterId; });
  return found == _descriptors.end() ? nullptr : found->Get();
}

std::string CharacterCustomizationService::GetCurrentCustomizationSetPath(const std::string& characterId) const {
  return Files::JoinInside("CharacterCustomizations", characterId + "CurrentOutfit.dat");
}

std::optional<std::string> CharacterCustomizationService::GetFallbackCustomizationSetGuid(
    const std::string& characterId) const {
  const CustomizationsDescriptorAsset* descriptor = Find(characterId);
  return descriptor ? descriptor->FallbackOutfit.Text() : std::nullopt;
}

// One that cannot be read gives way to its copy, or else to the doll's default outfit.
std::unique_ptr<CustomizationSet> CharacterCustomizationService::Read(const std::string& characterId) {
  const std::string path = GetCurrentCustomizationSetPath(characterId);
  // Two passes at most: the record itself, then the copy that took its place. No set and no record
  // is the plain case of a doll without an outfit, and gives null without a word in the log.
  for (const bool isCopy : {false, true}) {
    std::string damage = "it holds no outfit";
    try {
      std::unique_ptr<CustomizationSet> set = CustomizationSet::LoadData(path);
      if (set || !RecordStore::Exists(path)) return set;
    } catch (const Error& error) {
      damage = error.what();
    }
    Log::Error("The outfit of " + characterId + " is damaged: " + damage);
    // Replace stands first in the condition, so it is called for a damaged copy too; the second
    // pass then ends the loop whatever it returns.
    if (!RecordStore::Replace(path) || isCopy) break;
  }
  // The default is only asked for here, so this call still ends with null.
  if (const auto* descriptor = Find(characterId)) LoadDefault(*descriptor);
  return nullptr;
}

Ref<CustomizationSet> CharacterCustomizationService::GetCurrentCustomizationSet(const std::string& characterId) {
  if (const auto held = _currentSets.find(characterId); held != _currentSets.end()) return held->second;
  std::unique_ptr<CustomizationSet> set = Read(characterId);
  if (!set) return {};
  // Read only lists the pieces, Load fetches them. The set is handed out while they are on their
  // way, so a caller that needs them all waits for Loaded.
  set->Load();
  return _currentSets[characterId] = std::move(set);
}

void CharacterCustomizationService::SaveAndReleaseCurrentCustomizationSet(const std::string& characterId) {
  const auto held = _currentSets.find(characterId);
  if (held == _currentSets.end()) return;
  held->second->Save(GetCurrentCustomizationSetPath(characterId));
  _currentSets.erase(held);
}

std::string CharacterCustomizationService::GetCurrentOutfit(const std::string& characterId) {
  // Read just to learn whether the record is usable: the set is dropped at once and none of its
  // pieces is loaded. Unsaved changes in a held set are not looked at.
  if (Read(characterId)) return GetCurrentCustomizationSetPath(characterId);
  const CustomizationsDescriptorAsset* descriptor = Find(characterId);
  return descriptor ? descriptor->DefaultOutfit.Text().value_or("") : "";
}

void CharacterCustomizationService::LoadDefault(const CustomizationsDescriptorAsset& descriptor) {
  const auto load = Assets::Load<CustomizationSetAsset>(descriptor.DefaultOutfit.Text().value_or(""));
  load.Completed().Add(this, [this, id = descriptor.CharacterID](Request<> loaded) {
    OnDefaultLoaded(id, loaded.As<Handle<CustomizationSetAsset>>().Result());
  });
}

void CharacterCustomizationService::OnDefaultLoaded(const std::string& characterId,
                                                    const Handle<CustomizationSetAsset>& outfit) {
  if (!outfit) return Log::Error("There is no default outfit for " + characterId);
  const Outfit& defaultOutfit = outfit->Customizations;
  const std::string path = GetCurrentCustomizationSetPath(characterId);
  // Asked again here, because a record may have been written while the default was loading.
  if (!RecordStore::Exists(path)) {
    CustomizationSet set;
    for (const Handle<CharacterCustomizationAsset>& piece : defaultOutfit) {
      if (!piece) return;  // it may be there another day: until then the doll wears what it finds of this outfit
      set.Add(piece);
    }
    // Reached only if every piece was found. After an early return there is no record, so the next
    // start asks for the default again.
    set.Save(path);
  } else if (const Ref<CustomizationSet> current = GetCurrentCustomizationSet(characterId)) {
    // A piece on its way has no known regions yet. Merged too early, default shoes would count as
    // newer than the doll's own and push them out when those arrive.
    if (!current->IsLoading()) return Merge(characterId, defaultOutfit);
    current->Loaded.Add(this, [this, characterId, defaultOutfit] { Merge(characterId, defaultOutfit); });
  }
}

// What is new in the default outfit goes where the doll wears nothing.
void CharacterCustomizationService::Merge(const std::string& characterId, const Outfit& defaultOutfit) {
  const Ref<CustomizationSet> current = GetCurrentCustomizationSet(characterId);
  // Taken before anything is added, so each default piece is measured against what the doll wore
  // before. If it wears shoes, and the default has other shoes and a hat, only the hat goes on. A
  // dress that shares just one region is left out whole.
  const Outfit worn = current->Customizations();
  bool hasChanged = false;
  for (const Handle<CharacterCustomizationAsset>& piece : defaultOutfit) {
    if (!piece || std::ranges::any_of(worn, [&](const auto& other) { return other->SharesRegion(*piece); })) continue;
    current->Add(piece);
    hasChanged = true;
  }
  if (hasChanged) current->Save(GetCurrentCustomizationSetPath(characterId));
  ReleaseCurrentCustomizationSet(characterId);
}
}  // namespace

void RegisterOutfits(std::vector<OutfitDescriptor> outfits, bool updating) {
  // The constructor already asks the RecordStore and starts loads, so both must work before this
  // is called.
  CoreServices::Own<ICharacterCustomizationService>(
      std::make_unique<CharacterCustomizationService>(std::move(outfits), updating));
}

class CharacterCustomizationServiceInitializer : public ScriptableInitializer {
  DESCRIBED;

 public:
  void Initialize() override {
    RegisterOutfits(_descriptorAssets, _tryUpdating);
    // Success is told without waiting for the default outfits. Until a doll has its record,
    // GetCurrentOutfit answers with the GUID of the default.
    OnSuccess();
  }

 private:
  std::vector<OutfitDescriptor> _descriptorAssets;
  bool _tryUpdating = false;  // would load all outfits at each start
};

TYPE(CharacterCustomizationServiceInitializer,
     "Vantor.Characters.Customization.CharacterCustomizationServiceInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("CustomizationsDescriptorAssets", &CharacterCustomizationServiceInitializer::_descriptorAssets);
  type.Field("TryUpdatingCurrentCharacterSet", &CharacterCustomizationServiceInitializer::_tryUpdating);
}
