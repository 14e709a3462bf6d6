/*
 * Collects what is known of the player and the device, lets the configuration server correct it,
 * and keeps the test groups that come back. SetLocalValues fills the values from the device, the
 * save file and the staff check. LoadFromJsonFile then lays the server's answer over them and
 * hands its groups to TakeUserGroups. What the device or the server changes is reported as user
 * properties, and the flags for new and eligible are also saved, so that they outlast the run.
 */
#include "game/telemetry/ab_testing/ab_test_configuration.h"

#include "data/text.h"
#include "device/app.h"
#include "device/host.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/core/services/format.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/system/authentication_service.h"
#include "game/serialization/json/typed_reads.h"
#include "game/telemetry/ab_testing/total_installs.h"
#include "game/telemetry/vantor_telemetry.h"
#include "loop/session.h"
#include "object/log.h"

std::function<int()> TotalInstalls;

namespace {
const SessionReset s_totalInstallsReset([] { TotalInstalls = nullptr; });

constexpr const char* IsNewKey = "ABTestIsUserNew";
constexpr const char* IsEligibleKey = "ABTestIsUserEligible";

std::string StoreCurrency() {
  const std::string currency = CurrencyCode(Host::Current().Device->Locale());
  return currency.empty() ? "XX" : currency;
}
}  // namespace

void ABTestConfiguration::SetLocalValues() {
  ReadStoreLocation();
  App::Paused.Add(this, [this](bool isPaused) {
    if (!isPaused) ReadStoreLocation();
  });
  const Ref<ILocalizationService> localization = CoreServices::Get<ILocalizationService>();
  if (localization && localization->GetLocale()) _language = localization->GetLocale().GetLanguage().GetTag();

  SaveManager& saves = SaveManager::Instance();
  saves.AddEncryptedKey(IsNewKey);
  saves.AddEncryptedKey(IsEligibleKey);
  const int installs = TotalInstalls ? TotalInstalls() : 0;
  // With 0 or 1 installs the user is new by default; with 2 it is a reinstall and not new. The
  // default counts just while nothing is saved, and SaveFlags writes it at once, so later starts
  // keep the first answer.
  _isUserReinstall = installs > 1;
  _isUserNew = saves.Load(IsNewKey, !_isUserReinstall);
  _isUserEligible = saves.Load(IsEligibleKey, true);
  SaveFlags();
  if (const Ref<IAuthenticationService> staff = CoreServices::Get<IAuthenticationService>()) {
    staff->Updated.Add(this, &ABTestConfiguration::OnStaffDeviceChecked);
    _isInternal |= staff->IsAuthenticated();
    // A yes is enough at once. A no leaves this false until Updated comes, and
    // IsAbInformationAvailable waits for that.
    _isInternalSet = staff->IsAuthenticated();
  }
  ReportValues();

  if (!ABTestUserGroup::HasExistingData()) return;
  _userGroups = {ABTestUserGroup::Load()};
  // The name is kept apart because TakeUserGroups clears the list before it can compare the new
  // groups with the old one.
  _existingGroupName = _userGroups[0].Name;
  ReportGroup(_userGroups[0]);
}

// What a server or a tester has said holds until the device says something else.
void ABTestConfiguration::ReadStoreLocation() {
  const std::string currency = StoreCurrency();
  // Compared with the device's last reading, not with _storeLocation: if the device said CAD and
  // the server USD, a resume that reads CAD again leaves USD standing. The first call gets
  // through, since _storeCurrency starts empty and StoreCurrency gives at least "XX".
  if (std::exchange(_storeCurrency, currency) == currency) return;
  _storeLocation = currency;
  ReportValues();
}

void ABTestConfiguration::OnStaffDeviceChecked(Ref<IAuthenticationService> staff) {
  _isInternal |= staff->IsAuthenticated();
  _isInternalSet = true;
  ReportValues();
}

void ABTestConfiguration::SetUserEligible(bool isEligible) {
  _isUserEligible = isEligible;
  SaveManager::Instance().Save(IsEligibleKey, isEligible);
  ReportValues();
}

void ABTestConfiguration::SaveFlags() const {
  SaveManager::Instance().Save(IsNewKey, _isUserNew);
  SaveManager::Instance().Save(IsEligibleKey, _isUserEligible);
}

void ABTestConfiguration::ReportValues() const {
  VantorTelemetry::SetUserProperties({{"ABTEST_STORE_LOCATION", _storeLocation},
                                      {"ABTEST_LANGUAGE", _language},
                                      {"ABTEST_IS_USER_NEW", Format("{0}", _isUserNew)},
                                      {"ABTEST_IS_USER_ELIGIBLE", Format("{0}", _isUserEligible)},
                                      {"ABTEST_IS_INTERNAL", Format("{0}", _isInternal)},
                                      {"ABTEST_IS_USER_REINSTALL", Format("{0}", _isUserReinstall)}});
}

void ABTestConfiguration::ReportGroup(const ABTestUserGroup& group) {
  VantorTelemetry::SetUserProperties({{"ABTEST_NAME", group.Name},
                                      {"ABTEST_VARIANT", group.Variant},
                                      {"ABTEST_AFFECTED_CONFIGS", group.ConfigsText()}});
}

// Whether the content changes the value.
template <class T>
bool ABTestConfiguration::Take(const JsonFile& json, const char* key, T& value) {
  const Value* given = json.Values().Find(key);
  if (!given) return false;
  // Text must be given as text: the type is checked before ConvertValue is asked, so a number for
  // "Language" is refused and logged.
  const bool isNoText = std::is_same_v<T, std::string> && !given->Get<std::string>();
  const std::optional<T> taken = isNoText ? std::nullopt : ConvertValue<T>(*given);
  if (!taken) Log::Error(Format("ABTest: \"{0}\" has a value that cannot be used", key), this);
  // Exchanged first, then compared with the former value, so an equal value counts as no change.
  // Without a usable one the value stays untouched.
  return taken && std::exchange(value, *taken) != *taken;
}

void ABTestConfiguration::LoadFromJsonFile(const JsonFile& json) {
  if (json.Values().empty()) return;
  // The steps below use |=, which runs its right side even when this is already true; with || a
  // first change would keep later values from being read.
  bool isChanged = false;
  if (json.GetStringValue("StoreLocation") != "XX") isChanged |= Take(json, "StoreLocation", _storeLocation);
  isChanged |= Take(json, "Language", _language);
  isChanged |= Take(json, "IsUserNew", _isUserNew);

  // The server can make a user ineligible or internal, and never takes that back.
  bool isEligible = true, isInternal = false;
  // Read into locals and not into the members: for a user who is already ineligible, an answer of
  // true leaves _isUserEligible false and counts as no change.
  Take(json, "IsUserEligible", isEligible);
  Take(json, "IsInternal", isInternal);
  if (!isEligible) isChanged |= std::exchange(_isUserEligible, false);
  if (isInternal) isChanged |= !std::exchange(_isInternal, true);
  SaveFlags();
  ReportValues();
  VantorTelemetry::SetUserProperty("ABTEST_DEVICE_LOCATION", DataServerClient::ClientCountryCode());

  isChanged |= TakeUserGroups(json);
  // Skipped once a group of the earlier run's name has been seen. Otherwise a change while in a
  // group is logged now, or just noted if the launch telemetry has not run yet.
  if (!_isExistingGroup && isChanged && !_userGroups.empty()) {
    if (LaunchTelemetryWasTriggered) {
      VantorTelemetry::LogEvent("ABTest_DetailsUpdated", {}, true);
    } else {
      _detailsUpdatedEventRequired = true;
    }
  }
  // For a returning user without a group, "N/A" replaces the values that ReportValues has sent
  // above.
  if (!_isUserNew && _userGroups.empty()) {
    TelemetryParameters none;
    for (const char* name : {"ABTEST_DEVICE_LOCATION", "ABTEST_IS_INTERNAL", "ABTEST_IS_USER_ELIGIBLE",
                             "ABTEST_IS_USER_NEW", "ABTEST_IS_USER_REINSTALL", "ABTEST_LANGUAGE", "ABTEST_NAME",
                             "ABTEST_STORE_LOCATION", "ABTEST_VARIANT", "ABTEST_AFFECTED_CONFIGS"})
      none[name] = "N/A";
    VantorTelemetry::SetUserProperties(none);
  }
}

// Whether they are the first ones.
bool ABTestConfiguration::TakeUserGroups(const JsonFile& json) {
  const Value* given = json.Values().Find("UserGroups");
  const ValueList* groups = given ? given->Get<ValueList>() : nullptr;
  if (!groups) return false;
  // Asked before the list is cleared. A group loaded from the save file counts as well, so
  // replacing it is not taken for a first joining.
  const bool hadNone = _userGroups.empty();
  _userGroups.clear();
  for (const Value& element : *groups) {
    const ValueMap* values = element.Get<ValueMap>();
    if (!values) continue;
    ABTestUserGroup group{GetValue(*values, "Name", ""), GetValue(*values, "Variant", ""), {}};
    for (const Value& name : GetValue<ValueList>(*values, "Configs"))
      if (name.Get<std::string>()) group.ConfigsAffected.push_back(*name.Get<std::string>());
    if (!group.IsComplete()) continue;
    group.Save();
    ReportGroup(group);
    TelemetryParameters locations;
    // A name that is already in the set is passed over, so each config is reported once, in upper
    // case: "Flow" gives "CONFIG_FLOW".
    for (const std::string& name : group.ConfigsAffected)
      if (_affectedConfigs.insert(Upper(name)).second)
        locations["CONFIG_" + Upper(name)] = LocationText(ConfigurationLocation::AbTest);
    if (!locations.empty()) VantorTelemetry::SetUserProperties(locations);
    _isExistingGroup |= !_existingGroupName.empty() && group.Name == _existingGroupName;
    _userGroups.push_back(std::move(group));
  }
  if (!hadNone || _userGroups.empty()) return false;
  if (!_isUserEligible) VantorTelemetry::LogEvent("ABTest_JoinedWhileNotEligible", {}, true);
  return true;
}

void ABTestConfiguration::OnServerResponseError(DataServerRequest& request) {
  FilterableConfiguration::OnServerResponseError(request);
  // An error before any data has come makes the user ineligible, and SetUserEligible saves that
  // for later starts too.
  if (!InitialDataServerRequestReceived()) SetUserEligible(false);
}

void ABTestConfiguration::ClearSavedData() {
  ABTestUserGroup::Remove();
  _userGroups.clear();
  SaveManager::Instance().Remove(IsNewKey);
  SaveManager::Instance().Remove(IsEligibleKey);
}
