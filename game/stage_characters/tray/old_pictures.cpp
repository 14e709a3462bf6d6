/*
 * Builds dolls one at a time, photographs each in one studio and stores the picture as the doll's
 * icon. TakeAnew queues a cell and opens the studio; BuildNext asks for the front doll, and
 * OnReady takes its picture and calls BuildNext again until the queue is empty. The studio is
 * there while this chain runs, so its presence means that work is under way.
 */
#include "game/stage_characters/tray/old_pictures.h"

#include "assets/scene_source.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/character_instance.h"
#include "game/characters/characters_service.h"
#include "game/characters/icons/character_icon_utilities.h"
#include "game/core/services/core_services.h"
#include "game/stage_characters/tray/character_item.h"
#include "object/type.h"

TYPE(OldDollPictures, "Vantor.VIX.Trays.Characters.OldDollPictures") {
  type.Base<Component>();
  type.Field("Studio", &OldDollPictures::_studioReference);
}

void OldDollPictures::TakeAnew(Ref<CharacterItem> item) {
  _items.push_back(item);
  // The running chain will reach the new cell by itself; a second start would put two chains on
  // one queue.
  if (_studio) return;
  _studio.emplace(_studioReference);
  _studio->Loaded().Completed().Add(this, &OldDollPictures::BuildNext);
}

void OldDollPictures::BuildNext() {
  const auto characters = CoreServices::Get<ICharactersService>();
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  if (_items.empty() || !characters || !outfits) return _studio.reset();
  const std::string& id = _items.front()->Id();
  // The outfit is asked for at the doll's turn, not when its cell was queued, so a change made
  // while waiting is in the picture.
  _doll = characters->BuildCharacter(id, {.Address = outfits->GetCurrentOutfit(id)});
  _doll->CharacterReady.Add(this, &OldDollPictures::OnReady);
}

// A child may leave the room meanwhile.
void OldDollPictures::OnDestroyed() {
  const auto characters = CoreServices::Get<ICharactersService>();
  if (_doll && characters) characters->DisposeCharacter(_doll);
}

void OldDollPictures::OnReady(Ref<ICharacterHandle> doll) {
  const Ref<CharacterItem> item = _items.front();
  // Popped before the result is looked at, so a doll without an instance is skipped and not built
  // over and over.
  _items.pop_front();
  if (const Ref<ICharacterInstance> built = doll->CharacterInstance()) {
    built->Root()->SetActive(true);
    if (const CapturedIcon icon = _studio->CaptureDoll(*built); icon.Picture)
      CharacterIconUtilities::KeepIcon(built->ID(), icon).Completed().Add(item.Get(), [item](const Request<>& kept) {
        if (!kept.Error()) item->LoadCurrentIcon();  // else the old one would be taken anew for ever
      });
  }
  CoreServices::Get<ICharactersService>()->DisposeCharacter(doll);
  BuildNext();
}
