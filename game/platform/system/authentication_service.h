#pragma once
// Whether this device belongs to the studio's staff: the key to the developers' tools inside the game.
//
//   if (IsStaffDevice()) OpenDashboard();
#include "game/core/startup/module_initializer.h"

class RsaKey;

class IAuthenticationService {
 public:
  Event<Ref<IAuthenticationService>> Updated;  // after each refresh, changed or not

  virtual ~IAuthenticationService() = default;
  virtual bool IsAuthenticated() const = 0;
  virtual void Refresh() = 0;
};

bool IsStaffDevice();  // as far as the service knows; without one, no

// One on which the studio's own app is installed: the build setting "staff_package".
class InternalAppAuthenticationService : public IAuthenticationService, public Object {
 public:
  bool IsAuthenticated() const override { return _isAuthenticated; }
  void Refresh() override;

 private:
  bool _isAuthenticated = false;
};

// One that holds the file "vantor.xml", signed with the key whose public half is the build setting "staff_key". For
// devices on which nothing can be installed: where that setting is made, it decides instead of the app.
class SignedFileAuthenticationService : public IAuthenticationService, public Object {
 public:
  static constexpr const char* FileName = "vantor.xml";                       // among the persistent files
  static constexpr const char* Payload = "This doll house belongs to staff";  // what the signature signs

  static std::string MakeFile(const RsaKey& privateKey);  // its text

  bool IsAuthenticated() const override { return _isAuthenticated; }
  void Refresh() override;

 private:
  bool _isAuthenticated = false;
};

class AuthenticationInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};
