/*
 * Keeps one answer to whether this device belongs to staff, and publishes the service that holds
 * it. The initializer chooses between two implementations by the build setting "staff_key", hands
 * the chosen one to CoreServices and refreshes it at once, so the answer is there before the
 * module reports success. One looks for an installed package, the other verifies a signed file.
 * IsStaffDevice only reads the stored answer; it starts no check.
 */
#include "game/platform/system/authentication_service.h"

#include <algorithm>
#include <sstream>

#include "data/crypto.h"
#include "data/files.h"
#include "data/xml.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "object/type.h"

TYPE(AuthenticationInitializer, "Vantor.Authentication.AuthenticationInitializer") { type.Base<ModuleInitializer<>>(); }

bool IsStaffDevice() {
  const Ref<IAuthenticationService> staff = CoreServices::Get<IAuthenticationService>();
  return staff && staff->IsAuthenticated();
}

void InternalAppAuthenticationService::Refresh() {
  const std::string staffPackage = Host::Current().Settings.Get("staff_package");
  const auto packages = Host::Current().Store->InstalledPackages();
  // Without a list from the system the former answer stays as it was.
  if (packages)
    _isAuthenticated =
        !staffPackage.empty() && std::find(packages->begin(), packages->end(), staffPackage) != packages->end();
  Updated(this);
}

namespace {
bool IsSignedByStaff(const std::string& path) {
  const std::string key = Host::Current().Settings.Get("staff_key");
  const auto file = Files::ReadText(path);
  if (key.empty() || !file) return false;
  try {
    const pugi::xml_document document = LoadXml(*file);
    const auto signature = FromBase64(document.child("RSAKeyValue").child("Signature").text().get());
    // Not with the key in the file: anybody can make one that fits itself.
    return signature &&
           RsaKey::FromXml(key).Verify(Digest::Sha1, AsBytes(SignedFileAuthenticationService::Payload), *signature);
  } catch (const FormatError&) {
    // A FormatError from anywhere in the block counts as not signed, so a malformed file does not
    // stop the start.
    return false;
  }
}
}  // namespace

// The counterpart of IsSignedByStaff: the signature goes under RSAKeyValue, where that looks for
// it. Payload and digest must stay the same on both sides, or files already handed out stop being
// accepted.
std::string SignedFileAuthenticationService::MakeFile(const RsaKey& privateKey) {
  pugi::xml_document document = LoadXml(privateKey.PublicXml());
  const std::string signature = ToBase64(privateKey.Sign(Digest::Sha1, AsBytes(Payload)));
  document.child("RSAKeyValue").append_child("Signature").text().set(signature.c_str());
  std::ostringstream text;
  document.save(text, "  ");
  return text.str();
}

void SignedFileAuthenticationService::Refresh() {
  _isAuthenticated = IsSignedByStaff(Files::JoinInside(Files::Path(Folder::Persistent), FileName));
  Updated(this);
}

void AuthenticationInitializer::InitializeModule() {
  if (Host::Current().Settings.Get("staff_key").empty())
    CoreServices::Own<IAuthenticationService>(std::make_unique<InternalAppAuthenticationService>()).Refresh();
  else
    CoreServices::Own<IAuthenticationService>(std::make_unique<SignedFileAuthenticationService>()).Refresh();
  OnSuccess();
}

bool AuthenticationInitializer::IsModuleInitialized() const {
  return bool(CoreServices::Get<IAuthenticationService>());
}
