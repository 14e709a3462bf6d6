#include "assets/asset.h"
#include "game/serialization/json/json_serializer.h"
#include "object/type.h"

// Serializers as assets, so that data can name one.
template <class T>
class SerializerAsset : public Asset, public ISerializer {
 public:
  void Write(ByteStream& stream, const TypeInfo& type, const void* graph) const override {
    _serializer.Write(stream, type, graph);
  }
  bool Read(ByteStream& stream, const TypeInfo& type, void* graph) const override {
    return _serializer.Read(stream, type, graph);
  }

 private:
  T _serializer;
};

class MessagePackSerializerAsset : public SerializerAsset<MessagePackSerializer> {};
class JsonSerializerAsset : public SerializerAsset<JsonSerializer> {};

TYPE(MessagePackSerializerAsset, "Vantor.Serialization.MessagePackSerializerAsset") { type.Base<Asset>(); }
TYPE(JsonSerializerAsset, "Vantor.Serialization.JsonSerializerAsset") { type.Base<Asset>(); }
