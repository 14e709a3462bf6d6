#include "game/serialization/upgrader.h"

#include "data/preferences.h"
#include "device/host.h"
#include "object/type_info.h"

namespace {
constexpr const char* InstallVersionKey = "Vantor.Serialization.SerializationVersionInfo.InstallVersion";
}

std::optional<Version> SerializationVersionInfo::AppVersion() {
  return Version::Parse(Host::Current().Device->AppVersion());
}

std::optional<Version> SerializationVersionInfo::InstallVersion() {
  return Version::Parse(Preferences::Get(InstallVersionKey, ""));
}

void SerializationVersionInfo::SetInstallVersion(const std::optional<Version>& version) {
  Preferences::Set(InstallVersionKey, version ? version->Text() : std::string());
}

bool SerializationUpgrader::TryUpgrade() {
  const std::optional<Version> app = SerializationVersionInfo::AppVersion();
  const std::optional<Version> installed = SerializationVersionInfo::InstallVersion();
  bool isDone = true;
  if (!installed || (app && *installed < *app))
    for (const TypeInfo* type : Types::All<ISerializationUpgrade>())
      isDone &= type->Make<ISerializationUpgrade>()->TryUpgrade();
  SerializationVersionInfo::SetInstallVersion(app);
  return isDone;
}
