#pragma once
// Whether and how a family's choices travel, and who the family is for the account server.
#include "game/core/startup/framework_settings.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/persistence/saves/user_data_manager.h"

// Takes effect with the server's reply only: no earlier copy may switch it on.
class CloudConfiguration : public FilterableConfiguration {
 public:
  CloudConfiguration();
  std::string Key() const override { return "CloudSaving"; }
  bool IsCacheEnabled() const override { return false; }

  bool Enabled = false;
  bool DistributeNewIDs = false;  // a device that the server does not know may get an id
  float BatchTime = 30;           // seconds from one upload to the next
  int BatchLimit = 5;             // so many changed values don't wait for it
  std::string TargetUrl;          // without one in the file, the setting account_server
  std::string StagingUrl;         // for trials; nobody asks there
  std::string AccountTable = "VantorAccountIDs";
  bool DebugLogging = false;  // a line in the log for each exchange

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;
};

class CloudSettings : public ModuleSettings {
  DESCRIBED;
};

// The id that the account server has given to this family. A backup brings it to a new device together with the private
// one; one that was made earlier has only that, and the server tells the rest.
class CloudUserData : public LoadUserData<CloudUserData> {
 public:
  static constexpr const char* PublicSaveKey = "CloudSaveId";

  const std::string& PublicId() const { return _publicId; }
  void SavePublicId(const std::string& id);

 protected:
  void LoadData() override;

 private:
  std::string _publicId;
};
