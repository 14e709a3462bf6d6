#pragma once
// Container: a part of a prop that opens and shuts on all its hinges at once, and may hide what is in it.
//
//   "Container": { "Hinges": ["LeafLeft", "LeafRight"] }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "Container.Toggle" }]
//
// It is found open as long as the room has not been left, or always, if SaveStatusBetweenSessions says so.
#include <vector>

#include "game/core/services/generic_data.h"
#include "game/interaction/containers/hinge.h"
#include "render/enclosure.h"

enum class ContainerStatus { Closed, Closing, Opened, Opening };

class Container : public Component, public IGenericDataReceiver {
  DESCRIBED;

 public:
  Event<Ref<Container>> StatusChanged;
  Event<> Opened, Closed;  // it has begun to

  ContainerStatus Status() const { return _status; }
  bool IsOpen() const { return _status == ContainerStatus::Opened || _status == ContainerStatus::Opening; }
  void Open() { Move(true); }
  void Close() { Move(false); }
  void Toggle() { Move(!IsOpen()); }
  void Shut();  // at once and without a sound
  // For what moves by a clip instead of hinges: it has come to its end.
  void OnHingesOpened() { SetStatus(ContainerStatus::Opened); }
  void OnHingesClosed() { SetStatus(ContainerStatus::Closed); }

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override;
  void DataOutOfScope() override {}

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Move(bool isOpen);
  void Save(bool isOpen);
  bool IsFoundOpen() const;
  void PoseHinges(bool isOpen);
  void OnHingeAnimationDone(Ref<Hinge> hinge);
  void SetStatus(ContainerStatus status);
  std::string SaveKey(const char* key) const;  // of a prop's second container with the name of its object
  void Author(Authoring& authoring);

  std::vector<Ref<Hinge>> _hinges, _animatingHinges;
  bool _saveStatusBetweenSessions = false;
  ContainerStatus _status = ContainerStatus::Closed;
  std::shared_ptr<IGenericData> _data;
};

// Shows what is in a container only while that is not shut.
class ContainerContentsToggle : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnStatusChanged();
  void ShowContents();
  void Author(Authoring& authoring);

  Ref<Container> _container;
  std::vector<Ref<SceneObject>> _contents;
  bool _toggleContentsOnStatusChange = true;
};

// The walls round what a container shuts. Behind a shut door nothing is drawn.
//
//   "ContainerEnclosure:door": { "Container": "Model/Door", "Size": [0.6, 0.86, 0.5], "Center": [0, 0.46, 0] }
class ContainerEnclosure : public Enclosure {
  DESCRIBED;

 public:
  bool ShutsIn(const SceneObject& thing) const;  // or is about to

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnStatusChanged();
  Ref<Container> _container;
};

// On things that burn or open: they hear when a door or a drawer shuts on them, before anything would stick out.
//
//   "wire": [{ "on": "Stowable.Stowed", "call": "StateToggle.SetState", "with": "Out" }]
class Stowable : public Component {
  DESCRIBED;

 public:
  Event<> Stowed;

 protected:
  void OnStart() override;
};
