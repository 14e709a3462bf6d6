#pragma once
// DollhouseService: brings things and dolls to the places of the open floor.
//
//   ComingThing doll(CoreServices::Get<DollhouseService>()->Spawn({id, placeholder}, "Dollhouse"));
//   co_await doll.Ready();
//
// What there is only one of (its ID is that of its template) is taken away from wherever it stands, on this floor or on
// another one.
#include <memory>
#include <string_view>

#include "game/scene/spawning/proxy_spawn_operation.h"

class DollhouseService : public Object {
 public:
  // Not yet begun. Null: there is no such place.
  std::unique_ptr<ProxySpawnOperation> Spawn(const ProxyDescriptor& descriptor, std::string_view spawnID) const;
};
