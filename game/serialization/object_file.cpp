#include "game/serialization/object_file.h"

#include "object/everybody.h"
#include "object/log.h"

Request<> ObjectFileOperation::WriteFile(const std::string& path, std::shared_ptr<ByteStream> stream,
                                         const Request<>& encoded, std::stop_token stop) {
  const Promise<> done;
  const auto answer = [done](const Request<>& ended) {
    ended.State() == RequestState::Failed ? done.Fail(ended.Error()) : done.Succeed();
  };
  encoded.Completed().Add(&Everybody(), [=](const Request<>& ended) {
    if (ended.State() == RequestState::Failed) return answer(ended);
    Files::WriteAsync(path, stream->Take(), stop).Completed().Add(&Everybody(), answer);
  });
  return done.Get();
}

void ObjectFileOperation::Await(const Request<>& request) {
  request.Completed().Add(this, &ObjectFileOperation::OnCompleted);
}

void ObjectFileOperation::OnCompleted(Request<> request) {
  FileOutcome outcome = FileOutcome::Failed;
  try {
    if (request.State() == RequestState::Failed) std::rethrow_exception(request.Error());
    if (Stop.stop_requested()) throw InvalidOperationError("It was cancelled");  // the request does not tell
    outcome = Take();
  } catch (...) {
    _error = std::current_exception();
    Log::Write(LogKind::Exception, Path + ": " + ErrorText(_error));
  }
  if (outcome != FileOutcome::Running) End(outcome);
}

void ObjectFileOperation::End(FileOutcome outcome) {
  _outcome = outcome;
  Raise();
}
