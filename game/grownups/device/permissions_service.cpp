#include "game/grownups/device/permissions_service.h"

#include <algorithm>

#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/save_manager.h"
#include "object/type.h"

TYPE(PermissionsInitializer, "Vantor.Permissions.PermissionsInitializer") {}

namespace {
std::optional<::Permission> KindOf(const IPermissionsService& service, const IPermissionsService::Permission& asked) {
  if (asked.ID() == service.Camera().ID()) return ::Permission::Camera;
  if (asked.ID() == service.Microphone().ID()) return ::Permission::Microphone;
  return std::nullopt;
}
}  // namespace

namespace Permissions {
static std::string KeyOf(::Permission permission) {
  constexpr const char* names[] = {"Camera",  "Mic", "Contacts", "Location", "Phone",
                                   "Sensors", "Sms", "Storage",  "Photo"};
  return std::string(names[size_t(permission)]) + "_VANTOR_PERMISSION_STATUS";
}

PermissionStatusType GetDeviceStatus(::Permission permission) {
  return Host::Current().Permissions->IsGranted(permission) ? PermissionStatusType::Granted
                                                            : PermissionStatusType::Unknown;
}
PermissionStatusType GetVantorStatus(::Permission permission) {
  return PermissionStatusType(SaveManager::Instance().Load(KeyOf(permission), 0));
}
void SetVantorStatus(::Permission permission, PermissionStatusType status) {
  SaveManager::Instance().Save(KeyOf(permission), int32_t(status));
}
void NoteAnswer(::Permission permission) {
  const bool isGranted = GetDeviceStatus(permission) == PermissionStatusType::Granted;
  SetVantorStatus(permission, isGranted ? PermissionStatusType::Granted : PermissionStatusType::Denied);
}
bool AreRequiredPermissionsGranted() {
  return GetDeviceStatus(::Permission::Camera) == PermissionStatusType::Granted &&
         GetDeviceStatus(::Permission::Microphone) == PermissionStatusType::Granted;
}
}  // namespace Permissions

TYPE(PermissionStatusType, "Vantor.Permissions.PermissionStatusType") {
  type.Member("Unrestricted", PermissionStatusType::Unrestricted);
  type.Member("Unknown", PermissionStatusType::Unknown);
  type.Member("Granted", PermissionStatusType::Granted);
  type.Member("Denied", PermissionStatusType::Denied);
  type.Member("Restricted", PermissionStatusType::Restricted);
}

bool PermissionsService::IsAllowed(const Permission& permission) const {
  const std::optional<::Permission> kind = KindOf(*this, permission);
  return kind && Host::Current().Permissions->IsGranted(*kind);
}

void PermissionsService::Request(const Permission& permission) {
  const std::optional<::Permission> kind = KindOf(*this, permission);
  if (!kind || IsAllowed(permission)) return;
  const Permission* own = *kind == ::Permission::Camera ? &_camera : &_microphone;
  if (std::ranges::find(_asked, own) == _asked.end()) _asked.push_back(own);
  Host::Current().Permissions->Ask(*kind).Completed().Add(this, [this, kind = *kind] {
    Permissions::NoteAnswer(kind);
    OnAnswered();
  });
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
