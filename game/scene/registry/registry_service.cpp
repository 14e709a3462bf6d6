#include "game/scene/registry/registry_service.h"

#include "game/core/services/core_services.h"
#include "object/log.h"
#include "render/camera.h"

void RegistryService::Add(const std::string& key, Ref<Object> value) {
  Ref<Object>& item = _items[key];
  if (item && item != value) return Log::Error("ID already exists", value);
  item = value;
}

void RegistryService::Remove(std::string_view key, Ref<Object> value) {
  const auto item = _items.find(key);
  if (item != _items.end() && (!item->second || item->second == value)) _items.erase(item);
}

Ref<Object> RegistryService::Find(std::string_view key) const {
  const auto item = _items.find(key);
  return item == _items.end() ? Ref<Object>() : item->second;
}

Ref<Camera> RoomCamera() {
  const auto registry = CoreServices::Get<IRegistryService>();
  const Ref<SceneObject> camera = registry ? registry->Get<SceneObject>("StageCamera") : nullptr;
  return camera ? camera->GetComponent<Camera>() : nullptr;
}
