/*
 * Takes the settings of cloud saving from their configuration, and loads and stores the family's
 * public ID.
 */
#include "game/persistence/cloud/cloud_configuration.h"

#include "device/host.h"
#include "object/type.h"

TYPE(CloudSettings, "Vantor.Cloud.CloudSettings") { type.Base<ModuleSettings>(); }

CloudConfiguration::CloudConfiguration() { TargetUrl = Host::Current().Settings.Get("account_server"); }

void CloudConfiguration::LoadFromJsonFile(const JsonFile& json) {
  // An empty file changes nothing. In any other, a missing value with a default here returns to
  // it, not to what was set before: BatchTime goes back to 30.
  if (json.Values().empty()) return;
  Enabled = json.GetBoolValue("Enabled");
  DistributeNewIDs = json.GetBoolValue("DistributeNewIDs");
  BatchTime = json.GetFloatValue("BatchTime", 30);
  BatchLimit = json.GetIntValue("BatchLimit", 5);
  TargetUrl = json.GetStringValue("Url", Host::Current().Settings.Get("account_server"));
  StagingUrl = json.GetStringValue("StagingUrl");
  DebugLogging = json.GetBoolValue("DebugLogging");
  AccountTable = json.GetStringValue("AccountTable", "VantorAccountIDs");
}

void CloudUserData::LoadData() {
  // An ID already in memory is kept; the stored one only fills an empty place.
  if (_publicId.empty()) _publicId = UserDataManager::LoadString(PublicSaveKey);
}

void CloudUserData::SavePublicId(const std::string& id) {
  _publicId = id;
  UserDataManager::SaveString(PublicSaveKey, id);
}
