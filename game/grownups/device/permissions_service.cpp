#include "game/grownups/device/permissions_service.h"

#include <algorithm>

#include "device/host.h"
#include "game/core/services/core_services.h"
#include "object/type.h"

TYPE(PermissionsInitializer, "Vantor.Permissions.PermissionsInitializer") {}

namespace {
std::optional<::Permission> KindOf(const IPermissionsService& service, const IPermissionsService::Permission& asked) {
  if (asked.ID() == service.Camera().ID()) return ::Permission::Camera;
  if (asked.ID() == service.Microphone().ID()) return ::Permission::Microphone;
  return std::nullopt;
}
}  // namespace

bool PermissionsService::IsAllowed(const Permission& permission) const {
  const std::optional<::Permission> kind = KindOf(*this, permission);
  return kind && Host::Current().Permissions->IsGranted(*kind);
}

void PermissionsService::Request(const Permission& permission) {
  const std::optional<::Permission> kind = KindOf(*this, permission);
  if (!kind || IsAllowed(permission)) return;
  const Permission* own = *kind == ::Permission::Camera ? &_camera : &_microphone;
  if (std::ranges::find(_asked, own) == _asked.end()) _asked.push_back(own);
  Host::Current().Permissions->Ask(*kind).Completed().Add(this, &PermissionsService::OnAnswered);
}

void PermissionsService::OnAnswered() {
  const std::vector<const Permission*> asked = _asked;
  for (const Permission* permission : asked) Updated(*permission);
}

void PermissionsInitializer::InitializeModule() {
  CoreServices::Own<IPermissionsService>(std::make_unique<PermissionsService>());
  OnSuccess();
}

bool PermissionsInitializer::IsModuleInitialized() const { return bool(CoreServices::Get<IPermissionsService>()); }
