// dress "Velvetine" PyjamaVETop          changes what her outfit file says: she wears it from her next visit on
// expect wears "Velvetine" PyjamaVETop   a doll that stands there
// expect marked item:Crown               its tile in the wardrobe says that the doll wears it
// expect pictured "Velvetine"            her last picture for the trays shows a doll, on nothing
// flatten "Velvetine"                    puts an old one in its place, on which something stood before her
// state:CharacterIdleState               a doll who is in that state, whoever that is
#include <algorithm>

#include "app/play/player.h"
#include "assets/assets.h"
#include "canvas/graphic.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/icons/character_icon_utilities.h"
#include "game/core/services/core_services.h"
#include "game/persistence/records/record_store.h"
#include "game/stage_characters/character_handler.h"
#include "scene/scenes.h"

namespace {
const PlayPrefix s_state("state", [](const std::string& text) {
  std::vector<Ref<SceneObject>> dolls;
  for (const Ref<CharacterHandler>& doll : Scenes::FindAll<CharacterHandler>())
    if (doll->StateName() == text) dolls.push_back(doll->OwnObject());
  return dolls;
});

const PlayCommand s_dress("dress", [](Words& words) -> Action {
  const std::string doll = words.Next("a doll's id").Text, piece = words.Next("the id of a piece of clothing").Text;
  return [=](Player& player) {
    const Ref<ICharacterCustomizationService> outfits = CoreServices::Get<ICharacterCustomizationService>();
    const Ref<CustomizationSet> outfit = outfits ? outfits->GetCurrentCustomizationSet(doll) : nullptr;
    if (!outfit) throw PlayFailure(doll + " has no outfit file");
    player.WaitUntil([&] { return !outfit->IsLoading(); }, 5);
    const Outfit all = Packaged::FindAll<CharacterCustomizationAsset>("clothes");
    const auto fits = [&](const auto& one) { return one->ID == piece && one->CharacterID == doll; };
    auto found = std::ranges::find_if(all, fits);  // hats have a model for each head
    if (found == all.end()) found = std::ranges::find_if(all, [&](const auto& one) { return one->ID == piece; });
    if (found == all.end()) throw PlayFailure("there is no piece of clothing with the id " + piece);
    const auto pyjamas = Assets::Load<CustomizationSetAsset>(*outfits->GetFallbackCustomizationSetGuid(doll));
    pyjamas.Wait();
    outfit->Add(*found, pyjamas.Result()->Customizations);
    outfits->SaveAndReleaseCurrentCustomizationSet(doll);
  };
});

const PlayCondition s_wears("wears", [](Words& words) -> Check {
  const Target doll = Target::Read(words);
  const std::string piece = words.Next("the id of a piece of clothing").Text;
  return [=](Player&) {
    const Ref<SceneObject> found = doll.Find();
    if (!found) return Finding{false, "it is not there"};
    std::string worn;
    for (const auto& one : found->GetAllBelow<CharacterCustomizationComponent>()) {
      if (one->ID == piece) return Finding{true, ""};
      worn += ' ' + one->ID;
    }
    return Finding{false, worn.empty() ? "it wears nothing" : "it wears" + worn};
  };
});

const PlayCondition s_marked("marked", [](Words& words) -> Check {
  const Target tile = Target::Read(words);
  return [=](Player&) {
    const Ref<SceneObject> found = tile.Find(), mark = found ? found->Find("Worn") : nullptr;
    if (!mark) return Finding{false, "there is no such tile"};
    return Finding{mark->GetComponent<Image>()->IsEnabled(), "it bears no mark"};
  };
});

std::string PictureOf(const std::string& doll) { return CharacterIconUtilities::RecordsOf(doll).front(); }

const PlayCondition s_pictured("pictured", [](Words& words) -> Check {
  const std::string doll = words.Next("a doll's id").Text;
  return [=](Player&) {
    const std::optional<Bytes> file = RecordStore::Read(PictureOf(doll));
    const std::optional<Picture> picture = file ? DecodePicture(*file) : std::nullopt;
    if (!picture) return Finding{false, "there is no picture"};
    const auto isThere = [&](int x, int y) { return picture->Pixels[size_t(y * picture->Width + x) * 4 + 3] != 0; };
    const int right = picture->Width - 1, top = picture->Height - 1;
    const bool isOnNothing = !isThere(0, 0) && !isThere(right, 0) && !isThere(0, top) && !isThere(right, top);
    return Finding{isOnNothing && isThere(right / 2, top / 2), "it shows something else"};
  };
});

const PlayCommand s_flatten("flatten", [](Words& words) -> Action {
  const std::string doll = words.Next("a doll's id").Text;
  return [=](Player&) {
    const Picture flat{.Width = 256, .Height = 512, .Channels = 4, .Pixels = Bytes(256 * 512 * 4, 200)};
    RecordStore::Put(PictureOf(doll), EncodePicture(flat, PictureFormat::Png));
  };
});
}  // namespace
