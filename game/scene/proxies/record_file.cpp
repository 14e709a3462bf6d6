#include "game/scene/proxies/record_file.h"

#include <algorithm>

#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/record_tree.h"
#include "object/log.h"

namespace {
using Record = std::shared_ptr<ObjectProxyData>;

// A damaged file has fewer records than things that stand there.
bool IsWhole(const ObjectProxyData& data) {
  if (data.Children && data.Children->size() != data.ChildrenData.size()) return false;
  return std::all_of(data.ChildrenData.begin(), data.ChildrenData.end(), [](auto& child) { return IsWhole(*child); });
}

Pose PoseOf(const ObjectProxyData& data) { return {data.Position, data.Rotation, data.Scale}; }

// The record of this thing somewhere below `data`, taken to what it stands on now; null: there is none.
Record FindBelow(const ObjectProxyData& data, const ProxyDescriptor& thing, const ObjectProxyData& carrier) {
  for (const Record& child : data.ChildrenData) {
    if (child->ID == thing.ID) {
      RecordTree::Carry(*child, PoseOf(data), PoseOf(carrier));
      return child;
    }
    if (Record found = FindBelow(*child, thing, carrier)) return found;
  }
  return nullptr;
}

// What the file has lost of the things that stood there comes from another one, if that has it.
void Complete(ObjectProxyData& data, const ObjectProxyData& other) {
  for (const Record& child : data.ChildrenData) Complete(*child, other);
  if (!data.Children) return;
  std::vector<ProxyDescriptor> things;
  std::vector<Record> records;
  for (const ProxyDescriptor& thing : *data.Children) {
    const auto known = std::ranges::find(data.ChildrenData, thing.ID, &ObjectProxyData::ID);
    const Record record = known != data.ChildrenData.end() ? *known : FindBelow(other, thing, data);
    if (!record) continue;
    things.push_back(thing);
    records.push_back(record);
  }
  data.Children = std::move(things);
  data.ChildrenData = std::move(records);
}

// Throws when it is no record of this thing. One that is not whole is returned all the same.
Record Parse(const Bytes& file, const SerializableGuid& id, const std::function<bool(const ObjectProxyData&)>& isMine) {
  Record data = ObjectProxyData::Deserialize(file);
  if (!data) throw FormatError("it holds no record");
  if (data->ID != id || !isMine(*data)) throw FormatError("it holds the record of something else");
  if (RecordTree::Heal(*data)) Log::Warning(data->Name.value_or("A thing") + " was nowhere, and is back in its room");
  return data;
}

void WriteOwnFiles(const ObjectProxyData& parent) {
  for (const Record& child : parent.ChildrenData) {
    if (!child->ID) continue;
    const std::string name = ObjectProxyData::GetFilePath(*child->ID);
    child->IsSerializationForced() ? RecordStore::Put(name, ObjectProxyData::Serialize(*child))
                                   : RecordStore::Remove(name);
    WriteOwnFiles(*child);
  }
}
}  // namespace

bool RecordFile::HasNews(const SerializableGuid& id) const {
  const std::string name = ObjectProxyData::GetFilePath(id);
  return RecordStore::Exists(name) && RecordStore::Version(name) != _known;
}

void RecordFile::BeginReading(const SerializableGuid& id) {
  const std::string name = ObjectProxyData::GetFilePath(id);
  _known = RecordStore::Version(name);
  _reading = RecordStore::ReadAsync(name);
}

Record RecordFile::Take(const SerializableGuid& id, const std::function<bool(const ObjectProxyData&)>& isMine) {
  const std::optional<Bytes> file = _reading.Result();
  _reading = {};
  const std::string name = ObjectProxyData::GetFilePath(id);
  Record data;
  std::string damage = "some of it cannot be read";
  try {
    data = Parse(file.value_or(Bytes()), id, isMine);
    if (IsWhole(*data)) return data;
  } catch (const Error& error) {
    damage = error.what();
  }
  Log::Error(name + " is damaged: " + damage);
  Record original;
  try {
    if (const std::optional<Bytes> found = RecordStore::Replace(name)) original = Parse(*found, id, isMine);
  } catch (const Error& error) {
    Log::Error("The one that the room came with, too: " + std::string(error.what()));
  }
  if (data) {
    Complete(*data, original ? *original : ObjectProxyData());
    RecordStore::Put(name, ObjectProxyData::Serialize(*data));
  } else if (original) {
    Complete(*original, ObjectProxyData());
    data = std::move(original);
  }
  _known = RecordStore::Version(name);
  return data;
}

void RecordFile::Write(const ObjectProxyData& data) {
  const std::string name = ObjectProxyData::GetFilePath(data.ID.value());
  RecordStore::Put(name, ObjectProxyData::Serialize(data));
  _known = RecordStore::Version(name);
  WriteOwnFiles(data);
}
