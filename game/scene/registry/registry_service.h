#pragma once
// IRegistryService: the objects of the open room that have a name for everybody: "StageCamera", "DollyFollowHandler".
//
//   if (const auto registry = CoreServices::Get<IRegistryService>())
//     if (const auto follower = registry->Get<SceneObject>("DollyFollowHandler")) follower->SetPosition(...);
//
// Each room brings a registry of its own, and data fills it: see RegistryEntryBehaviour.
#include <map>
#include <string>
#include <string_view>

#include "object/object.h"

class Camera;

class IRegistryService {
 public:
  virtual ~IRegistryService() = default;

  virtual void Add(const std::string& key, Ref<Object> value) = 0;   // a key that is taken stays with its first owner
  virtual void Remove(std::string_view key, Ref<Object> value) = 0;  // unless somebody else has it
  template <class T>
  Ref<T> Get(std::string_view key) const {
    return Find(key).As<T>();
  }

 protected:
  virtual Ref<Object> Find(std::string_view key) const = 0;
};

Ref<Camera> RoomCamera();  // through which the child sees the open room; none outside of rooms

class RegistryService : public Object, public IRegistryService {
 public:
  void Add(const std::string& key, Ref<Object> value) override;
  void Remove(std::string_view key, Ref<Object> value) override;

 protected:
  Ref<Object> Find(std::string_view key) const override;

 private:
  std::map<std::string, Ref<Object>, std::less<>> _items;
};
