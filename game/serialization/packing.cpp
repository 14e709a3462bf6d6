#include "game/serialization/packing.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

#include "animation/curve.h"
#include "object/error.h"
#include "render/gradient.h"

namespace {
std::unordered_map<std::type_index, const IFormatter*>& Formatters() {
  static std::unordered_map<std::type_index, const IFormatter*> formatters;
  return formatters;
}

template <class T, bool MayBeNone>
FormatterRow Standard() {
  return FormatterRow::Of<T, FormatterOf<T, MayBeNone>>();
}

const FormatterTable s_standard{
    Standard<bool, false>(),       Standard<int8_t, false>(),
    Standard<uint8_t, false>(),    Standard<int16_t, false>(),
    Standard<uint16_t, false>(),   Standard<int32_t, false>(),
    Standard<uint32_t, false>(),   Standard<int64_t, false>(),
    Standard<uint64_t, false>(),   Standard<float, false>(),
    Standard<double, false>(),     Standard<Bytes, true>(),
    Standard<DateTime, false>(),   Standard<Guid, false>(),
    Standard<Vec2, false>(),       Standard<Int2, false>(),
    Standard<Vec3, false>(),       Standard<Vec4, false>(),
    Standard<Quat, false>(),       Standard<Color, false>(),
    Standard<Rect, false>(),       Standard<Bounds, false>(),
    Standard<Curve, true>(),       Standard<Gradient, true>(),
    Standard<std::string, true>(), Standard<Value, false>(),
    Standard<AssetRef<>, false>(), Standard<std::vector<AssetRef<>>, true>(),
};

template <class... T>
void PackParts(PackWriter& out, const T&... parts) {
  out.Array(sizeof...(parts));
  (Pack(out, parts), ...);
}

// Parts that the array lacks are as constructed, and it may have more.
template <class... T>
void UnpackParts(PackReader& in, T&... parts) {
  if (in.TryNil()) FailOnNil();
  uint32_t left = in.Array();
  ((left > 0 ? (--left, Unpack(in, parts)) : void(parts = T())), ...);
  for (; left; --left) in.Skip();
  in.Leave();
}
}  // namespace

FormatterTable::FormatterTable(std::initializer_list<FormatterRow> rows) {
  for (const FormatterRow& row : rows) Formatters().try_emplace(*row.Type, row.Formatter);
}

const IFormatter* FormatterTable::Find(const std::type_info& type) {
  const auto found = Formatters().find(type);
  return found == Formatters().end() ? nullptr : found->second;
}

void FailOnNil() { throw FormatError("nil where a value record is expected"); }

// A damaged count must not ask for far more memory than the data could fill.
void CheckCount(const PackReader& in, size_t count, size_t size) {
  constexpr size_t PerByte = 64, Always = 64 * 1024;
  if (count * size > std::max(Always, PerByte * in.Left())) throw FormatError("The data ends inside a value");
}

int RecordEntries::Search(std::string_view name) {
  if (name.empty()) throw FormatError("Not Supported Length");
  const auto found = std::find(_keys.begin(), _keys.end(), name);
  if (found == _keys.end()) return -1;
  _next = size_t(found - _keys.begin()) + 1;
  return int(found - _keys.begin());
}

void Pack(PackWriter& out, const ValueMap& value) {
  out.Map(uint32_t(value.size()));
  for (const auto& [key, entry] : value) out.Untyped(key), out.Untyped(entry);
}
void Pack(PackWriter& out, Vec2 value) { PackParts(out, value.x, value.y); }
void Pack(PackWriter& out, Int2 value) { PackParts(out, value.x, value.y); }
void Pack(PackWriter& out, Vec3 value) { PackParts(out, value.x, value.y, value.z); }
void Pack(PackWriter& out, Vec4 value) { PackParts(out, value.x, value.y, value.z, value.w); }
void Pack(PackWriter& out, Quat value) { PackParts(out, value.x, value.y, value.z, value.w); }
void Pack(PackWriter& out, const Color& value) { PackParts(out, value.R, value.G, value.B, value.A); }
void Pack(PackWriter& out, const Rect& value) { PackParts(out, value.X, value.Y, value.Width, value.Height); }
void Pack(PackWriter& out, const Bounds& value) { PackParts(out, value.Center, value.Size()); }
void Pack(PackWriter& out, const CurveKey& key) { PackParts(out, key.Time, key.Value, key.In, key.Out); }
void Pack(PackWriter& out, const ColorKey& key) { PackParts(out, key.Tint, key.Time); }
void Pack(PackWriter& out, const RampKey& key) { PackParts(out, key.Value, key.Time); }
void Pack(PackWriter& out, const Curve& value) { Pack(out, value.Keys); }
void Pack(PackWriter& out, const Gradient& value) { PackParts(out, value.Colors, value.Alphas); }
void Pack(PackWriter& out, const AssetRef<>& value) {
  if (!value) return out.Nil();
  out.Map(1);
  out.Text("AssetGUID");
  Pack(out, value.Text());
}

void Unpack(PackReader& in, Guid& value) {
  const ByteView data = in.Binary();
  std::array<uint8_t, 16> bytes;
  if (data.size() != bytes.size()) throw FormatError("Invalid Guid Size.");
  std::copy(data.begin(), data.end(), bytes.begin());
  value = Guid(bytes);
}
void Unpack(PackReader& in, ValueMap& value) {
  Value read = in.Untyped();
  if (read.IsNone()) return value = {}, void();
  ValueMap* map = read.Get<ValueMap>();
  if (!map) throw FormatError("Expected a map with keys of any kind");
  value = std::move(*map);
}
void Unpack(PackReader& in, Bytes& value) {
  const ByteView data = in.TryNil() ? ByteView() : in.Binary();
  value.assign(data.begin(), data.end());
}
void Unpack(PackReader& in, Vec2& value) { UnpackParts(in, value.x, value.y); }
void Unpack(PackReader& in, Int2& value) { UnpackParts(in, value.x, value.y); }
void Unpack(PackReader& in, Vec3& value) { UnpackParts(in, value.x, value.y, value.z); }
void Unpack(PackReader& in, Vec4& value) { UnpackParts(in, value.x, value.y, value.z, value.w); }
void Unpack(PackReader& in, Quat& value) { UnpackParts(in, value.x, value.y, value.z, value.w); }
void Unpack(PackReader& in, Color& value) { UnpackParts(in, value.R, value.G, value.B, value.A); }
void Unpack(PackReader& in, Rect& value) { UnpackParts(in, value.X, value.Y, value.Width, value.Height); }
void Unpack(PackReader& in, Bounds& value) {
  Vec3 size;
  UnpackParts(in, value.Center, size);
  value.Extents = size / 2.0f;
}
void Unpack(PackReader& in, CurveKey& key) { UnpackParts(in, key.Time, key.Value, key.In, key.Out); }
void Unpack(PackReader& in, ColorKey& key) { UnpackParts(in, key.Tint, key.Time); }
void Unpack(PackReader& in, RampKey& key) { UnpackParts(in, key.Value, key.Time); }
void Unpack(PackReader& in, Curve& value) { Unpack(in, value.Keys); }
void Unpack(PackReader& in, Gradient& value) { UnpackParts(in, value.Colors, value.Alphas); }
void Unpack(PackReader& in, AssetRef<>& value) {
  value = {};
  if (in.TryNil()) return;
  static constexpr std::string_view s_keys[] = {"AssetGUID"};
  std::optional<std::string> guid;
  RecordEntries entries(in, s_keys);
  for (int key; entries.Next(key);) {
    if (key == 0) {
      Unpack(in, guid);
    } else {
      in.Skip();
    }
  }
  in.Leave();
  value = AssetRef<>(std::move(guid));
}
