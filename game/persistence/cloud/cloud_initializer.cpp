#include "game/core/services/core_services.h"
#include "game/persistence/cloud/cloud_saving.h"
#include "game/persistence/saves/save_data_overrides.h"
#include "object/type.h"

// Starts what keeps a family's choices on its account. Reports at once: the account answers when it answers.
class CloudInitializer : public ModuleInitializer<CloudSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return bool(CoreServices::Get<ICloudSaving>()); }
  void OnUnloaded() override {
    ModuleInitializer::OnUnloaded();
    _overrides.reset();
  }

 private:
  std::unique_ptr<SaveDataOverrides> _overrides;
};

TYPE(CloudInitializer, "Vantor.Cloud.CloudInitializer") { type.Base<ModuleInitializer<>>(); }

void CloudInitializer::InitializeModule() {
  _overrides = std::make_unique<SaveDataOverrides>(SaveManager::Instance());
  _overrides->KeepApplied();  // they may say whether a device without an id asks for one
  auto saving = std::make_unique<CloudSaving>();
  if (!saving->Initialize()) return OnFailure();
  CoreServices::Own<ICloudSaving>(std::move(saving));
  OnSuccess();
}
