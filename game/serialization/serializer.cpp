#include "game/serialization/serializer.h"

#include <algorithm>

#include "data/message_pack.h"
#include "game/serialization/packing.h"
#include "loop/tasks.h"
#include "object/error.h"
#include "object/log.h"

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
void FailIfStopped(const std::stop_token& stop) {
  if (stop.stop_requested()) throw InvalidOperationError("It was cancelled");
}

[[noreturn]] void FailWithoutFormatter(const FieldKind& kind) {
  throw NotSupportedError(TypeText(kind.Type) + " has no formatter");
}

void PackKind(PackWriter& out, const FieldKind& kind, const void* value) {
  void* const place = const_cast<void*>(value);  // the kinds' look-ups change nothing
  if (const IFormatter* formatter = FormatterTable::Find(kind.Type)) return formatter->Write(out, value);
  if (!value) return out.Nil();
  if (const auto* enumeration = kind.As<EnumerationKind>()) {
    out.Int(enumeration->Get(value));
  } else if (const auto* optional = kind.As<OptionalKind>()) {
    PackKind(out, optional->Inner(), optional->Get(place));
  } else if (const auto* list = kind.As<ListKind>()) {
    out.Array(uint32_t(list->Count(value)));
    for (size_t i = 0; i < list->Count(value); ++i) PackKind(out, list->Element(), list->At(place, i));
  } else if (const auto* dictionary = kind.As<DictionaryKind>()) {
    uint32_t count = 0;
    dictionary->ForEach(place, [&](const void*, void*) { ++count; });
    out.Map(count);
    dictionary->ForEach(place, [&](const void* key, void* entry) {
      PackKind(out, dictionary->Key(), key);
      PackKind(out, dictionary->Entry(), entry);
    });
  } else {
    FailWithoutFormatter(kind);
  }
}

// False for nil: the value stays as it was made.
bool UnpackKind(PackReader& in, const FieldKind& kind, void* value) {
  if (const IFormatter* formatter = FormatterTable::Find(kind.Type)) return formatter->Read(in, value);
  if (const auto* enumeration = kind.As<EnumerationKind>()) return enumeration->Set(value, in.Long()), true;
  if (const auto* optional = kind.As<OptionalKind>()) {
    if (in.TryNil()) return optional->Reset(value), true;
    UnpackKind(in, optional->Inner(), optional->Emplace(value));
    return true;
  }
  const auto* list = kind.As<ListKind>();
  const auto* dictionary = kind.As<DictionaryKind>();
  if (!list && !dictionary) FailWithoutFormatter(kind);
  if (in.TryNil()) return false;
  if (list) {
    const uint32_t count = in.Array();
    CheckCount(in, count, list->Element().Size);
    list->Resize(value, count);
    for (uint32_t i = 0; i < count; ++i) {
      if (i < list->Count(value)) {
        UnpackKind(in, list->Element(), list->At(value, i));
      } else {
        in.Skip();
      }
    }
  } else {
    dictionary->Clear(value);
    for (uint32_t left = in.Map(); left; --left) {
      const std::shared_ptr<void> key = dictionary->Key().Make();
      UnpackKind(in, dictionary->Key(), key.get());
      void* entry = dictionary->Add(value, key.get());
      if (!entry) throw FormatError("A key stands there twice");
      UnpackKind(in, dictionary->Entry(), entry);
    }
  }
  in.Leave();
  return true;
}
}  // namespace

void MessagePackSerializer::Write(ByteStream& stream, const TypeInfo& type, const void* graph) const {
  // Kept, for a room's props are hundreds of records. A record that serializes something itself finds it taken.
  thread_local std::unique_ptr<PackWriter> s_idle;
  std::unique_ptr<PackWriter> out = s_idle ? std::move(s_idle) : std::make_unique<PackWriter>();
  out->Clear();
  PackKind(*out, *type.Kind(), graph);
  stream.Write(out->Written());
  s_idle = std::move(out);
}

bool MessagePackSerializer::Read(ByteStream& stream, const TypeInfo& type, void* graph) const {
  PackReader in(stream.Rest());
  const bool isThere = UnpackKind(in, *type.Kind(), graph);
  stream.Skip(in.Position());
  return isThere;
}

Request<> MessagePackSerializer::WriteAsync(std::shared_ptr<ByteStream> stream, const TypeInfo& type,
                                            std::shared_ptr<const void> graph, std::stop_token stop) const {
  return RunInBackground([=, &type] {
    FailIfStopped(stop);
    MessagePackSerializer().Write(*stream, type, graph.get());
  });
}

Request<bool> MessagePackSerializer::ReadAsync(std::shared_ptr<ByteStream> stream, const TypeInfo& type,
                                               std::shared_ptr<void> graph, std::stop_token stop) const {
  return RunInBackground([=, &type] {
    FailIfStopped(stop);
    return MessagePackSerializer().Read(*stream, type, graph.get());
  });
}
