#pragma once
// What the configuration server should know to choose a test for this game, as the game believes it and as the server
// corrects it; and the groups that it has chosen. All of it is reported as user properties too.
#include <set>
#include <string>
#include <vector>

#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/telemetry/ab_testing/ab_test_user_group.h"

class IAuthenticationService;

class ABTestConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "ABTest"; }
  bool IsCacheEnabled() const override { return false; }

  const std::string& StoreLocation() const { return _storeLocation; }  // the store's currency, "CAD"; "XX" if unknown
  const std::string& Language() const { return _language; }            // "fr"; "XX" if unknown
  bool IsUserNew() const { return _isUserNew; }
  bool IsUserEligible() const { return _isUserEligible; }    // once lost, it is lost for good
  bool IsInternal() const { return _isInternal; }            // belongs to the studio
  bool IsUserReinstall() const { return _isUserReinstall; }  // false while nobody counts: total_installs.h
  const std::vector<ABTestUserGroup>& UserGroups() const { return _userGroups; }
  bool InitialDataServerRequestReceived() const { return DidReceiveDataFromServer(); }
  void SetUserEligible(bool isEligible);
  // The values of this device, its store's place, and whether it belongs to the studio.
  bool IsAbInformationAvailable() const { return !_storeCurrency.empty() && _isInternalSet; }

  // For testers: what the next request says, neither saved nor reported.
  void SetStoreLocation(const std::string& location) { _storeLocation = location; }
  void SetLanguage(const std::string& language) { _language = language; }
  void SetUserNew(bool isNew) { _isUserNew = isNew; }
  void SetInternal(bool isInternal) { _isInternal = isInternal; }
  void SetUserReinstall(bool isReinstall) { _isUserReinstall = isReinstall; }

  // The launch telemetry reports changes of the first moments itself, when it runs.
  bool LaunchTelemetryWasTriggered = false;
  bool DetailsUpdatedEventRequired() const { return _detailsUpdatedEventRequired; }

  void SetLocalValues();  // once, before it is loaded
  void ClearSavedData();  // counts from the next start on

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;
  void OnServerResponseError(DataServerRequest& request) override;

 private:
  template <class T>
  bool Take(const JsonFile& json, const char* key, T& value);
  bool TakeUserGroups(const JsonFile& json);
  void OnStaffDeviceChecked(Ref<IAuthenticationService> staff);
  void ReportGroup(const ABTestUserGroup& group);
  void ReadStoreLocation();
  void SaveFlags() const;
  void ReportValues() const;

  std::string _storeLocation = "XX", _language = "XX";
  bool _isUserNew = true, _isUserEligible = true, _isInternal = false, _isUserReinstall = false;
  std::string _storeCurrency;   // as the device told it last
  bool _isInternalSet = false;  // somebody has looked
  std::vector<ABTestUserGroup> _userGroups;
  std::string _existingGroupName;  // of an earlier run
  std::set<std::string> _affectedConfigs;
  bool _isExistingGroup = false, _detailsUpdatedEventRequired = false;
};
