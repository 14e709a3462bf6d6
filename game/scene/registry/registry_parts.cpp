#include "game/scene/registry/registry_parts.h"

#include "authored/authoring.h"
#include "game/core/services/core_services.h"
#include "game/scene/registry/registry_service.h"
#include "object/log.h"
#include "object/type.h"

void RegistryEntryBehaviour::OnEnabled() {
  if (const auto registry = CoreServices::Get<IRegistryService>())
    for (const RegistryEntry& entry : _entries) registry->Add(entry.Key, entry.Value);
}

void RegistryEntryBehaviour::OnDisabled() {
  if (const auto registry = CoreServices::Get<IRegistryService>())
    for (const RegistryEntry& entry : _entries) registry->Remove(entry.Key, entry.Value);
}

void RegistryEntryBehaviour::Author(Authoring& authoring) {
  for (const RegistryEntry& entry : _entries)
    if (entry.Key.empty() || !entry.Value) authoring.Mistake("Entries", "each needs a key and a value");
}

void RegisteredSceneObjectEventForwarder::OnWake() {
  for (const std::string& key : _receiverKeys)
    if (!key.empty() && !TryAddReceiver(key)) _delayedKeys.push_back(key);
}

void RegisteredSceneObjectEventForwarder::OnForwarding() {
  std::erase_if(_delayedKeys, [this](const std::string& key) {
    if (TryAddReceiver(key)) return true;
    Log::Error(OwnObject().Name() + " forwards to \"" + key + "\", which is not in the registry. Investigate why.",
               OwnObject());
    return false;
  });
}

bool RegisteredSceneObjectEventForwarder::TryAddReceiver(const std::string& key) {
  const auto registry = CoreServices::Get<IRegistryService>();
  const Ref<SceneObject> receiver = registry ? registry->Get<SceneObject>(key) : nullptr;
  if (receiver) AddReceiver(*receiver);
  return bool(receiver);
}

TYPE(RegistryEntryBehaviour::RegistryEntry, "Vantor.Game.Registration.RegistryEntry") {
  type.Field("Key", &RegistryEntryBehaviour::RegistryEntry::Key);
  type.Field("Value", &RegistryEntryBehaviour::RegistryEntry::Value);
}

TYPE(RegistryEntryBehaviour, "Vantor.Game.Registration.RegistryEntryBehaviour") {
  type.Base<Component>();
  type.Field("Entries", &RegistryEntryBehaviour::_entries);
  type.Authoring(&RegistryEntryBehaviour::Author);
}

TYPE(RegisteredSceneObjectEventForwarder, "Vantor.Game.Registration.RegisteredSceneObjectEventForwarder") {
  type.Base<EventForwarder>();
  type.Field("ReceiverKeys", &RegisteredSceneObjectEventForwarder::_receiverKeys);
}
