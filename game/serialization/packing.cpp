#include "game/serialization/packing.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

#include "object/error.h"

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
    Standard<bool, false>(),
    Standard<int32_t, false>(),
    Standard<float, false>(),
    Standard<DateTime, false>(),
    Standard<Guid, false>(),
    Standard<Vec3, false>(),
    Standard<Vec4, false>(),
    Standard<Quat, false>(),
    Standard<Bounds, false>(),
    Standard<std::string, true>(),
    Standard<Value, false>(),
    Standard<AssetRef<>, false>(),
    Standard<std::vector<AssetRef<>>, true>(),
};

template <size_t N>
void PackFloats(PackWriter& out, const float (&parts)[N]) {
  out.Array(N);
  for (float part : parts) out.Float(part);
}

// Parts that the array lacks are 0, and it may have more.
template <size_t N>
void UnpackFloats(PackReader& in, float (&parts)[N]) {
  if (in.TryNil()) FailOnNil();
  const uint32_t count = in.Array();
  for (uint32_t i = 0; i < count; ++i) {
    if (i < N) {
      parts[i] = in.Float();
    } else {
      in.Skip();
    }
  }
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
void Pack(PackWriter& out, Vec3 value) { PackFloats(out, {value.x, value.y, value.z}); }
void Pack(PackWriter& out, Vec4 value) { PackFloats(out, {value.x, value.y, value.z, value.w}); }
void Pack(PackWriter& out, Quat value) { PackFloats(out, {value.x, value.y, value.z, value.w}); }
void Pack(PackWriter& out, const Bounds& value) {
  out.Array(2);
  Pack(out, value.Center);
  Pack(out, value.Size());
}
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
void Unpack(PackReader& in, Vec3& value) {
  float parts[3]{};
  UnpackFloats(in, parts);
  value = {parts[0], parts[1], parts[2]};
}
void Unpack(PackReader& in, Vec4& value) {
  float parts[4]{};
  UnpackFloats(in, parts);
  value = {parts[0], parts[1], parts[2], parts[3]};
}
void Unpack(PackReader& in, Quat& value) {
  float parts[4]{};
  UnpackFloats(in, parts);
  value.x = parts[0], value.y = parts[1], value.z = parts[2], value.w = parts[3];
}
void Unpack(PackReader& in, Bounds& value) {
  if (in.TryNil()) FailOnNil();
  Vec3 parts[2]{};
  const uint32_t count = in.Array();
  for (uint32_t i = 0; i < count; ++i) {
    if (i < 2) {
      Unpack(in, parts[i]);
    } else {
      in.Skip();
    }
  }
  in.Leave();
  value = {parts[0], parts[1] / 2.0f};
}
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
