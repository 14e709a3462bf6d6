/*
 * Records how a request ended and passes that to its callbacks.
 */
#include "game/persistence/data_server/data_server_request.h"

#include <algorithm>

#include "object/guard.h"

void DataServerRequest::SetError(DataServerRequestError type, std::string message) {
  _errorType = type;
  _errorMessage = std::move(message);
}

void DataServerRequest::Reset() {
  IsSent = _isCanceled = false;
  ProcessedJsonFile = nullptr;
  SetError(DataServerRequestError::Ok, {});
}

bool DataServerRequest::HasListener() const {
  return std::any_of(Callbacks.begin(), Callbacks.end(), [](const Callback& callback) { return bool(callback); });
}

bool DataServerRequest::RequestComplete() {
  if (!HasListener()) Cancel();
  bool isTaken = true;
  // The loop runs over a copy because a callback gets the request itself and may change its list.
  // One that fails does not keep the later ones from being called.
  for (const Callback& callback : std::vector(Callbacks))
    isTaken &= Guarded(callback.Owner(), [&] { callback(*this); });
  return isTaken;
}
