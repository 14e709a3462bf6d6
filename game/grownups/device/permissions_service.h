#pragma once
// IPermissionsService: whether the game may use the camera and the microphone, and asking the device for it.
//
//   if (const auto permissions = CoreServices::Get<IPermissionsService>())
//     if (!permissions->IsAllowed(permissions->Camera())) permissions->Request(permissions->Camera());
//
// `Updated` only tells that the device has answered; then IsAllowed knows how.
#include <string>
#include <vector>

#include "game/core/startup/module_initializer.h"

enum class Permission;  // of the device: device/plugins.h
enum class PermissionStatusType { Unrestricted = -1, Unknown = 0, Granted = 1, Denied = 2, Restricted = 3 };

// What the device allows now, and what the family answered last, which is kept with the child's house.
namespace Permissions {
PermissionStatusType GetDeviceStatus(Permission permission);  // Granted or Unknown
PermissionStatusType GetVantorStatus(Permission permission);
void SetVantorStatus(Permission permission, PermissionStatusType status);
void NoteAnswer(Permission permission);  // that the device has just got
bool AreRequiredPermissionsGranted();    // camera and microphone
}  // namespace Permissions

namespace Vantor::Permissions {
class Permission : public Object {
 public:
  explicit Permission(std::string id) : _id(std::move(id)) {}
  const std::string& ID() const { return _id; }

 private:
  std::string _id;
};
}  // namespace Vantor::Permissions

class IPermissionsService {
 public:
  using Permission = Vantor::Permissions::Permission;
  virtual ~IPermissionsService() = default;
  Event<const Permission&> Updated;  // the service's own Camera or Microphone

  virtual const Permission& Camera() const = 0;
  virtual const Permission& Microphone() const = 0;
  virtual bool IsAllowed(const Permission& permission) const = 0;
  virtual void Request(const Permission& permission) = 0;  // nothing if it is allowed
};

class PermissionsService : public Object, public IPermissionsService {
 public:
  const Permission& Camera() const override { return _camera; }
  const Permission& Microphone() const override { return _microphone; }
  bool IsAllowed(const Permission& permission) const override;
  void Request(const Permission& permission) override;

 private:
  void OnAnswered();
  const Permission _camera{"Permission.Camera"}, _microphone{"Permission.Microphone"};
  std::vector<const Permission*> _asked;  // each answer reports all of them
};

class PermissionsInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};
