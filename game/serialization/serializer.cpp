#include "game/serialization/serializer.h"

#include <algorithm>

#include "data/message_pack.h"
#include "game/serialization/formatter.h"
#include "object/error.h"

void ByteStream::Seek(size_t position) {
  if (position > _data.size()) throw RangeError("position");
  _position = position;
}

void ByteStream::Write(ByteView data) {
  const size_t over = std::min(data.size(), _data.size() - _position);
  std::copy_n(data.begin(), over, _data.begin() + ptrdiff_t(_position));
  _data.insert(_data.end(), data.begin() + ptrdiff_t(over), data.end());
  _position += data.size();
}

int64_t ByteStream::IndexOf(ByteView value) {
  const ByteView rest = Rest();
  const auto found = std::ranges::search(rest, value);
  Skip(size_t(found.end() - rest.begin()));
  return found.size() == value.size() ? int64_t(_position - value.size()) : -1;
}

Bytes ByteStream::Take() {
  _position = 0;
  return std::exchange(_data, {});
}

namespace {
const IFormatter& FormatterFor(const TypeInfo& type) {
  const IFormatter* formatter = FormatterTable::Find(type.Kind()->Type);
  if (!formatter) throw NotSupportedError(std::string(type.FullName()) + " has no formatter");
  return *formatter;
}
}  // namespace

void MessagePackSerializer::Write(ByteStream& stream, const TypeInfo& type, const void* graph) const {
  // Kept, for a room's props are hundreds of records. A record that serializes something itself finds it taken.
  thread_local std::unique_ptr<PackWriter> s_idle;
  std::unique_ptr<PackWriter> out = s_idle ? std::move(s_idle) : std::make_unique<PackWriter>();
  out->Clear();
  FormatterFor(type).Write(*out, graph);
  stream.Write(out->Written());
  s_idle = std::move(out);
}

bool MessagePackSerializer::Read(ByteStream& stream, const TypeInfo& type, void* graph) const {
  PackReader in(stream.Rest());
  const bool isThere = FormatterFor(type).Read(in, graph);
  stream.Skip(in.Position());
  return isThere;
}
