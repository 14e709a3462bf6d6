#pragma once
// The record of a doll: where it stands, what it keeps, who it is. It always gets a file of its own.
#include "game/scene/proxies/proxy_generic_data.h"

class CharacterProxyData : public ProxyGenericData {
 public:
  std::optional<std::string> CharacterId;
  std::optional<std::string> StageGuid;  // of the stage where it belongs

  bool IsSerializationForced() const override { return true; }
};
