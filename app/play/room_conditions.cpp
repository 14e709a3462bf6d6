// remember rooms                what lies in the files of all rooms, trays and outfits; also beyond a restart
// expect rooms unchanged        since then
// remember things               for `expect things traced`: tracing_words.cpp
#include "app/play/player.h"
#include "app/play/tracing_words.h"
#include "data/crypto.h"
#include "data/files.h"
#include "data/json.h"
#include "game/persistence/records/record_store.h"

namespace {
constexpr const char* RoomFolders[] = {"ProxyDescriptorList/", "ObjectProxyData/", "Inventory/",
                                       "CharacterCustomizations/"};

std::string Memory() { return Files::Profile() + "/remembered_rooms.json"; }

ValueMap StampRooms() {
  RecordStore::Finish();
  ValueMap stamps;
  for (const char* folder : RoomFolders)
    for (const std::string& name : RecordStore::List(folder))
      if (const auto data = RecordStore::Read(name)) stamps.Set(name, ToHex(Hash(Digest::Md5, *data)));
  return stamps;
}

std::string WhatChanged(const ValueMap& before, const ValueMap& now) {
  for (const auto& [file, stamp] : now)
    if (const Value* old = before.Find(*file.Get<std::string>()); !old || *old != stamp)
      return *file.Get<std::string>() + (old ? " has changed" : " is new");
  for (const auto& [file, stamp] : before)
    if (!now.Find(*file.Get<std::string>())) return *file.Get<std::string>() + " is gone";
  return "";
}

const PlayCommand s_remember("remember", [](Words& words) -> Action {
  const bool areThings = words.Take("things");
  if (!areThings) words.Need("rooms");
  return [areThings](Player& player) {
    player.AwaitLanding();
    if (areThings) return RememberThings();
    Files::WriteText(Memory(), WriteJson(StampRooms()));
  };
});

const PlayCondition s_rooms("rooms", [](Words& words) -> Check {
  words.Need("unchanged");
  return [](Player&) {
    const auto remembered = Files::ReadText(Memory());
    if (!remembered) throw PlayFailure("no line before this one says \"remember rooms\"");
    const std::string changed = WhatChanged(*ParseJson(*remembered).Get<ValueMap>(), StampRooms());
    return Finding{changed.empty(), changed};
  };
});
}  // namespace
