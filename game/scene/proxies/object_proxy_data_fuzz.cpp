#include "data/crypto.h"
#include "data/fuzz_fixture.h"
#include "game/scene/proxies/proxy_generic_data.h"
#include "object/log.h"

namespace {
// A tray with a cup on it that holds a spoon.
FuzzSeeds SampleThings() {
  const auto make = [](const char* name, std::shared_ptr<ObjectProxyData> child) {
    const auto thing = std::make_shared<ProxyGenericData>();
    thing->Name = name;
    thing->ID = SerializableGuid(GuidOfPath(name));
    thing->AssetReference = AssetRef<>(GuidOfPath("content"));
    if (child) {
      thing->Children->push_back({child->ID, thing->AssetReference});
      thing->ChildrenData.push_back(child);
    }
    return thing;
  };
  return {ObjectProxyData::Serialize(*make("Tray", make("Cup", make("Spoon", nullptr))))};
}

void ReadThings(ByteView data) {
  Log::Print = Log::Printing::Nothing;
  const auto thing = ObjectProxyData::Deserialize(data);
  if (!thing) return;
  ObjectProxyData::RemoveInvalidChildren(*thing);
  ObjectProxyData::Deserialize(ObjectProxyData::Serialize(*thing));
}

const FuzzSubject s_things({.Name = "Things", .Read = ReadThings, .Seeds = SampleThings});
}  // namespace
