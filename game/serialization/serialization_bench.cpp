#pragma GCC diagnostic ignored "-Wmismatched-new-delete"  // msgpack-cxx pairs them rightly, but far apart
#include <msgpack.hpp>

#include "data/message_pack.h"
#include "game/scene/proxies/proxy_generic_data.h"
#include "game/serialization/typeless.h"
#include "tools/bench/bench.h"

namespace {
constexpr const char* AssetId = "0123456789abcdef0123456789abcdef";
constexpr const char* Values[] = {"FillLevel",   "Colour",   "IsOpen", "Angle", "Count",
                                  "Temperature", "IsBroken", "Owner",  "Speed", "Charge"};

std::vector<ProxyGenericData> Props() {
  std::vector<ProxyGenericData> props(100);
  for (ProxyGenericData& prop : props) {
    prop.AssetReference = AssetRef<>(std::string(AssetId));
    prop.ID = SerializableGuid::NewGuid();
    prop.Name = "Mug";
    prop.Tags = {"DrinkingVessel", "Kitchen"};
    for (const char* name : Values) prop.Set(name, 0.5f);
  }
  return props;
}

using Packer = msgpack::packer<msgpack::sbuffer>;

template <class... T>
void PackFloats(Packer& out, T... parts) {
  out.pack_array(sizeof...(parts));
  (out.pack(float(parts)), ...);
}

void PackPlainly(Packer& out, const ProxyGenericData& prop, const std::string& type, const std::string& id) {
  out.pack(type);
  out.pack_map(15);
  out.pack("AssetReference"), out.pack_map(1), out.pack("AssetGUID"), out.pack(AssetId);
  out.pack("Bounds"), out.pack_array(2), PackFloats(out, 0, 0, 0), PackFloats(out, 1, 1, 1);
  out.pack("Children"), out.pack_array(0);
  out.pack("ID"), out.pack_map(2), out.pack("Value"), out.pack(id), out.pack("_hashCode"), out.pack(123456789);
  out.pack("IsAutonomous"), out.pack(prop.IsAutonomous);
  out.pack("IsPersistent"), out.pack(prop.IsPersistent);
  out.pack("IsSerializationForced"), out.pack(false);
  out.pack("Name"), out.pack(*prop.Name);
  out.pack("RootID"), out.pack_nil();
  out.pack("ParentTransformPath"), out.pack_nil();
  out.pack("Position"), PackFloats(out, prop.Position.x, prop.Position.y, prop.Position.z);
  out.pack("Rotation"), PackFloats(out, 0, 0, 0, 1);
  out.pack("Scale"), PackFloats(out, 1, 1, 1);
  out.pack("Tags"), out.pack(*prop.Tags);
  out.pack("Data"), out.pack_map(10);
  for (const char* name : Values) out.pack(name), out.pack(0.5f);
}
}  // namespace

BENCH("100 prop records with ten values each against msgpack-cxx") {
  const std::vector<ProxyGenericData> props = Props();
  const MessagePackSerializer serializer;
  const auto write = [&] {
    ByteStream stream;
    for (const ProxyGenericData& prop : props) WriteTypeless(serializer, stream, prop);
    KeepResult(stream);
  };
  const std::string type = TypeNames::Long(Types::Of<ProxyGenericData>()), id = props[0].ID->Value();
  bench.Microseconds(1000, write);
  bench.Ratio(1.5, write, [&] {
    msgpack::sbuffer buffer;
    Packer out(buffer);
    for (const ProxyGenericData& prop : props) PackPlainly(out, prop, type, id);
    KeepResult(buffer);
  });
}
