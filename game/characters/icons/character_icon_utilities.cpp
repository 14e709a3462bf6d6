/*
 * Keeps a doll's picture and outline as two PNG records whose names are derived from its id, and
 * loads them again. KeepIcon encodes textures and hands the bytes to PutIcon, which callers with
 * encoded files can use directly. Writing, listing, checking and loading share the same two name
 * functions, so they agree on where a picture lies.
 */
#include "game/characters/icons/character_icon_utilities.h"

#include "game/characters/icons/character_capture_in_game.h"
#include "game/core/scene/pictures.h"
#include "game/persistence/records/record_store.h"
#include "object/everybody.h"

namespace {
// For the id "Doll1" the records are Icons/Characters/Doll1.png and
// Icons/Characters/Doll1Outline.png.
std::string IconOf(const std::string& characterId) { return "Icons/Characters/" + characterId + ".png"; }
std::string OutlineOf(const std::string& characterId) { return "Icons/Characters/" + characterId + "Outline.png"; }

Request<Handle<Texture>> Load(const std::string& record) {
  return Pictures::Load(RecordStore::ReadAsync(record), record);
}
}  // namespace

Request<> CharacterIconUtilities::KeepIcon(const std::string& characterId, const CapturedIcon& icon) {
  const Promise<> promise;
  const Request<> kept = promise.Get();
  const Request<Bytes> picture = Pictures::Encode(*icon.Picture);
  const Request<Bytes> outline = icon.Outline ? Pictures::Encode(*icon.Outline) : Request<Bytes>();
  // Nothing is put until both encodings have ended, so an error in either keeps both out. The
  // requests are captured by value because this runs after KeepIcon may have returned.
  Requests::WhenAll({picture, outline}).Completed().Add(&Everybody(), [=](const Request<>& encoded) {
    if (encoded.Error()) return promise.Fail(encoded.Error());
    PutIcon(characterId, picture.Result(), outline.Result());
    promise.Succeed();
  });
  return kept;
}

void CharacterIconUtilities::PutIcon(const std::string& characterId, const Bytes& picture, const Bytes& outline) {
  // Empty bytes write nothing, which is how a picture without an outline is kept.
  if (!picture.empty()) RecordStore::Put(IconOf(characterId), picture);
  if (!outline.empty()) RecordStore::Put(OutlineOf(characterId), outline);
}

std::vector<std::string> CharacterIconUtilities::RecordsOf(const std::string& characterId) {
  return {IconOf(characterId), OutlineOf(characterId)};
}

// Asks for the picture alone; an outline may still be absent.
bool CharacterIconUtilities::IconExists(const std::string& characterId) {
  return RecordStore::Exists(IconOf(characterId));
}
Request<Handle<Texture>> CharacterIconUtilities::GetIconTexture(const std::string& characterId) {
  return Load(IconOf(characterId));
}
Request<Handle<Texture>> CharacterIconUtilities::GetIconOutlineTexture(const std::string& characterId) {
  return Load(OutlineOf(characterId));
}
