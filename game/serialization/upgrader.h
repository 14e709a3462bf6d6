#pragma once
// Steps that bring old saves up to date once after the game's version has grown.
//
//   class ProxyUpgrade : public ISerializationUpgrade { bool TryUpgrade() override; ... };
//   TYPE(ProxyUpgrade, "Vantor.Proxies.Serialization.ProxyUpgrade") {}      // so it is found
//
// There is none yet, and nobody runs them: whoever writes the first calls SerializationUpgrader::TryUpgrade at the
// start, before a floor opens.
#include <optional>

#include "data/version.h"

class ISerializationUpgrade {
 public:
  virtual ~ISerializationUpgrade() = default;
  virtual bool TryUpgrade() = 0;  // true: done, or nothing to do
};

namespace SerializationVersionInfo {
std::optional<Version> AppVersion();
std::optional<Version> InstallVersion();  // the one that last wrote the saves; none at first
void SetInstallVersion(const std::optional<Version>& version);
}  // namespace SerializationVersionInfo

namespace SerializationUpgrader {
// Runs every step if the game is newer than the saves, and takes down its version in any case, also when a step has
// failed. True when none has.
bool TryUpgrade();
}  // namespace SerializationUpgrader
