/*
 * Turns a record and the records of all that stands on it into one flat byte stream and back,
 * parent first, then each child with its own subtree. The stream holds no separate child count:
 * reading takes it from the parent's Children list, so that list and ChildrenData must match when
 * written. After reading, children whose own file contradicts the parent's copy can be pruned from
 * the tree.
 */
#include "game/scene/proxies/object_proxy_data.h"

#include "data/message_pack.h"
#include "game/scene/proxies/proxy_data_utility.h"
#include "game/serialization/typeless.h"
#include "object/error.h"
#include "object/log.h"

namespace {
constexpr int DeepestStack = 500;  // things on one another: more than reach the ceiling

void WriteTree(const ISerializer& serializer, ByteStream& stream, const ObjectProxyData& data) {
  WriteTypeless(serializer, stream, data);
  for (const auto& child : data.ChildrenData)
    if (child) WriteTree(serializer, stream, *child);
}

class TreeReader {
 public:
  explicit TreeReader(ByteView file) : _stream(Bytes(file.begin(), file.end())) {}

  std::shared_ptr<ObjectProxyData> Read(int depth = 0) {
    if (depth > DeepestStack) throw FormatError("Records stand too deep in one another");
    std::shared_ptr<ObjectProxyData> data = ReadTypeless<ObjectProxyData>(MessagePackSerializer(), _stream);
    // A child that is passed over still uses up its turn but adds nothing. With three children and
    // the second unreadable, ChildrenData ends up with two entries beside three in Children.
    for (size_t left = data && data->Children ? data->Children->size() : 0; left && !_isAtEnd; --left)
      if (auto child = ReadChild(depth + 1)) data->ChildrenData.push_back(std::move(child));
    return data;
  }

 private:
  // One that nobody understands is passed, with all that stands on it. Where even its form is damaged, nothing can be
  // found behind it.
  std::shared_ptr<ObjectProxyData> ReadChild(int depth) {
    const size_t start = _stream.Position();
    try {
      if (!_stream.AtEnd()) return Read(depth);
    } catch (const Error&) {
      // The failed read may have stopped in the middle of the record, and passing must begin at
      // its first byte.
      _stream.Seek(start);
      if (TryPass(depth)) return nullptr;
    }
    // Shared by all levels, so every loop further up stops too; what was read before stays in the
    // tree.
    _isAtEnd = true;
    return nullptr;
  }

  bool TryPass(int depth) {
    if (depth > DeepestStack) return false;
    try {
      PackReader in(_stream.Rest());
      in.Skip();  // its class
      const Value record = in.Untyped();
      // The reader worked on the rest of the stream, so its position is the length of this one
      // record; the children's records follow directly.
      _stream.Skip(in.Position());
      const ValueMap* members = record.Get<ValueMap>();
      const Value* children = members ? members->Find("Children") : nullptr;
      const ValueList* list = children ? children->Get<ValueList>() : nullptr;
      for (size_t left = list ? list->size() : 0; left; --left)
        if (!TryPass(depth + 1)) return false;
      return true;
    } catch (const Error&) {
      return false;
    }
  }

  ByteStream _stream;
  bool _isAtEnd = false;
};

// What has a file of its own may have been called elsewhere since its parent was written, or before its room was ever
// open: that file knows.
bool StillStandsThere(const ObjectProxyData& child) {
  if (!child.IsValid()) return false;
  if (!child.IsSerializationForced()) return true;
  try {
    const std::shared_ptr<ObjectProxyData> own = ProxyDataUtility::ReadData(*child.ID);
    return !own || (own->IsValid() && own->RootID == child.RootID);
  } catch (const Error&) {
    return true;  // a damaged one knows nothing
  }
}
}  // namespace

std::string ObjectProxyData::GetFilePath(const SerializableGuid& id) {
  return "ObjectProxyData/" + id.Value() + ".bytes";
}

Bytes ObjectProxyData::Serialize(const ObjectProxyData& data) {
  ByteStream stream;
  WriteTree(MessagePackSerializer(), stream, data);
  return stream.Take();
}

// Null for an empty file. Damage in the topmost record throws, while damage further down only
// costs children.
std::shared_ptr<ObjectProxyData> ObjectProxyData::Deserialize(ByteView file) {
  return file.empty() ? nullptr : TreeReader(file).Read();
}

bool ObjectProxyData::RemoveInvalidChildren(ObjectProxyData& data) {
  // The two lists are paired by index. After a child was passed over in reading they no longer
  // line up, so nothing is removed here or below.
  if (!data.Children || data.Children->size() != data.ChildrenData.size()) return false;
  bool isChanged = false;
  for (size_t i = 0; i < data.ChildrenData.size();) {
    const ObjectProxyData& child = *data.ChildrenData[i];
    if (StillStandsThere(child)) {
      // Only the record that loses a child is marked dirty; those above learn of it through the
      // result.
      isChanged |= RemoveInvalidChildren(*data.ChildrenData[i++]);
      continue;
    }
    Log::Warning("Removed invalidated data " + child.Name.value_or("") + " from " + data.Name.value_or(""));
    // The index stays, as the next child moves into the gap: with the second of three removed, the
    // third is looked at next, again at index 1.
    data.Children->erase(data.Children->begin() + ptrdiff_t(i));
    data.ChildrenData.erase(data.ChildrenData.begin() + ptrdiff_t(i));
    data.IsDirty = isChanged = true;
  }
  return isChanged;
}
