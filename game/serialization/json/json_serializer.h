#pragma once
// JsonSerializer: described records as JSON.
//
//   const JsonSerializer serializer;
//   auto recipes = serializer.FromBytes<ConfigurationSurrogate>(AsBytes(file.ToJson()));
//
// Members stand under their own names; a key that the record has no member for is ignored. It writes "$id" and "$type"
// in front of each object's members and reads them, and "$ref" and "$values", where they stand; plain JSON does
// without. Main thread only.
#include "game/serialization/serializer.h"

struct JsonSettings {
  bool HasTypeNames = true;
  bool HasReferences = true;  // an "$id" for every object and list
  bool IsIndented = true;
};

class JsonSerializer : public ISerializer {
 public:
  JsonSerializer() = default;
  explicit JsonSerializer(const JsonSettings& settings) : _settings(settings) {}

  void Write(ByteStream& stream, const TypeInfo& type, const void* graph) const override;
  // Takes the rest of the stream, whatever stands behind the first value.
  bool Read(ByteStream& stream, const TypeInfo& type, void* graph) const override;

 private:
  JsonSettings _settings;
};
