#pragma once
// The record of a doll: where it stands, what it keeps, who it is. It always gets a file of its own.
#include "game/scene/proxies/proxy_generic_data.h"

class CharacterProxyData : public ProxyGenericData {
 public:
  std::optional<std::string> CharacterId;
  std::optional<std::string> StageGuid;  // of the stage where it belongs; none until it has been in one

  bool IsSerializationForced() const override { return true; }
  bool LeavesTrace() const override { return false; }
  bool IsValid() const override;
  bool IsStageGuidValid() const;  // it may be where the child plays now
};
