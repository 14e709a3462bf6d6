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

void DataServerRequest::RequestComplete() {
  if (!HasListener()) return Cancel();
  const std::vector<Callback> callbacks = Callbacks;
  for (const Callback& callback : callbacks) Guarded(callback.Owner(), [&] { callback(*this); });
}
