#pragma once
// One record in a file of its own, without making a frame wait.
//
//   _load = std::make_unique<ObjectFileReadOperation<ProxyDescriptorList>>(s_serializer);
//   _load->Completed.Add(this, &Layer::OnLoaded);      // first: a missing file completes inside Execute
//   _load->Execute(path);
//
// One object serves one Execute, and may be dropped at any time, also by whoever hears Completed; what was to be
// written is written all the same. A write keeps the old file until the new one is whole. One that is stopped
// before it has reported counts as failed.
#include <exception>
#include <optional>
#include <stop_token>
#include <string>

#include "data/files.h"
#include "game/serialization/serializer.h"

enum class FileOutcome { Running, Done, Missing, Failed };

class ObjectFileOperation : public Object {
 public:
  FileOutcome Outcome() const { return _outcome; }
  std::exception_ptr Error() const { return _error; }  // why it failed; the log has it too

 protected:
  explicit ObjectFileOperation(const ISerializer& serializer) : Serializer(serializer) {}

  void Await(Request<> request, const std::string& path, std::stop_token stop);
  void End(FileOutcome outcome);
  virtual FileOutcome Take() { return FileOutcome::Done; }  // the request succeeded; may throw
  virtual void Raise() = 0;  // the last thing that is done: the object may be gone behind it

  const ISerializer& Serializer;  // outlives this

 private:
  void OnCompleted(Request<> request);

  std::string _path;
  std::stop_token _stop;
  FileOutcome _outcome = FileOutcome::Running;
  std::exception_ptr _error;
};

template <class T>
class ObjectFileReadOperation final : public ObjectFileOperation {
 public:
  explicit ObjectFileReadOperation(const ISerializer& serializer) : ObjectFileOperation(serializer) {}

  Event<ObjectFileReadOperation&> Completed;
  // None until it is done, and for a missing or damaged file.
  const std::optional<T>& Result() const { return _result; }

  void Execute(const std::string& path, std::stop_token stop = {}) {
    if (!Files::Exists(path)) return End(FileOutcome::Missing);
    _bytes = Files::ReadAsync(path);
    Await(_bytes, path, std::move(stop));
  }

 private:
  FileOutcome Take() override {
    const std::optional<Bytes>& bytes = _bytes.Result();
    if (!bytes) return FileOutcome::Missing;  // deleted meanwhile
    _result = Serializer.FromBytes<T>(*bytes);
    return FileOutcome::Done;
  }
  void Raise() override { Completed(*this); }

  Request<std::optional<Bytes>> _bytes;
  std::optional<T> _result;
};

template <class T>
class ObjectFileWriteOperation final : public ObjectFileOperation {
 public:
  explicit ObjectFileWriteOperation(const ISerializer& serializer) : ObjectFileOperation(serializer) {}

  Event<ObjectFileWriteOperation&> Completed;

  // `data` is encoded inside the call.
  void Execute(const std::string& path, const T& data, std::stop_token stop = {}) {
    Request<> written;
    try {
      written = Files::WriteAsync(path, Serializer.ToBytes(data), stop);
    } catch (...) {
      const Promise<> failure;
      written = failure.Get();
      failure.Fail(std::current_exception());
    }
    Await(written, path, std::move(stop));
  }

 private:
  void Raise() override { Completed(*this); }
};
