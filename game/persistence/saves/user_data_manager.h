#pragma once
// Texts about the player that outlive the installation: plain SaveManager values that the device's backup also keeps.
//
//   UserDataManager::SaveString("CloudSaveId", id);
//
// The backup reads which keys are its own, and since when, from three SaveManager values of fixed names.
#include <string>
#include <string_view>

#include "game/core/services/singleton.h"

namespace UserDataManager {
void SaveString(std::string_view key, std::string_view value);
std::string LoadString(std::string_view key);  // "" if there is none
void Remove(std::string_view key);
}  // namespace UserDataManager

// A record of such texts: class CloudUserData : public LoadUserData<CloudUserData>.
template <class T>
class LoadUserData : public Singleton<T> {
 public:
  void Initialize() override { LoadData(); }

 protected:
  virtual void LoadData() = 0;
};

// Who plays, as far as the game wants to know: a number drawn at random when the game first ran.
class VantorUserData : public LoadUserData<VantorUserData> {
 public:
  static constexpr const char* PrivateSaveKey = "VANTOR_UNIQUE_USER_ID";

  const std::string& PrivateId() const { return _privateId; }          // 36 characters
  bool NewPrivateId() const { return _isNew; }                         // drawn in this run
  void Load() { LoadData(); }                                          // does nothing once it is known
  void RemovePrivateId() { UserDataManager::Remove(PrivateSaveKey); }  // the next run draws another one

 protected:
  void LoadData() override;

 private:
  std::string _privateId;
  bool _isNew = false;
};
