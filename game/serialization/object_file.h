#pragma once
// One record in a file of its own, without making a frame wait.
//
//   _load = std::make_unique<ObjectFileReadOperation<ProxyDescriptorList>>(s_serializer);
//   _load->Completed.Add(this, &Layer::OnLoaded);      // first: a missing file completes inside Execute
//   _load->Execute(path);
//
// One object serves one Execute, and may be dropped at any time, also by whoever hears Completed; what was to be
// written is written all the same. A write keeps the old file until the new one is whole: also for good, if the program
// ends before the next frame. One that is stopped before it has reported counts as failed.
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
  explicit ObjectFileOperation(const IAsyncSerializer& serializer) : Serializer(serializer) {}

  void Await(const Request<>& request);
  void End(FileOutcome outcome);
  // The request succeeded. Running: another one is awaited now. May throw.
  virtual FileOutcome Take() { return FileOutcome::Done; }
  virtual void Raise() = 0;  // the last thing that is done: the object may be gone behind it

  // Once the stream is whole. It goes on without the operation that began it.
  static Request<> WriteFile(const std::string& path, std::shared_ptr<ByteStream> stream, const Request<>& encoded,
                             std::stop_token stop);

  const IAsyncSerializer& Serializer;  // outlives this
  std::string Path;
  std::stop_token Stop;

 private:
  void OnCompleted(Request<> request);

  FileOutcome _outcome = FileOutcome::Running;
  std::exception_ptr _error;
};

template <class T>
class ObjectFileReadOperation final : public ObjectFileOperation {
 public:
  explicit ObjectFileReadOperation(const IAsyncSerializer& serializer) : ObjectFileOperation(serializer) {}

  Event<ObjectFileReadOperation&> Completed;
  // None until it is done, and for a missing or damaged file.
  const std::optional<T>& Result() const { return _result; }

  void Execute(const std::string& path, std::stop_token stop = {}) {
    if (!Files::Exists(path)) return End(FileOutcome::Missing);
    Path = path;
    Stop = std::move(stop);
    _bytes = Files::ReadAsync(path);
    Await(_bytes);
  }

 private:
  FileOutcome Take() override {
    if (_read.IsValid()) {
      if (_read.Result()) _result = std::move(*_graph);
      return FileOutcome::Done;
    }
    const std::optional<Bytes>& bytes = _bytes.Result();
    if (!bytes) return FileOutcome::Missing;  // deleted meanwhile
    _read = Serializer.ReadObjectAsync(std::make_shared<ByteStream>(*bytes), _graph, Stop);
    Await(_read);
    return FileOutcome::Running;
  }
  void Raise() override { Completed(*this); }

  Request<std::optional<Bytes>> _bytes;
  Request<bool> _read;
  std::shared_ptr<T> _graph = std::make_shared<T>();
  std::optional<T> _result;
};

template <class T>
class ObjectFileWriteOperation final : public ObjectFileOperation {
 public:
  explicit ObjectFileWriteOperation(const IAsyncSerializer& serializer) : ObjectFileOperation(serializer) {}

  Event<ObjectFileWriteOperation&> Completed;

  void Execute(const std::string& path, T data, std::stop_token stop = {}) {
    Path = path;
    Stop = std::move(stop);
    const auto stream = std::make_shared<ByteStream>();
    const Request<> encoded = Serializer.WriteObjectAsync(stream, std::make_shared<const T>(std::move(data)), Stop);
    Await(WriteFile(path, stream, encoded, Stop));
  }

 private:
  void Raise() override { Completed(*this); }
};
