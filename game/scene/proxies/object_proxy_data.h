#pragma once
// ObjectProxyData: what is saved of one placed object.
//
//   auto data = std::make_shared<ObjectProxyData>();
//   data->ID = SerializableGuid::NewGuid();
//   data->AssetReference = AssetRef<>(templateId);
//
// Derived records add what props and characters keep. Shared by the object, and by its parent's record.
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/scene/proxies/proxy_descriptor.h"
#include "object/bytes.h"
#include "object/maths.h"

class ObjectProxyData {
 public:
  virtual ~ObjectProxyData() = default;

  AssetRef<> AssetReference;                // the template that it is made from
  ::Bounds Bounds{{}, {0.5f, 0.5f, 0.5f}};  // around its position
  std::optional<std::vector<ProxyDescriptor>> Children = std::vector<ProxyDescriptor>();
  std::optional<SerializableGuid> ID;
  bool IsAutonomous = false;
  bool IsPersistent = true;  // else it is neither saved nor loaded
  std::optional<std::string> Name;
  std::optional<SerializableGuid> RootID;  // of the topmost parent; none for one without
  std::optional<std::string> ParentTransformPath;
  Vec3 Position;
  Quat Rotation;
  Vec3 Scale{1, 1, 1};
  std::optional<std::vector<std::string>> Tags = std::vector<std::string>();

  // A child with this also gets a file of its own.
  virtual bool IsSerializationForced() const { return _isSerializationForced; }
  virtual void SetIsSerializationForced(bool isForced) { _isSerializationForced = isForced; }
  // Its room's scene brings it at each visit: once it has been thrown away, an empty record there says so.
  virtual bool LeavesTrace() const { return _isSerializationForced; }

  // Not in the record itself:
  std::vector<std::shared_ptr<ObjectProxyData>> ChildrenData;  // in the order of Children
  bool IsDirty = false;                                        // differs from its file
  virtual bool IsValid() const { return AssetReference.HasKey() && !SerializableGuid::IsNullOrEmpty(ID); }

  // One file holds a record and those of all that stands on it, each behind its parent.
  static std::string GetFilePath(const SerializableGuid& id);  // in the RecordStore
  static Bytes Serialize(const ObjectProxyData& data);
  // Null: there is none. Throws when the first record is damaged; another one is left out, with all on it.
  static std::shared_ptr<ObjectProxyData> Deserialize(ByteView file);
  // Takes those out that name no template, have no ID or stand elsewhere by now; true if there were any.
  static bool RemoveInvalidChildren(ObjectProxyData& data);

 private:
  bool _isSerializationForced = false;
};
