#pragma once
// What data places to fill the room's registry, and to reach those who are in it.
#include <string>
#include <vector>

#include "game/ui/pointer/event_forwarder.h"
#include "scene/component.h"

class Authoring;

// Its entries are in the registry while it is switched on. It must wake after the room's root, and before whoever asks.
//
//   "RegistryEntryBehaviour": { "Entries": [{ "Key": "StageCamera", "Value": "." }] }
class RegistryEntryBehaviour : public Component {
  DESCRIBED;

 public:
  struct RegistryEntry {
    std::string Key;
    Ref<Object> Value;
  };

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Author(Authoring& authoring);
  std::vector<RegistryEntry> _entries;
};

// Forwards what fingers do to objects that it knows by their keys: those of another scene, or who come later.
//
//   "RegisteredSceneObjectEventForwarder": { "EventMask": ["DragStarted", "DragMoved", "DragEnded"],
//                                            "ReceiverKeys": ["StageCamera"] }
class RegisteredSceneObjectEventForwarder : public EventForwarder {
  DESCRIBED;

 protected:
  void OnWake() override;
  void OnForwarding() override;

 private:
  bool TryAddReceiver(const std::string& key);
  std::vector<std::string> _receiverKeys;
  std::vector<std::string> _delayedKeys;  // nobody has them yet
};
