#pragma once
// CloudSaving: keeps chosen values of the save manager the same here and on the family's account, so that they are
// there on its next device. Which ones: cloud_keys.h.
//
// The account server says who the family is, what the account has is read once, and from then on changes are sent
// together, every half minute. What counts is decided for each value by itself: a change of this device that the
// account has not confirmed, else what the account has. Until it is confirmed, a change is marked in the save manager
// (KEY + "IsSent" is false), and what is sent is always what stands there: nothing is lost, whenever the game ends.
#include "game/core/time/timer.h"
#include "game/persistence/cloud/cloud_configuration.h"
#include "game/persistence/cloud/cloud_request.h"
#include "game/persistence/saves/save_manager.h"

// Waits 5, 10, 15 ... 60 seconds, and then no more until the game starts anew.
class RetryTimer {
 public:
  RetryTimer(Object* owner, Handler<> again) : _timer(owner) {
    _timer.Completed.Add(owner, [again] { again(); });
  }
  bool Start();  // false: it has waited often enough
  void Stop() { _timer.Stop(); }
  bool IsWaiting() const { return _timer.IsStarted() && !_timer.IsCompleted(); }

 private:
  AutoTimer _timer;
  float _delay = 0;
};

class CloudSaving : public Object, public ICloudSaving {
 public:
  CloudSaving();
  bool Initialize();  // false: the game has no list of keys

  void Save(std::string_view key, int32_t, bool) override { OnSaved(key); }
  void Save(std::string_view key, float, bool) override { OnSaved(key); }
  void Save(std::string_view key, const std::string&, bool) override { OnSaved(key); }
  void WhenReadComplete(Handler<> handler) override;

  void ValidateUser(Handler<bool> completed) override;
  bool IsUserValidated() const { return _isUserValidated; }
  bool IsReading() const { return _tablesToRead > 0; }
  static bool IsReadComplete();  // in this run or an earlier one
  bool HasServer() const { return _configuration->Enabled && !_configuration->TargetUrl.empty(); }
  int WaitingCount() const;                                     // values that the account has yet to confirm
  int CurrentBatchCount() const { return _currentBatchCount; }  // values changed since something was sent last

  // For testers: whether the account's table has the family's id.
  void DoesIdExist(Handler<bool> completed, CloudRequest::Failed failed) const;
  // Sends again all that this device holds; or, with existing remote data, what the account has a value for.
  void ForceSyncLocalData(bool sendExistingLocalData, bool sendExistingRemoteData);

 private:
  // Values
  void SendAgain(TableKey& table, const AccountValues* account, bool onlyHeld);
  void OnSaved(std::string_view key);
  void RecallMatchedKeys();
  void SaveMatchedKeys() const;
  KeyValue* AddMatched(TableKey& table, std::string_view key);  // null: no pattern of the table matches it
  void Compare(KeyValue& entry);
  void SetWaiting(KeyValue& entry, bool isWaiting);
  void Merge(TableKey& table, const AccountValues& account);
  void Take(KeyValue& entry, const std::string& value);

  // Exchanges
  void OnConfigured();
  void OnReachabilityChanged(bool isReachable);
  void OnBatchTime();
  bool MayValidate() const;
  void Validate();
  void OnValidated(const std::string& id);
  void OnValidationFailed(const CloudRequestError& error);
  void AnswerValidation(bool isValidated);
  void ReadCloudData();
  void OnTableRead(size_t table, const AccountValues& account);
  void OnReadFailed(const CloudRequestError& error);
  void EndRead();
  void SendChangedValues();
  void OnUpdated(const TableKey& sent, const AccountValues& taken);
  void OnUpdateFailed(const CloudRequestError& error);
  void Report(const CloudRequestError& error, const char* location);

  Handle<CloudConfiguration> _configuration;
  std::vector<TableKey> _tables;
  Event<> _readComplete;
  Event<bool> _whenValidated;
  AutoTimer _batchTimer{this};
  RetryTimer _validationRetry{this, {this, &CloudSaving::Validate}};
  RetryTimer _readRetry{this, {this, &CloudSaving::ReadCloudData}};
  std::optional<CloudRequestError> _readError;
  size_t _tablesToRead = 0, _tablesToUpdate = 0;
  int _currentBatchCount = 0;
  bool _isConfigured = false, _isValidating = false, _isUserValidated = false, _isInternetReachable = false;
  bool _hasFailed = false;  // the last request: what has changed waits for the batch timer
};
