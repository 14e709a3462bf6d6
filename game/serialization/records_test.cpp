#include <gtest/gtest.h>

#pragma GCC diagnostic ignored "-Wmismatched-new-delete"  // msgpack-cxx pairs them rightly, but far apart
#include <filesystem>
#include <msgpack.hpp>

#include "animation/curve.h"
#include "data/files.h"
#include "data/json.h"
#include "data/message_pack.h"
#include "game/characters/character_proxy_data.h"
#include "game/scene/tags/tag.h"
#include "game/serialization/records.h"
#include "game/serialization/serializable_type.h"
#include "game/serialization/typeless.h"
#include "render/gradient.h"

namespace {
const MessagePackSerializer s_serializer;

// The record that is read from the bytes, written again.
Bytes ReadAndWrite(const TypeInfo& type, ByteView bytes) {
  ByteStream in(Bytes(bytes.begin(), bytes.end())), out;
  const std::shared_ptr<void> record = type.Kind()->Make();
  s_serializer.Write(out, type, s_serializer.Read(in, type, record.get()) ? record.get() : nullptr);
  EXPECT_TRUE(in.AtEnd());
  return out.Take();
}

struct Fixture {
  std::string Name;
  const TypeInfo* Type = nullptr;
  Bytes Data;
};

std::vector<Fixture> Fixtures() {
  std::vector<Fixture> fixtures;
  for (const std::string& file : Files::List("tests/fixtures/records")) {
    if (!file.ends_with(".bytes")) continue;
    Fixture& added = fixtures.emplace_back();
    added.Name = file.substr(0, file.size() - 6);
    added.Data = *Files::Read("tests/fixtures/records/" + file);
    added.Type = Types::Find(added.Name);
  }
  return fixtures;
}

// A record as JSON, in MessagePack.
Bytes Packed(std::string_view json) {
  PackWriter out;
  out.Untyped(ParseJson(json));
  return out.Take();
}
std::string Unpacked(const Bytes& bytes) { return WriteJson(PackReader(bytes).Untyped()); }
}  // namespace

TEST(Records, KeepTheBytesOfEveryKind) {
  const std::vector<Fixture> fixtures = Fixtures();
  EXPECT_EQ(fixtures.size(), 27u);
  for (const Fixture& fixture : fixtures) {
    SCOPED_TRACE(fixture.Name);
    ASSERT_TRUE(fixture.Type);
    const Bytes written = ReadAndWrite(*fixture.Type, fixture.Data);
    EXPECT_EQ(written, fixture.Data);

    size_t end = 0;  // a decoder that is none of ours sees one map with the described members as keys
    const auto* text = reinterpret_cast<const char*>(written.data());
    const msgpack::object_handle decoded = msgpack::unpack(text, written.size(), end);
    EXPECT_EQ(end, written.size());
    ASSERT_EQ(decoded->type, msgpack::type::MAP);
    const msgpack::object_map& map = decoded->via.map;
    ASSERT_EQ(map.size, fixture.Type->Fields().size());
    for (uint32_t i = 0; i < map.size; ++i) EXPECT_EQ(map.ptr[i].key.as<std::string>(), fixture.Type->Fields()[i].Name);
  }
}

namespace {
enum class Mood { Calm = 0, Merry = 300 };

std::string Hex(const Bytes& bytes) {
  std::string text;
  for (const uint8_t byte : bytes) {
    for (const int half : {byte >> 4, byte & 15}) text += "0123456789abcdef"[half];
  }
  return text;
}

// What a decoder that is none of ours makes of the value; and it comes back as it was.
template <class T>
std::string Foreign(const T& value) {
  const Bytes bytes = s_serializer.ToBytes(value);
  const std::optional<T> again = s_serializer.FromBytes<T>(bytes);
  EXPECT_EQ(s_serializer.ToBytes(again.value()), bytes);
  std::ostringstream text;
  text << msgpack::unpack(reinterpret_cast<const char*>(bytes.data()), bytes.size()).get();
  return text.str();
}
}  // namespace

TEST(Records, HoldValuesOfEveryPlainKind) {
  EXPECT_EQ(Foreign(Color{0.25f, 0.5f, 1, 0}), "[0.25,0.5,1,0]");
  EXPECT_EQ(Hex(s_serializer.ToBytes(Color{1, 0, 0, 1})), "94ca3f800000ca00000000ca00000000ca3f800000");
  EXPECT_EQ(Hex(s_serializer.ToBytes(0.5)), "cb3fe0000000000000");
  EXPECT_EQ(Hex(s_serializer.ToBytes(Bytes{1, 2})), "c4020102");
  EXPECT_EQ(Hex(s_serializer.ToBytes(int64_t(5))), "05");
  EXPECT_EQ(Hex(s_serializer.ToBytes(uint16_t(200))), "ccc8");
  EXPECT_EQ(Foreign(std::numeric_limits<uint64_t>::max()), "18446744073709551615");
  EXPECT_EQ(Foreign(std::numeric_limits<int64_t>::min()), "-9223372036854775808");
  EXPECT_THROW(s_serializer.FromBytes<int8_t>(s_serializer.ToBytes(200)), FormatError);
  EXPECT_THROW(s_serializer.FromBytes<uint64_t>(s_serializer.ToBytes(-1)), FormatError);
  EXPECT_EQ(Foreign(Vec2(1, 2)), "[1,2]");
  EXPECT_EQ(Foreign(Int2(-1, 300)), "[-1,300]");
  EXPECT_EQ(Foreign(Rect{1, 2, 3, 4}), "[1,2,3,4]");
  EXPECT_EQ(Foreign(Curve{{{0, 1, 2, 3}}}), "[[0,1,2,3]]");
  EXPECT_EQ(Foreign(Gradient{{{0.5f, {1, 0, 0, 1}}}, {{0, 1}}}), "[[[[1,0,0,1],0.5]],[[1,0]]]");
  EXPECT_EQ(Foreign(Mood::Merry), "300");
  EXPECT_EQ(Foreign(std::vector<Mood>{Mood::Calm, Mood::Merry}), "[0,300]");
  EXPECT_EQ(Foreign(std::vector<std::optional<int>>{5, std::nullopt}), "[5,null]");
  EXPECT_EQ(Foreign(std::map<std::string, std::vector<Vec2>>{{"a", {{1, 2}}}, {"b", {}}}), R"({"a":[[1,2]],"b":[]})");
  EXPECT_THROW(s_serializer.ToBytes(std::vector<Ref<Object>>(1)), NotSupportedError);
}

TEST(Records, EndInAnErrorWhereverTheyAreCut) {
  for (const Fixture& fixture : Fixtures()) {
    for (size_t length = 0; length < fixture.Data.size(); ++length) {
      const ByteView cut = ByteView(fixture.Data).first(length);
      EXPECT_THROW(ReadAndWrite(*fixture.Type, cut), FormatError) << fixture.Name << " after " << length;
    }
  }
}

// Files of other versions have other members; damaged ones have anything.
TEST(Records, ReadWhatOtherFilesHold) {
  constexpr const char* Proxy =
      R"("Children":[],"ID":null,"IsAutonomous":false,"IsPersistent":true,"IsSerializationForced":false,"Name":null,)"
      R"("RootID":null,"ParentTransformPath":null,"Position":[0.0,0.0,0.0],"Rotation":[0.0,0.0,0.0,1.0],)"
      R"("Scale":[1.0,1.0,1.0],"Tags":)";
  const std::string fresh = R"({"AssetReference":null,"Bounds":[[0.0,0.0,0.0],[1.0,1.0,1.0]],)" + std::string(Proxy);
  const std::string flat = R"({"AssetReference":null,"Bounds":[[0.0,2.0,0.0],[0.0,0.0,0.0]],)" + std::string(Proxy);
  const std::string nil = "nil where a value record is expected";
  const struct {
    const char *Type, *Input;
    std::string Output;  // or the start of the error's text
  } cases[] = {
      {"ObjectProxyData", "{}", fresh + "[]}"},
      {"ObjectProxyData", R"({"Tags":null,"id":{"a":[{}]}})", fresh + "null}"},
      {"ObjectProxyData", R"({"Bounds":[[0,2,0,9]],"Tags":["a",null]})", flat + R"(["a",""]})"},
      {"ObjectProxyData", R"({"Position":null})", nil},
      {"ObjectProxyData", R"({"Children":[null]})", nil},
      {"ObjectProxyData", R"({"IsPersistent":1})", "Unexpected msgpack code"},
      {"ObjectProxyData", "null", "null"},
      {"ProxyDescriptor", "null", nil},
      {"ProxyDescriptor", R"({"PrefabReference":{"GUID":1}})", R"({"ID":null,"PrefabReference":{"AssetGUID":null}})"},
      {"ProxyGenericData", R"({"Tags":null})", fresh + R"(null,"Data":{}})"},
      {"ItemData", R"({"TrayOrder":1,"Quantity":70000,"ID":"a"})",
       R"({"ID":"a","InstanceID":null,"IsNew":false,"Quantity":70000})"},
      {"ItemData", R"({"":1})", "Not Supported Length"},
      {"ItemData", R"({"Quantity":3000000000})", "The number is too large"},
      {"ItemPack", R"({"Items":{}})", R"({"ID":null,"Items":{}})"},
      {"ItemPack", R"({"Items":{"Pan":1,"Mug":2}})", R"({"ID":null,"Items":{"Pan":1,"Mug":2}})"},
      {"SerializableGuid", R"({"Value":"{01234567-89AB-CDEF-0123-456789ABCDEF}"})",
       R"({"Value":"01234567-89ab-cdef-0123-456789abcdef","_hashCode":1145324612})"},
      {"SerializableGuid", R"({"Value":"lamp"})", "\"lamp\" is no GUID"},
      {"SerializableGuid", R"({"_hashCode":1})", "Not a valid value (value)"},
      {"Combination", R"({"Input":[{}]})", "Not a valid value (value)"},
      {"Combination", R"({"Output":null})", R"({"Input":[],"Output":null})"},
      {"CustomizationSet", R"({"CustomizationGuids":[null,{"AssetGuid":""},{"AssetGuid":"a"}]})",
       R"({"CustomizationGuids":[{"AssetGuid":"a","CustomData":null,"ItemID":null}]})"},
      {"CustomizationSet", R"({"CustomizationGuids":null})", R"({"CustomizationGuids":[]})"},
  };
  for (const auto& [type, input, output] : cases) {
    SCOPED_TRACE(std::string(type) + " " + input);
    try {
      EXPECT_EQ(Unpacked(ReadAndWrite(*Types::Find(type), Packed(input))), output);
    } catch (const Error& error) {
      EXPECT_EQ(std::string_view(error.what()).substr(0, output.size()), output);
    }
  }
}

TEST(Records, TakeTheLastOfTwoEqualKeys) {
  PackWriter out;
  out.Map(2);
  out.Text("Name"), out.Text("Mug");
  out.Text("Name"), out.Text("Pan");
  EXPECT_EQ(s_serializer.FromBytes<ObjectProxyData>(out.Take())->Name, "Pan");
}

TEST(Records, ThatNestTooDeeplyOrNameAnyOtherTypeAreRefused) {
  PackWriter deep;
  deep.Map(1);
  deep.Text("Unknown");
  for (int i = 0; i < 100'000; ++i) deep.Array(1);
  deep.Nil();
  try {
    s_serializer.FromBytes<ItemData>(deep.Take());
    FAIL();
  } catch (const FormatError& error) {
    EXPECT_TRUE(
        std::string_view(error.what())
            .starts_with("This msgpack sequence has an object graph that exceeds the maximum depth allowed of 128."));
  }
  ByteStream stream(s_serializer.ToBytes(TypeNames::Long(*Types::Find("Camera"))));
  EXPECT_THROW(ReadTypeless<ObjectProxyData>(s_serializer, stream), TypeLoadError);
}

TEST(Records, TellGuidsOfOneHashApart) {
  const SerializableGuid first(*Guid::Parse("00000001-0000-0000-0000-000000000000"));
  const SerializableGuid second(*Guid::Parse("00000000-0001-0000-0000-000000000000"));
  EXPECT_EQ(first.HashCode(), second.HashCode());
  EXPECT_NE(first, second);
}

TEST(ByteStreams, FindAMarkFromWhereTheyStand) {
  ByteStream stream(Bytes{1, 1, 2, 1});
  EXPECT_EQ(stream.IndexOf(Bytes{1, 2}), 1);
  EXPECT_EQ(stream.Position(), 3u);
  EXPECT_EQ(stream.IndexOf(Bytes{1, 2}), -1);
  EXPECT_TRUE(stream.AtEnd());
}

TEST(Records, ComeBackAsTheClassThatWasWritten) {
  CharacterProxyData doll;
  doll.ID = SerializableGuid::NewGuid();
  doll.CharacterId = "Velvetine";
  doll.Set("Mood", 0.5f);
  EXPECT_TRUE(doll.IsDirty);
  ByteStream stream;
  const ObjectProxyData& someProxy = doll;
  WriteTypeless(s_serializer, stream, someProxy);
  WriteTypeless(s_serializer, stream, OrderedItemData());
  s_serializer.WriteObject(stream, std::optional<std::string>());
  WriteTypeless(s_serializer, stream, ObjectProxyData());
  stream.Seek(0);

  const auto read = ReadTypeless<ObjectProxyData>(s_serializer, stream);
  const auto* same = dynamic_cast<const CharacterProxyData*>(read.get());
  ASSERT_TRUE(same);
  EXPECT_EQ(same->ID, doll.ID);
  EXPECT_EQ(same->CharacterId, "Velvetine");
  EXPECT_EQ(same->Get<float>("Mood"), 0.5f);
  EXPECT_TRUE(same->IsSerializationForced());
  EXPECT_FALSE(same->IsDirty);
  EXPECT_FALSE(ReadTypeless<ObjectProxyData>(s_serializer, stream));  // an item
  EXPECT_FALSE(ReadTypeless<ObjectProxyData>(s_serializer, stream));  // nothing
  EXPECT_TRUE(ReadTypeless<ObjectProxyData>(s_serializer, stream));
  EXPECT_TRUE(stream.AtEnd());
}

TEST(Records, MaySerializeWhileTheyAreWritten) {
  struct Bundle : ObjectProxyData {
    bool IsSerializationForced() const override { return !s_serializer.ToBytes(std::string(99, 'x')).empty(); }
  };
  const Bundle bundle;
  ObjectProxyData plain;
  plain.SetIsSerializationForced(true);
  ByteStream stream;
  s_serializer.Write(stream, Types::Of<ObjectProxyData>(), static_cast<const ObjectProxyData*>(&bundle));
  EXPECT_EQ(stream.Take(), s_serializer.ToBytes(plain));
}

TEST(Records, AreNamedInFilesAsEver) {
  const TypeInfo& proxy = Types::Of<ObjectProxyData>();
  const std::string name = "Vantor.Proxies.ObjectProxyData, Vantor.Proxies";
  const std::string whole = name + ", Version=1.0.0.0, Culture=neutral, PublicKeyToken=null";
  EXPECT_EQ(TypeNames::Short(proxy), name);
  EXPECT_EQ(TypeNames::Long(proxy), whole);
  EXPECT_EQ(TypeNames::Long(Types::Of<CharacterProxyData>()),
            "Vantor.VIX.Characters.Proxies.CharacterProxyData, Vantor.VIX.Characters, Version=0.0.0.0, "
            "Culture=neutral, PublicKeyToken=null");
  EXPECT_EQ(TypeNames::Find(name), &proxy);
  EXPECT_EQ(TypeNames::Find(whole), &proxy);
  EXPECT_EQ(TypeNames::Find("Vantor.Proxies.ObjectProxyData"), nullptr);
  EXPECT_EQ(TypeNames::Find("Vantor.Engine.Camera, Vantor.Engine"), nullptr);  // a type, but no record

  SerializableType named(proxy);
  EXPECT_EQ(named.ToString(), whole);
  EXPECT_EQ(named.Type(), &proxy);
  EXPECT_EQ(SerializableType().ToString(), ", ");
  EXPECT_EQ(SerializableType().Type(), nullptr);
  const SerializableType same = named;
  named.TypeName = "VANTOR.Proxies.ObjectProxyData";
  EXPECT_EQ(named, same);
}
