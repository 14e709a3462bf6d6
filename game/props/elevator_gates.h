#pragma once
// ElevatorGates: they stand open while somebody is in the cage, and while a finger holds a doll before it. A tap lets
// them look out whether anybody is there.
//
//   "ElevatorGates": { "Anchor": "Cage/Place", "Hinges": ["Cage/Model/GateLeft", "Cage/Model/GateRight"] }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "ElevatorGates.LookOut" }]
//
// During a ride they are shut.
#include <vector>

#include "game/core/time/timer.h"
#include "game/scene/attachments/attachment_graph.h"
#include "scene/component.h"

class Authoring;
class Hinge;
struct DragAndDropGameEvent;

class ElevatorGates : public Component {
  DESCRIBED;

 public:
  void LookOut();
  void SetRiding(bool isRiding);

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  void OnDragAndDropGameEvent(const DragAndDropGameEvent& event);
  bool IsSomebodyNear() const;
  void Update();
  void StayOpenFor(float seconds);
  void Author(Authoring& authoring);

  Ref<IAnchor> _anchor;
  std::vector<Ref<Hinge>> _hinges;
  Event<> _opened, _closed;

  std::vector<Ref<SceneObject>> _held;  // dolls, by fingers
  AutoTimer _staying{this};
  bool _isRiding = false, _isOpen = false, _isSomebodyNear = false;
};
