#include "game/serialization/object_file.h"

#include "object/log.h"

void ObjectFileOperation::Await(Request<> request) { request.Completed().Add(this, &ObjectFileOperation::OnCompleted); }

void ObjectFileOperation::OnCompleted(Request<> request) {
  FileOutcome outcome = FileOutcome::Failed;
  try {
    if (request.State() == RequestState::Failed) std::rethrow_exception(request.Error());
    outcome = Take();
  } catch (...) {
    _error = std::current_exception();
    Log::Exception(_error);
  }
  End(outcome);
}

void ObjectFileOperation::End(FileOutcome outcome) {
  _outcome = outcome;
  Raise();
}
