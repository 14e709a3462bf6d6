#pragma once
// ISerializer: objects to bytes and back, whatever the format.
//
//   MessagePackSerializer serializer;
//   Bytes bytes = serializer.ToBytes(design);
//   std::optional<ClothingDesignerItemData> design = serializer.FromBytes<ClothingDesignerItemData>(bytes);
//
//   ByteStream stream(bytes);                              // several values behind one another
//   while (!stream.AtEnd()) Add(serializer.ReadObject<ItemData>(stream));
//
// Reading throws a FormatError for damaged data. A serializer keeps nothing between calls; one serves everybody.
#include <memory>
#include <optional>
#include <stop_token>

#include "loop/request.h"
#include "object/bytes.h"
#include "object/type_description.h"

// Bytes with a position, where the next value is read or written.
class ByteStream {
 public:
  ByteStream() = default;
  explicit ByteStream(Bytes data) : _data(std::move(data)) {}

  size_t Position() const { return _position; }
  void Seek(size_t position);
  bool AtEnd() const { return _position == _data.size(); }
  ByteView Rest() const { return ByteView(_data).subspan(_position); }
  void Skip(size_t count) { Seek(_position + count); }
  void Write(ByteView data);  // over what stands there
  // Where these bytes come next, and the position is behind them then; -1, and at the end, if they don't.
  int64_t IndexOf(ByteView value);

  const Bytes& Data() const { return _data; }
  Bytes Take();  // leaves it empty

 private:
  Bytes _data;
  size_t _position = 0;
};

class ISerializer {
 public:
  virtual ~ISerializer() = default;

  // `graph` is a whole value of that type; null writes the format's null.
  virtual void Write(ByteStream& stream, const TypeInfo& type, const void* graph) const = 0;
  // Fills a new value of that type. False for the format's null: it stays as it was made.
  virtual bool Read(ByteStream& stream, const TypeInfo& type, void* graph) const = 0;

  template <class T>
  void WriteObject(ByteStream& stream, const T& graph) const {
    Write(stream, Types::Of<T>(), &graph);
  }
  template <class T>
  void WriteObject(ByteStream& stream, const std::optional<T>& graph) const {
    Write(stream, Types::Of<T>(), graph ? &*graph : nullptr);
  }
  template <class T>
  std::optional<T> ReadObject(ByteStream& stream) const {
    std::optional<T> graph(std::in_place);
    if (!Read(stream, Types::Of<T>(), &*graph)) graph.reset();
    return graph;
  }

  template <class T>
  Bytes ToBytes(const T& graph) const {
    ByteStream stream;
    WriteObject(stream, graph);
    return stream.Take();
  }
  template <class T>
  std::optional<T> FromBytes(ByteView bytes) const {  // what stands behind the value is ignored
    ByteStream stream(Bytes(bytes.begin(), bytes.end()));
    return ReadObject<T>(stream);
  }
};

// The same on a worker, which alone touches stream and graph until the request has ended. One that was stopped fails.
//
//   const auto stream = std::make_shared<ByteStream>(bytes);
//   const auto design = std::make_shared<ClothingDesignerItemData>();
//   const bool isThere = co_await s_serializer.ReadObjectAsync(stream, design);
class IAsyncSerializer {
 public:
  virtual ~IAsyncSerializer() = default;

  virtual Request<> WriteAsync(std::shared_ptr<ByteStream> stream, const TypeInfo& type,
                               std::shared_ptr<const void> graph, std::stop_token stop) const = 0;
  virtual Request<bool> ReadAsync(std::shared_ptr<ByteStream> stream, const TypeInfo& type, std::shared_ptr<void> graph,
                                  std::stop_token stop) const = 0;

  template <class T>
  Request<> WriteObjectAsync(std::shared_ptr<ByteStream> stream, std::shared_ptr<const T> graph,
                             std::stop_token stop = {}) const {
    static_assert(!std::is_base_of_v<Object, T>, "objects belong to the main thread");
    return WriteAsync(std::move(stream), Types::Of<T>(), std::move(graph), std::move(stop));
  }
  template <class T>
  Request<bool> ReadObjectAsync(std::shared_ptr<ByteStream> stream, std::shared_ptr<T> graph,
                                std::stop_token stop = {}) const {
    static_assert(!std::is_base_of_v<Object, T>, "objects belong to the main thread");
    return ReadAsync(std::move(stream), Types::Of<T>(), std::move(graph), std::move(stop));
  }
};

// The format of everything that the game saves as records.
class MessagePackSerializer : public ISerializer, public IAsyncSerializer {
 public:
  Request<> WriteAsync(std::shared_ptr<ByteStream> stream, const TypeInfo& type, std::shared_ptr<const void> graph,
                       std::stop_token stop) const override;
  Request<bool> ReadAsync(std::shared_ptr<ByteStream> stream, const TypeInfo& type, std::shared_ptr<void> graph,
                          std::stop_token stop) const override;
  void Write(ByteStream& stream, const TypeInfo& type, const void* graph) const override;
  bool Read(ByteStream& stream, const TypeInfo& type, void* graph) const override;
};
