/*
 * Reads, repairs and writes the record file of one thing, and remembers the store's version to
 * tell its own writes from those of others. BeginReading starts a request whose result Take
 * collects. A whole record is returned as read; otherwise Take fetches the original, fills the
 * gaps from it and puts the mended record back. When nothing could be read, the original itself is
 * returned.
 */
#include "game/scene/proxies/record_file.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/record_tree.h"
#include "object/log.h"

namespace {
using Record = std::shared_ptr<ObjectProxyData>;

// A damaged file has fewer records than things that stand there.
bool IsWhole(const ObjectProxyData& data) {
  // Three names but two records means that one is lost. Without a Children list the count is not
  // compared, yet the records below are still checked.
  if (data.Children && data.Children->size() != data.ChildrenData.size()) return false;
  return std::all_of(data.ChildrenData.begin(), data.ChildrenData.end(), [](auto& child) { return IsWhole(*child); });
}

Pose PoseOf(const ObjectProxyData& data) { return {data.Position, data.Rotation, data.Scale}; }

// What another file has of the things that this one names: each with what it stood on there.
using Spares = std::unordered_map<SerializableGuid, std::pair<Record, Pose>>;

void CollectNames(const ObjectProxyData& data, std::unordered_set<SerializableGuid>& into) {
  for (const ProxyDescriptor& thing : data.Children.value_or(std::vector<ProxyDescriptor>()))
    if (thing.ID) into.insert(*thing.ID);
  // Names at every depth count, also those whose record is intact, so that TakeApart clears them
  // all out of the original.
  for (const Record& child : data.ChildrenData) CollectNames(*child, into);
}

// None comes with what it stood on there: the child may have put it elsewhere since.
void TakeApart(ObjectProxyData& other, const std::unordered_set<SerializableGuid>& named, Spares& into) {
  // Deepest first, so a record is already stripped of named things when it is put aside. If the
  // damaged file names a tray and a cup, and the cup stood on the tray in the original, the tray
  // comes without the cup, which would otherwise be there twice.
  for (const Record& child : other.ChildrenData) TakeApart(*child, named, into);
  const auto isNamed = [&](const auto& thing) { return thing.ID && named.contains(*thing.ID); };
  for (const Record& child : other.ChildrenData)
    if (isNamed(*child)) into[*child->ID] = {child, PoseOf(other)};
  std::erase_if(other.ChildrenData, [&](const Record& child) { return isNamed(*child); });
  if (other.Children) std::erase_if(*other.Children, isNamed);
}

Spares SparesFor(const ObjectProxyData& data, ObjectProxyData& other) {
  std::unordered_set<SerializableGuid> named;
  CollectNames(data, named);
  Spares spares;
  TakeApart(other, named, spares);
  return spares;
}

// What the file has lost of the things that stood there comes from the spares, or is not there any more.
void Complete(ObjectProxyData& data, const Spares& spares) {
  for (const Record& child : data.ChildrenData) Complete(*child, spares);
  if (!data.Children) return;
  std::vector<ProxyDescriptor> things;
  std::vector<Record> records;
  // Walks the names, not the records, so both lists end up with the same length and order. With
  // names A, B, C and records A, C, a spare B gives A, B, C; without one, B is dropped from both.
  for (const ProxyDescriptor& thing : *data.Children) {
    const auto known = std::ranges::find(data.ChildrenData, thing.ID, &ObjectProxyData::ID);
    const auto spare = spares.find(thing.ID.value_or(SerializableGuid()));
    if (known != data.ChildrenData.end()) {
      records.push_back(*known);
    } else if (spare != spares.end()) {
      const auto& [record, carrier] = spare->second;
      RecordTree::Carry(*record, carrier, PoseOf(data));
      records.push_back(record);
    } else {
      continue;
    }
    things.push_back(thing);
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
    // A child gets a file of its own just while serialization is forced for it; otherwise an older
    // copy is removed.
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
  // The version is taken before the read begins, so a write that comes in between shows up as news
  // instead of being missed.
  _known = RecordStore::Version(name);
  _reading = RecordStore::ReadAsync(name);
}

Record RecordFile::Take(const SerializableGuid& id, const std::function<bool(const ObjectProxyData&)>& isMine) {
  const std::optional<Bytes> file = _reading.Result();
  _reading = {};
  const std::string name = ObjectProxyData::GetFilePath(id);
  const std::optional<Bytes> remains = file ? file : RecordStore::Remains(name);
  Record data;
  std::string damage = "some of it cannot be read";
  try {
    data = Parse(remains.value_or(Bytes()), id, isMine);
    // Remains do not take this way out, even if they are whole, since the file itself gave
    // nothing.
    if (file && IsWhole(*data)) return data;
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
  // Without spares this drops the names that the original has no record for. It comes before
  // SparesFor, which takes the original apart.
  if (original) Complete(*original, {});
  if (data) {
    Complete(*data, original ? SparesFor(*data, *original) : Spares());
    RecordStore::Put(name, ObjectProxyData::Serialize(*data));
  } else {
    data = std::move(original);
  }
  // The repair may have written the file, and with the old version HasNews could take that for
  // somebody else's work.
  _known = RecordStore::Version(name);
  return data;
}

void RecordFile::Write(const ObjectProxyData& data) {
  const std::string name = ObjectProxyData::GetFilePath(data.ID.value());
  RecordStore::Put(name, ObjectProxyData::Serialize(data));
  _known = RecordStore::Version(name);
  WriteOwnFiles(data);
}
