#include "data/files.h"
#include "data/fuzz_fixture.h"
#include "game/scene/proxies/object_proxy_data.h"
#include "game/serialization/records.h"
#include "game/serialization/serializer.h"
#include "game/serialization/typeless.h"

namespace {
// Every kind of record behind its type's name.
FuzzSeeds SampleRecords() {
  FuzzSeeds samples;
  const std::string folder = "tests/fixtures/records/";
  for (const std::string& file : Files::List(folder)) {
    const TypeInfo* type = file.ends_with(".bytes") ? Types::Find(file.substr(0, file.size() - 6)) : nullptr;
    if (!type) continue;
    ByteStream stream;
    MessagePackSerializer().WriteObject(stream, TypeNames::Long(*type));
    stream.Write(*Files::Read(folder + file));
    samples.push_back(stream.Take());
  }
  return samples;
}

void ReadRecords(ByteView data) {
  ByteStream stream(Bytes(data.begin(), data.end()));
  while (!stream.AtEnd()) ReadTypeless<ObjectProxyData>(MessagePackSerializer(), stream);
}

const FuzzSubject s_records({.Name = "Records", .Read = ReadRecords, .Seeds = SampleRecords});
}  // namespace
