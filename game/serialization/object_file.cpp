#include "game/serialization/object_file.h"

#include "object/log.h"

void ObjectFileOperation::Await(Request<> request, const std::string& path, std::stop_token stop) {
  _path = path;
  _stop = std::move(stop);
  request.Completed().Add(this, &ObjectFileOperation::OnCompleted);
}

void ObjectFileOperation::OnCompleted(Request<> request) {
  FileOutcome outcome = FileOutcome::Failed;
  try {
    if (request.State() == RequestState::Failed) std::rethrow_exception(request.Error());
    if (_stop.stop_requested()) throw InvalidOperationError("It was cancelled");  // the request does not tell
    outcome = Take();
  } catch (...) {
    _error = std::current_exception();
    Log::Write(LogKind::Exception, _path + ": " + ErrorText(_error));
  }
  End(outcome);
}

void ObjectFileOperation::End(FileOutcome outcome) {
  _outcome = outcome;
  Raise();
}
