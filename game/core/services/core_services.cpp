/*
 * Maps types to services and keeps alive the ones it owns. Each change of an entry ends in
 * FreeUnnamed, which lets go of owned objects that no entry names any more. The locator is made on
 * first use and cleared at a session reset.
 */
#include "game/core/services/core_services.h"

#include <algorithm>

#include "game/core/services/disposable.h"
#include "game/core/services/free_later.h"
#include "loop/session.h"

void ServiceLocator::Set(const ServiceType& type, Ref<Object> service) {
  if (!service) {
    _services.erase(type._id);
  } else if (void* as = type._as(*service)) {
    // Keeps the pointer already cast to the type, so the typed Get needs no dynamic cast.
    _services.insert_or_assign(type._id, Entry{service, as});
  } else {
    return;
  }
  FreeUnnamed();
}

void ServiceLocator::Own(const ServiceType& type, std::unique_ptr<Object> service) {
  // Taken before the move, which leaves the pointer empty.
  const Ref<Object> named = service;
  if (service) _owned.push_back(std::move(service));
  Set(type, named);
  // Set returns early for an object of the wrong type; this call then lets go of it.
  FreeUnnamed();
}

Ref<Object> ServiceLocator::Get(const ServiceType& type) const {
  const auto found = _services.find(type._id);
  return found == _services.end() ? Ref<Object>() : found->second.Service;
}

void ServiceLocator::FreeUnnamed() {
  for (size_t i = 0; i < _owned.size();) {
    const Object* object = _owned[i].get();
    // An object owned once but named under two types stays until both entries are gone.
    if (std::any_of(_services.begin(), _services.end(),
                    [&](const auto& entry) { return entry.second.Service.Get() == object; })) {
      ++i;
    } else {
      FreeLater(std::move(_owned[i]));
      _owned.erase(_owned.begin() + ptrdiff_t(i));
    }
  }
}

void ServiceLocator::Clear() {
  while (!_owned.empty()) {
    // Taken off the list before it is destroyed, so its destructor finds the list in order.
    const std::unique_ptr<Object> last = std::move(_owned.back());
    _owned.pop_back();
  }
  _services.clear();
}

namespace CoreServices {
ServiceLocator& Locator() {
  static ServiceLocator s_services;
  static const SessionReset s_coreServicesReset([] { s_services.Clear(); });
  return s_services;
}

void Remove(const ServiceType& type, Ref<Object> service, bool disposing) {
  if (Locator().Get(type) != service) return;
  if (disposing)
    if (const Ref<IDisposable> disposable = service.As<IDisposable>()) disposable->Dispose();
  Locator().Set(type, nullptr);
}
}  // namespace CoreServices
