// The tab "Saving": whether the family's account is known and what waits for it, and the file of signed values.
#include "canvas/label.h"
#include "data/files.h"
#include "game/core/services/core_services.h"
#include "game/persistence/cloud/cloud_saving.h"
#include "game/persistence/saves/signed_save_file.h"
#include "object/type.h"

class SavingTabLayout : public Component {
  DESCRIBED;

 public:
  void IsKnown();
  void SendAll();
  void WriteAnew();

 protected:
  void OnWake() override;
  void OnUpdate() override { _accountLabel->SetText(Account()); }

 private:
  static Ref<CloudSaving> Cloud();
  static std::string Account();
  void ShowFile();

  Ref<Label> _accountLabel, _answerLabel, _fileLabel;
};

TYPE(SavingTabLayout, "Vantor.Saving.Debugging.SavingTabLayout") {
  type.Base<Component>();
  type.Field("AccountLabel", &SavingTabLayout::_accountLabel);
  type.Field("AnswerLabel", &SavingTabLayout::_answerLabel);
  type.Field("FileLabel", &SavingTabLayout::_fileLabel);
  type.Method("IsKnown", &SavingTabLayout::IsKnown);
  type.Method("SendAll", &SavingTabLayout::SendAll);
  type.Method("WriteAnew", &SavingTabLayout::WriteAnew);
}

// The place of buttons for a store's own cloud, which no store has.
struct CloudStorageDebugButtons : Component {};
TYPE(CloudStorageDebugButtons, "Vantor.VIX.Initialization.CloudStorageDebugButtons") { type.Base<Component>(); }

Ref<CloudSaving> SavingTabLayout::Cloud() {
  const Ref<ICloudSaving> cloud = CoreServices::Get<ICloudSaving>();
  return cloud ? cloud.As<CloudSaving>() : nullptr;
}

std::string SavingTabLayout::Account() {
  const Ref<CloudSaving> cloud = Cloud();
  if (!cloud || !cloud->HasServer()) return "There is no server for accounts.";
  return std::string("The account is ") + (cloud->IsUserValidated() ? "known" : "not known") + ", and was " +
         (CloudSaving::IsReadComplete() ? "read" : "not read yet") +
         ". Values that wait: " + std::to_string(cloud->WaitingCount());
}

void SavingTabLayout::OnWake() {
  if (const Ref<CloudSaving> cloud = Cloud(); cloud && cloud->HasServer()) cloud->ValidateUser({});
  if (SignedSaveFile* file = SaveManager::Instance().SecureSaveFile())
    for (auto* event : {&file->FileLoaded, &file->FileSaved}) event->Add(this, &SavingTabLayout::ShowFile);
  ShowFile();
}

void SavingTabLayout::IsKnown() {
  const Ref<CloudSaving> cloud = Cloud();
  if (!cloud || !cloud->HasServer()) return _answerLabel->SetText("Nobody can be asked.");
  _answerLabel->SetText("Waiting for the server...");
  cloud->DoesIdExist(
      {this,
       [this](bool isKnown) {
         _answerLabel->SetText(isKnown ? "The server has this account." : "The server does not have it.");
       }},
      {this, [this](const CloudRequestError& error) {
         _answerLabel->SetText("The server has not answered: " + error.ErrorMessage);
       }});
}

void SavingTabLayout::SendAll() {
  const Ref<CloudSaving> cloud = Cloud();
  if (!cloud || !cloud->HasServer()) return _answerLabel->SetText("Nothing can be sent.");
  cloud->ForceSyncLocalData(true, false);
  _answerLabel->SetText(cloud->IsUserValidated() ? "All values are on their way."
                                                 : "They leave as soon as the account is known.");
}

void SavingTabLayout::ShowFile() {
  const SignedSaveFile* file = SaveManager::Instance().SecureSaveFile();
  if (!file) return _fileLabel->SetText("The signed file could not be opened.");
  const DateTime written = Files::WriteTime(file->FilePath());
  _fileLabel->SetText("Signed file: version " + std::to_string(file->Version()) + ", " +
                      std::to_string(file->SignedData().size()) + " values, written " +
                      (written == DateTime() ? "never" : written.Format("yyyy-MM-dd HH:mm:ss")));
}

void SavingTabLayout::WriteAnew() {
  SignedSaveFile* file = SaveManager::Instance().SecureSaveFile();
  if (!file) return;
  const ValueMap values = file->SignedData();
  file->Clear();
  file->SetSignedData(values);
  SaveManager::Instance().Save();
}
