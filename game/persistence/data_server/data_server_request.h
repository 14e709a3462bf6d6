#pragma once
// A question for the content of one configuration key, and how it ended.
#include <string>
#include <vector>

#include "game/serialization/json/json_file.h"
#include "object/event.h"

enum class DataServerRequestError {
  Unknown = -1,  // no answer in time
  Ok = 0,
  NoInternet = 1,
  Duplicate = 2,  // somebody else has asked for the same key and still waits
  Invalid = 3,    // the server has nothing for this key
  ServerError = 4,
  VerificationError = 5  // the content is not signed by the server
};

class DataServerRequest {
 public:
  using Callback = Handler<DataServerRequest&>;
  explicit DataServerRequest(std::string key, Callback callback = {}) : Key(std::move(key)) {
    if (callback) Callbacks.push_back(std::move(callback));
  }

  const std::string Key;
  std::vector<Callback> Callbacks;  // may be called several times: after each failure, and with the content
  bool WriteToDisk = false;         // keeps the content for later runs
  Handle<JsonFile> Cached;          // a verified copy from an earlier run, which the server may declare still right

  // The outcome. Without an error there may still be no content.
  Handle<JsonFile> ProcessedJsonFile;  // maybe without values; shared: copy it before changing anything
  const std::string& ErrorMessage() const { return _errorMessage; }
  DataServerRequestError ErrorType() const { return _errorType; }
  bool DidError() const { return _errorType != DataServerRequestError::Ok; }
  bool HasContent() const { return !DidError() && ProcessedJsonFile; }

  void SetError(DataServerRequestError type, std::string message);
  bool RequestComplete();  // tells those who asked; nobody there cancels it. False if one of them failed
  void Reset();            // as if it had never been sent
  void Cancel() { _isCanceled = true; }
  bool IsCanceled() const { return _isCanceled; }
  bool HasListener() const;

  bool IsSent = false;

 private:
  std::string _errorMessage;
  DataServerRequestError _errorType = DataServerRequestError::Ok;
  bool _isCanceled = false;
};
