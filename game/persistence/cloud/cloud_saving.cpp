/*
 * Keeps chosen saved values the same on the device and on the family's account. Once the
 * configuration has arrived, the user is validated, then all tables are read and merged, and only
 * then do changes go out, in batches. Each entry carries the state that drives this: Value is what
 * the account is known to hold, and ForceSend says that a change awaits confirmation; a mark
 * beside the saved value keeps the latter across restarts. Flags in the save manager remember
 * whether a read has occurred or is due again. When a step fails, timers, the network's return or
 * the next changes resume it.
 */
#include "game/persistence/cloud/cloud_saving.h"

#include <algorithm>
#include <set>

#include "assets/assets.h"
#include "data/text.h"
#include "game/core/services/zezozeda.h"
#include "game/platform/network/internet_reachability.h"
#include "game/serialization/json/typed_reads.h"
#include "game/telemetry/vantor_telemetry.h"

namespace {
constexpr const char *Tag = "CloudSaving", *ReadHasOccurredKey = "CloudSaveReadHasOccurred",
                     *ForceSyncKey = "CloudSavingForceSyncRequested", *SendLocalKey = "SendLocalCloudDataOnLaunch",
                     *MatchedKeysKey = "com.vantor.saving.cloud.WildcardKeys",
                     *MayAskForIdKey = "com.vantor.saving.cloud.CloudSavingActive";
// The mark of "MusicEnabled" is saved as "MusicEnabledIsSent": 1 when confirmed, 0 while waiting,
// absent if the key was never settled.
constexpr std::string_view SentSuffix = "IsSent";

// The matched keys: "TABLE*KEY~KEY|TABLE*KEY".
constexpr char TableEnd = '|', NameEnd = TableKey::WildcardCharacter, KeyEnd = '~';
constexpr size_t MostKeys = 500;  // in a table, whatever an account may hold

SaveManager& Saves() { return SaveManager::Instance(); }
bool IsSet(const char* key) { return Saves().LoadLocal(key, 0) > 0; }
// The second flag asks for a read even where one counts as done; Compare sets both at once.
bool NeedsRead() { return !IsSet(ReadHasOccurredKey) || IsSet(ForceSyncKey); }
std::string SentKey(const KeyValue& entry) { return entry.KeyName + std::string(SentSuffix); }

// A value of another kind reads as the default.
template <class T>
std::optional<T> Held(const std::string& key, T oneDefault, T another) {
  // Asks twice with different defaults. A missing key answers 0 and then 1, so it is not held; a
  // saved 7 answers 7 both times. A single question could not tell a saved 0 from nothing.
  const T value = Saves().LoadLocal(key, oneDefault);
  return value == T(Saves().LoadLocal(key, another)) ? std::optional(value) : std::nullopt;
}

// What this device holds, whatever the overrides say; none if that is nothing.
std::optional<std::string> LocalValue(const KeyValue& entry) {
  if (entry.Type == KeyValueType::String) return Held<std::string>(entry.KeyName, "0", "1");
  if (entry.Type == KeyValueType::Float) {
    const auto number = Held<float>(entry.KeyName, 0, 1);
    return number ? std::optional(NumberText(*number)) : std::nullopt;
  }
  const auto number = Held<int32_t>(entry.KeyName, 0, 1);
  return number ? std::optional(std::to_string(*number)) : std::nullopt;
}

enum class Winner { Account, Device, Both };

// The one rule for all that travels. What a device does not hold, it never uploads.
Winner Decide(const std::optional<std::string>& account, const std::optional<std::string>& here, bool isChangedHere) {
  // With "5" on the account and "3" here, the device wins only if the value was changed here. With
  // nothing on the account it wins in any case. With nothing here the account wins, even if it has
  // nothing either.
  if (!here) return Winner::Account;
  if (account == here) return Winner::Both;
  return isChangedHere || !account ? Winner::Device : Winner::Account;
}

std::vector<std::string> Split(std::string_view text, char end) {
  std::vector<std::string> parts;
  // Empty parts are kept: "A||B" gives three parts, and an empty text gives one empty part. The
  // bound includes the text's size so that the part after a final separator is not lost.
  for (size_t start = 0; start <= text.size();) {
    const size_t next = std::min(text.find(end, start), text.size());
    parts.emplace_back(text.substr(start, next - start));
    start = next + 1;
  }
  return parts;
}

// What this service itself remembers is about one device only, however wide a pattern is.
bool IsOwn(std::string_view key) {
  // Without this, a pattern such as "*" would match the marks too, and each mark would get a mark
  // of its own: "AIsSent", "AIsSentIsSent" and so on.
  constexpr std::string_view keys[] = {ReadHasOccurredKey, ForceSyncKey, SendLocalKey, MatchedKeysKey, MayAskForIdKey};
  return key.ends_with(SentSuffix) || std::ranges::find(keys, key) != std::end(keys);
}

// Null for a key that the list of matched ones cannot name, and for this service's own.
const KeyValue* PatternOf(const TableKey& table, std::string_view key) {
  // A key with one of the three separators would be split in the wrong place when the list is read
  // back.
  const bool canBeListed = key.find_first_of(std::string{TableEnd, NameEnd, KeyEnd}) == key.npos;
  return canBeListed && !IsOwn(key) ? table.GetWildcardKeyValue(key) : nullptr;
}

// "Wall_COLOR" and "Wall_GUID" are one choice. They travel together, or the account would have one tablet's pattern in
// another one's colour.
std::string_view ChoiceOf(const KeyValue& entry) {
  // Only the last "_" counts: "Stage_A_COLOR" belongs to "Stage_A". Without any, the whole name is
  // the choice. The result points into the entry's name and must not outlive it.
  return std::string_view(entry.KeyName).substr(0, entry.KeyName.rfind('_'));
}

// For an answer that comes when the network has gone: it is asked for again once that is back.
CloudRequestError Unreachable() { return {"Unreachable Internet", HttpOutcome::ConnectionError, 0}; }
// The HTTP codes for a body, an address or headers that are too large. Reading again would meet
// the same limit, so EndRead does not retry them.
constexpr bool IsTooLarge(int64_t status) { return status == 413 || status == 414 || status == 431; }
constexpr bool IsServerError(int64_t status) { return status >= 500 && status < 600; }
}  // namespace

bool RetryTimer::Start() {
  constexpr float Step = 5, Longest = 60;
  // While a wait is running, another call neither restarts nor lengthens it. From a delay of 0,
  // the waits are 5, 10, 15 and so on up to 60; after that the answer is false, and the caller has
  // to do without a retry.
  if (IsWaiting()) return true;
  if (_delay >= Longest) return false;
  _delay += Step;
  _timer.SetDuration(_delay);
  _timer.Start();
  return true;
}

// ---- Start ----

CloudSaving::CloudSaving() : _configuration(DynamicConfiguration::Create<CloudConfiguration>()) {}

bool CloudSaving::Initialize() {
  const Handle<CloudKeys> keys = Packaged::Find<CloudKeys>(CloudKeys::Path);
  if (!keys) {
    Zezozeda::LogError(
        Tag, "Unable to locate the CloudKeys which should be in the resources folder: " + std::string(CloudKeys::Path));
    return false;
  }
  _tables = keys->Keys();
  for (const ICloudKey& key : keys->ICloudKeys()) Saves().AddCloudKey(key.KeyName, key.IsEncrypted);
  // Has to come before the loop below, so that keys matched in earlier sessions also get their
  // encryption and their mark.
  RecallMatchedKeys();
  for (TableKey& table : _tables)
    for (KeyValue& entry : table.SaveKeys) {
      if (entry.IsWildcard) continue;
      if (entry.IsEncrypted) Saves().AddEncryptedKey(entry.KeyName);
      // A key without a mark counts as confirmed here, or every key of a new device would be
      // waiting at once.
      entry.ForceSend = Saves().LoadLocal(SentKey(entry), 1) == 0;
      // What is here at the start stands in for the account's value, so only later changes count
      // as such. For a waiting key Value stays none, as the account's value is not known.
      if (!entry.ForceSend) entry.Value = LocalValue(entry);
    }
  VantorInternetReachability& internet = VantorInternetReachability::Instance();
  _isInternetReachable = internet.IsInternetReachable();
  internet.ReachabilityChanged.Add(this, &CloudSaving::OnReachabilityChanged);
  // At least 1, since the timer starts itself again each time and a duration of 0 would never let
  // it rest.
  _batchTimer.SetDuration(std::max(_configuration->BatchTime, 1.0f));
  _batchTimer.Completed.Add(this, &CloudSaving::OnBatchTime);
  _batchTimer.Start();
  // Registered before Load, so that the answer cannot be missed.
  _configuration->ServerResponseReceived.Add(this, &CloudSaving::OnConfigured);
  _configuration->Load();
  return true;
}

void CloudSaving::OnConfigured() {
  _configuration->ServerResponseReceived.Remove(this, &CloudSaving::OnConfigured);
  _isConfigured = true;
  CloudRequest::Logger().DisplayLogs = _configuration->DebugLogging;
  ValidateUser({});
}

void CloudSaving::OnReachabilityChanged(bool isReachable) {
  _isInternetReachable = isReachable;
  if (!isReachable) return;
  // Picks up at the first step that is still open: validation, then reading, then sending.
  if (!_isUserValidated) return ValidateUser({});
  if (NeedsRead()) return ReadCloudData();
  SendChangedValues();
}

void CloudSaving::OnBatchTime() {
  _batchTimer.Start();
  SendChangedValues();
}

void CloudSaving::WhenReadComplete(Handler<> handler) {
  if (IsSet(ReadHasOccurredKey)) return handler();
  _readComplete.Add(std::move(handler));
}

// ---- Who the family is ----

void CloudSaving::ValidateUser(Handler<bool> completed) {
  // Answers at once if the outcome is known or no request may be made. Otherwise the handler joins
  // those that wait for the one request.
  if (_isUserValidated || !MayValidate()) return completed(_isUserValidated);
  _whenValidated.Add(std::move(completed));
  Validate();
}

bool CloudSaving::MayValidate() const {
  // A device with no public id needs leave to ask for one. That flag is read with Load and not
  // LoadLocal, so the overrides have a say in it.
  return _isConfigured && _configuration->Enabled && !_configuration->TargetUrl.empty() &&
         !VantorUserData::Instance().PrivateId().empty() &&
         (!CloudUserData::Instance().PublicId().empty() || Saves().Load(MayAskForIdKey, false));
}

void CloudSaving::Validate() {
  _validationRetry.Stop();
  // One validation at a time. Later callers are already in _whenValidated and hear the same
  // answer.
  if (std::exchange(_isValidating, true)) return;
  CloudRequest::Validate(_configuration->TargetUrl, CloudUserData::Instance().PublicId(),
                         VantorUserData::Instance().PrivateId(), _configuration->AccountTable,
                         _configuration->DistributeNewIDs, {this, &CloudSaving::OnValidated},
                         {this, &CloudSaving::OnValidationFailed});
}

void CloudSaving::AnswerValidation(bool isValidated) {
  // Emptied before the call, so a handler that asks again joins a new list and not the one being
  // worked through.
  const Event<bool> asked = std::exchange(_whenValidated, {});
  asked(isValidated);
}

void CloudSaving::OnValidated(const std::string& id) {
  // The reply arrived, but the steps after it need the network, so this counts as a failure.
  if (!_isInternetReachable) return OnValidationFailed(Unreachable());
  _isValidating = false;
  _hasFailed = id.empty();  // it knows nobody, and gives no id: the next try comes with the next changes
  if (id.empty()) return AnswerValidation(false);
  _isUserValidated = true;
  if (id != CloudUserData::Instance().PublicId()) {  // new to this device, perhaps not to the family
    CloudUserData::Instance().SavePublicId(id);
    // Another id means another account, so an earlier read no longer counts and NeedsRead becomes
    // true.
    Saves().Save(ReadHasOccurredKey, false);
  }
  if (IsSet(ForceSyncKey)) VantorTelemetry::LogEvent("CloudSavingReadCancelled");
  if (NeedsRead()) ReadCloudData();
  AnswerValidation(true);
  // Does nothing if a read has just begun; EndRead sends once the values are merged.
  SendChangedValues();
}

void CloudSaving::OnValidationFailed(const CloudRequestError& error) {
  _isValidating = false;
  _hasFailed = true;
  if (IsTooLarge(error.ResponseCode))
    Zezozeda::LogError(Tag, "-CloudSaving- Validation user error. URI/Payload too long/large.");
  Report(error, "validation");
  // With a retry under way the callers go on waiting. They hear false if the network is gone, the
  // server has an error of its own, or the retry timer gives up. The order matters: Start is not
  // reached in the first two cases.
  if (!_isInternetReachable || error.ResponseCode >= 500 || !_validationRetry.Start()) AnswerValidation(false);
}

// A trouble of the server's own is to leave what is here as it is.
void CloudSaving::Report(const CloudRequestError& error, const char* location) {
  const bool isServerError = IsServerError(error.ResponseCode);
  // Tells the next Merge to prefer local values that were never confirmed, instead of overwriting
  // them.
  if (isServerError) Saves().Save(SendLocalKey, true);
  if (isServerError || IsTooLarge(error.ResponseCode))
    VantorTelemetry::LogEvent("CloudSavingHttpError",
                              {{"http_error_code", std::to_string(error.ResponseCode)}, {"location", location}});
}

// ---- What the account has ----

void CloudSaving::ReadCloudData() {
  _readRetry.Stop();
  if (IsReading()) return;
  // Set in full before the first request, as each answer, good or bad, takes one off in EndRead.
  _tablesToRead = _tables.size();
  _readError.reset();
  // The handler keeps the table's index, which holds because the list of tables is not changed
  // after Initialize.
  for (size_t i = 0; i < _tables.size(); ++i)
    CloudRequest::Read(_configuration->TargetUrl, CloudUserData::Instance().PublicId(), _tables[i].TableName,
                       {this, [this, i](const AccountValues& account) { OnTableRead(i, account); }},
                       {this, &CloudSaving::OnReadFailed});
}

void CloudSaving::OnTableRead(size_t table, const AccountValues& account) {
  if (!_isInternetReachable) return OnReadFailed(Unreachable());
  Merge(_tables[table], account);
  EndRead();
}

void CloudSaving::OnReadFailed(const CloudRequestError& error) {
  // One failed table makes the whole read count as failed, but the others are still merged as they
  // arrive. If several fail, the last error is the one reported.
  _readError = error;
  EndRead();
}

void CloudSaving::EndRead() {
  // Only the last answer goes further. Until then IsReading keeps changes from being sent.
  if (--_tablesToRead > 0) return;
  _hasFailed = _readError.has_value();
  if (_readError) {
    const int64_t status = _readError->ResponseCode;
    if (IsTooLarge(status))
      Zezozeda::LogError(Tag,
                         "-CloudSaving- Read error. URI/Payload too long/large. Error code: " + std::to_string(status));
    Report(*_readError, "read");
    // Status 0 or 404 is tried again by timer. 500 and 413 are not; they wait for another
    // occasion, such as the network's return.
    if (_isInternetReachable && status < 500 && !IsTooLarge(status)) _readRetry.Start();
    return;
  }
  const bool hasSecure = std::ranges::any_of(
      _tables, [](const TableKey& table) { return std::ranges::any_of(table.SaveKeys, &KeyValue::IsEncrypted); });
  if (hasSecure) Saves().Save();  // they stand in a file of their own, and the account is not asked again
  // Set before the waiting handlers run, so that they find the read complete. The two flags below
  // are cleared only here, after every table has been merged, so a failed read leaves them
  // standing.
  Saves().Save(ReadHasOccurredKey, true);
  for (const char* key : {ForceSyncKey, SendLocalKey}) Saves().Save(key, false);
  const Event<> waiting = std::exchange(_readComplete, {});
  waiting();
  SendChangedValues();
}

void CloudSaving::Merge(TableKey& table, const AccountValues& account) {
  bool hasMatched = false;
  // New keys are added first, so that the loop below treats them like all others. Patterns are
  // tried only for names the table does not have yet.
  for (const auto& [key, value] : account)
    if (table.SaveKeys.size() < MostKeys && !table.GetKeyValue(key)) hasMatched |= AddMatched(table, key) != nullptr;
  if (hasMatched) SaveMatchedKeys();
  const bool keepsLocal = IsSet(SendLocalKey);
  for (KeyValue& entry : table.SaveKeys) {
    if (entry.IsWildcard) continue;
    const auto found = account.find(entry.KeyName);
    // A value that does not fit the key's type is treated as if the account had none, so a value
    // held here wins and is sent.
    entry.Value = found == account.end() ? std::nullopt : CloudRequest::ToText(found->second, entry.Type);
    // The default of -1 tells a missing mark from a 0. It has to be read before SetWaiting, which
    // writes the mark.
    const bool wasNeverConfirmed = Saves().LoadLocal(SentKey(entry), -1) < 0;
    // With "5" on the account, "3" here and no mark, "5" is taken. If SendLocalKey is set, "3"
    // stays and waits to be sent.
    const Winner winner = Decide(entry.Value, LocalValue(entry), entry.ForceSend || (keepsLocal && wasNeverConfirmed));
    // The account also wins when neither side has a value, and then there is nothing to take.
    // Value is set before the save, so a Compare of this key finds both sides equal and does not
    // send it back.
    if (winner == Winner::Account && entry.Value) Take(entry, *entry.Value);
    SetWaiting(entry, winner == Winner::Device && entry.CanBeUploaded);
  }
}

void CloudSaving::Take(KeyValue& entry, const std::string& value) {
  // Needed before saving: a key that a pattern has just matched was not there when Initialize
  // announced the encrypted ones.
  if (entry.IsEncrypted) Saves().AddEncryptedKey(entry.KeyName);
  const Value text(value);
  // Saved as the key's own type, because LocalValue asks for that type and would not find a number
  // saved as text.
  if (entry.Type == KeyValueType::String)
    Saves().Save(entry.KeyName, value);
  else if (entry.Type == KeyValueType::Float)
    Saves().Save(entry.KeyName, ConvertValue<float>(text).value_or(0));
  else
    Saves().Save(entry.KeyName, ConvertValue<int32_t>(text).value_or(0));
}

// ---- What has changed here ----

void CloudSaving::OnSaved(std::string_view key) {
  for (TableKey& table : _tables) {
    KeyValue* entry = table.GetKeyValue(key);
    if (!entry && key.ends_with(SentSuffix)) continue;
    // A key that is saved for the first time may fit a pattern. The list is written at once, so
    // the next start knows the key too.
    if (!entry && (entry = AddMatched(table, key))) SaveMatchedKeys();
    if (entry && !entry->IsWildcard) Compare(*entry);
    return;  // the first table decides
  }
}

void CloudSaving::Compare(KeyValue& entry) {
  if (!entry.CanBeUploaded) return;
  // Compares with the account's value and not with the previous local one, so a change that is
  // undone stops waiting: with "1" on the account, going to "0" waits and going back to "1" does
  // not.
  const bool wasWaiting = entry.ForceSend, isWaiting = entry.Value != LocalValue(entry);
  SetWaiting(entry, isWaiting);
  // The rest is for a key that has just begun to wait; one that is changed again is already
  // counted.
  if (!isWaiting || wasWaiting) return;
  // The choice made here comes before the first read. It counts as done for IsReadComplete, while
  // ForceSyncKey still brings about a read after validation, in which waiting keys win over the
  // account.
  if (!_isUserValidated && entry.CancelRead && !IsSet(ReadHasOccurredKey))
    for (const char* flag : {ReadHasOccurredKey, ForceSyncKey}) Saves().Save(flag, true);
  // A full batch goes out early. After a failure it does not, or each further change would call a
  // server in trouble; the batch timer takes over.
  if (_currentBatchCount >= _configuration->BatchLimit && !_hasFailed) SendChangedValues();
}

void CloudSaving::SetWaiting(KeyValue& entry, bool isWaiting) {
  // Only a real change of state counts. The limit at 0 is needed because SendChangedValues resets
  // the count while its keys still wait: three confirmations would otherwise take it to -3 and
  // delay the next full batch.
  if (std::exchange(entry.ForceSend, isWaiting) != isWaiting)
    _currentBatchCount = std::max(0, _currentBatchCount + (isWaiting ? 1 : -1));
  Saves().Save(SentKey(entry), !isWaiting);
}

void CloudSaving::SendChangedValues() {
  if (!_isUserValidated) {
    // Without a validated user nothing can be sent, but a waiting change is a reason to try
    // validation again, unless a retry is already timed.
    const bool isAnythingWaiting = std::ranges::any_of(
        _tables, [](const TableKey& table) { return std::ranges::any_of(table.SaveKeys, &KeyValue::ForceSend); });
    if (isAnythingWaiting && !_validationRetry.IsWaiting()) ValidateUser({});
    return;
  }
  // One round at a time: a second one would send the same keys again before the first is
  // confirmed.
  if (IsReading() || _tablesToUpdate > 0 || !_isInternetReachable || !_configuration->Enabled) return;
  _currentBatchCount = 0;
  for (TableKey& table : _tables) {
    TableKey sent{.TableName = table.TableName, .SaveKeys = {}};
    // The first pass collects the choices with a change, the second sends all their parts. If only
    // "Wall_COLOR" has changed, "Wall_GUID" goes along.
    std::set<std::string_view> changed;
    for (const KeyValue& entry : table.SaveKeys)
      if (entry.ForceSend) changed.insert(ChoiceOf(entry));
    for (KeyValue& entry : table.SaveKeys) {
      if (entry.IsWildcard || !entry.CanBeUploaded || !changed.contains(ChoiceOf(entry))) continue;
      const std::optional<std::string> here = LocalValue(entry);
      if (!here) {  // removed by now
        SetWaiting(entry, false);
        continue;
      }
      entry.Value.reset();  // nobody knows until the answer is here
      sent.SaveKeys.push_back(entry);
      sent.SaveKeys.back().Value = here;
    }
    if (sent.SaveKeys.empty()) continue;
    // Counts only tables that really have a request; OnUpdated or OnUpdateFailed takes each off
    // again.
    ++_tablesToUpdate;
    // The handler keeps its own copy of what was sent, because the entries can change before the
    // answer comes.
    CloudRequest::Update(_configuration->TargetUrl, CloudUserData::Instance().PublicId(),
                         VantorUserData::Instance().PrivateId(), _configuration->AccountTable, sent,
                         {this, [this, sent](const AccountValues& taken) { OnUpdated(sent, taken); }},
                         {this, &CloudSaving::OnUpdateFailed});
  }
}

void CloudSaving::OnUpdated(const TableKey& sent, const AccountValues& taken) {
  --_tablesToUpdate;
  _hasFailed = false;
  const auto table = std::ranges::find(_tables, sent.TableName, &TableKey::TableName);
  for (const KeyValue& value : sent.SaveKeys) {
    KeyValue* entry = table->GetKeyValue(value.KeyName);
    // A key the server does not name is not confirmed and keeps the state it had, so a waiting one
    // goes with the next round.
    if (!entry || !taken.contains(value.KeyName)) continue;
    entry->Value = value.Value;
    // If "1" was sent and the value is "0" by now, the account is known to hold "1" and the key
    // waits again.
    SetWaiting(*entry, entry->Value != LocalValue(*entry));  // it may have changed again
  }
}

void CloudSaving::OnUpdateFailed(const CloudRequestError& error) {
  --_tablesToUpdate;
  // The keys keep their ForceSend, so the next batch sends them again with the values of that
  // time.
  _hasFailed = true;
  if (IsTooLarge(error.ResponseCode))
    Zezozeda::LogError(Tag, "-CloudSaving- Update error. URI/Payload too long/large.");
  Report(error, "update");
}

bool CloudSaving::IsReadComplete() { return IsSet(ReadHasOccurredKey); }

int CloudSaving::WaitingCount() const {
  size_t count = 0;
  for (const TableKey& table : _tables) count += size_t(std::ranges::count_if(table.SaveKeys, &KeyValue::ForceSend));
  return int(count);
}

void CloudSaving::DoesIdExist(Handler<bool> completed, CloudRequest::Failed failed) const {
  const std::string& id = CloudUserData::Instance().PublicId();
  // Without a server or an id there is nothing to look up, and the answer is no at once.
  if (!HasServer() || id.empty()) return completed(false);
  CloudRequest::DoesIdExist(_configuration->TargetUrl, id, _configuration->AccountTable, true, std::move(completed),
                            std::move(failed));
}

void CloudSaving::ForceSyncLocalData(bool sendExistingLocalData, bool sendExistingRemoteData) {
  for (size_t i = 0; i < _tables.size(); ++i) {
    // Choosing by what the account has needs a read, and so a validated user. Otherwise the keys
    // are marked from local knowledge alone.
    if (!sendExistingRemoteData || !_isUserValidated) {
      SendAgain(_tables[i], nullptr, sendExistingLocalData);
      continue;
    }
    // The read answers after this method has returned, so each answer has to start the sending
    // itself. A failed read passes null, which makes SendAgain fall back to the local rule.
    const auto send = [this, i, sendExistingLocalData](const AccountValues* account) {
      SendAgain(_tables[i], account, sendExistingLocalData);
      SendChangedValues();
    };
    CloudRequest::Read(
        _configuration->TargetUrl, CloudUserData::Instance().PublicId(), _tables[i].TableName,
        {this, [send](const AccountValues& account) { send(&account); }},
        {this, [send](const CloudRequestError& error) {
           Zezozeda::LogError(
               Tag,
               "-CloudSaving- An error has occurred when reading data from table: " + error.TableKeyUsed.TableName +
                   " during the force sync process. Syncing all local data. Error: " + error.ErrorMessage);
           send(nullptr);
         }});
  }
  // For the tables that were marked above without a read.
  SendChangedValues();
}

void CloudSaving::SendAgain(TableKey& table, const AccountValues* account, bool onlyHeld) {
  for (KeyValue& entry : table.SaveKeys) {
    if (entry.IsWildcard || !entry.CanBeUploaded) continue;
    // With an account, the keys it has are marked. Without one it is every key, or only those held
    // here if onlyHeld is set. A marked key that has no value here is released again by
    // SendChangedValues.
    if (account ? account->contains(entry.KeyName) : !onlyHeld || LocalValue(entry)) SetWaiting(entry, true);
  }
}

// ---- Keys that a pattern has matched ----

KeyValue* CloudSaving::AddMatched(TableKey& table, std::string_view key) {
  const KeyValue* pattern = PatternOf(table, key);
  if (!pattern || table.SaveKeys.size() >= MostKeys) return nullptr;
  // A copy is needed, since the pattern lies in the same vector that grows below. Type, encryption
  // and CancelRead come from the pattern.
  KeyValue entry = *pattern;
  entry.KeyName = key;
  entry.IsWildcard = false;
  entry.CanBeUploaded = true;
  // This may move the entries, so pointers and references into SaveKeys taken earlier are no
  // longer good.
  return &table.SaveKeys.emplace_back(std::move(entry));
}

void CloudSaving::RecallMatchedKeys() {
  // "House*A_StageMusic~B_StageMusic" gives the table "House" and two keys. An empty list gives
  // one part without a "*", which is skipped.
  for (const std::string& text : Split(Saves().LoadLocal(MatchedKeysKey, ""), TableEnd)) {
    const std::vector<std::string> parts = Split(text, NameEnd);
    if (parts.size() != 2) continue;
    const auto table = std::ranges::find(_tables, parts[0], &TableKey::TableName);
    // Tables that are gone from the data are passed over. Keys that no longer fit a pattern are
    // dropped by AddMatched.
    if (table == _tables.end()) continue;
    for (const std::string& key : Split(parts[1], KeyEnd))
      if (!table->GetKeyValue(key)) AddMatched(*table, key);
  }
}

void CloudSaving::SaveMatchedKeys() const {
  // The list is built anew from all tables each time, so what RecallMatchedKeys has dropped
  // disappears from it at the next write.
  std::string list;
  for (const TableKey& table : _tables) {
    std::string keys;
    for (const KeyValue& entry : table.SaveKeys)
      if (!entry.IsWildcard && PatternOf(table, entry.KeyName))
        keys += (keys.empty() ? std::string() : std::string(1, KeyEnd)) + entry.KeyName;
    if (keys.empty()) continue;
    if (!list.empty()) list += TableEnd;
    list += table.TableName + NameEnd + keys;
  }
  Saves().Save(MatchedKeysKey, list);
}
