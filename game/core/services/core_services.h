#pragma once
// CoreServices: where every module publishes its service, and everybody looks for it. A missing service is no error:
// who finds none skips its work.
//
//   CoreServices::Own<IInputService>(std::make_unique<InputService>());   // kept until replaced or removed
//   CoreServices::Set<IStage>(*this);                                     // a component that registers itself
//   CoreServices::Remove<IStage>(*this, false);                           // and leaves
//   if (Ref<IInputService> input = CoreServices::Get<IInputService>()) input->Lock("Dialog");
//
// One object may stand under several types. An entry reads as empty once its object is gone.
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "object/object.h"

// A class or interface under which a service can stand.
class ServiceType {
 public:
  template <class T>
  static ServiceType Of() {
    return {typeid(T), [](Object& service) -> void* { return dynamic_cast<T*>(&service); }};
  }

 private:
  friend class ServiceLocator;
  ServiceType(std::type_index id, void* (*as)(Object&)) : _id(id), _as(as) {}
  std::type_index _id;
  void* (*_as)(Object&);  // null for an object of another type
};

class ServiceLocator {
 public:
  // Replaces an earlier one. An empty service removes the entry; one that is not of the type changes nothing.
  void Set(const ServiceType& type, Ref<Object> service);
  // The same, and keeps the object as long as an entry names it.
  void Own(const ServiceType& type, std::unique_ptr<Object> service);
  Ref<Object> Get(const ServiceType& type) const;

  template <class T>
  void Set(Ref<T> service) {
    Set(ServiceType::Of<T>(), service.template As<Object>());
  }
  template <class T>
  Ref<T> Get() const {
    const auto found = _services.find(typeid(T));
    if (found == _services.end() || !found->second.Service) return {};
    return Ref<T>(static_cast<T*>(found->second.As), *found->second.Service);
  }

  void Clear();  // frees what it owns, the latest first

 private:
  struct Entry {
    Ref<Object> Service;
    void* As;  // the service as a T
  };
  void FreeUnnamed();

  std::unordered_map<std::type_index, Entry> _services;
  std::vector<std::unique_ptr<Object>> _owned;
};

namespace CoreServices {
ServiceLocator& Locator();

template <class T>
void Set(Ref<std::type_identity_t<T>> service) {
  Locator().Set<T>(service);
}
template <class T, class Made>
Made& Own(std::unique_ptr<Made> service) {
  Made& made = *service;
  Locator().Own(ServiceType::Of<T>(), std::move(service));
  return made;
}
template <class T>
Ref<T> Get() {
  return Locator().Get<T>();
}
template <class T>
bool TryGet(Ref<T>& result) {
  result = Get<T>();
  return bool(result);
}
// Nothing happens if another one has taken its place. `disposing`: one that can be disposed is, first.
void Remove(const ServiceType& type, Ref<Object> service, bool disposing);
template <class T>
void Remove(Ref<std::type_identity_t<T>> service, bool disposing) {
  Remove(ServiceType::Of<T>(), service.template As<Object>(), disposing);
}
}  // namespace CoreServices
