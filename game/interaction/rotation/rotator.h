#pragma once
// Rotator: turns furniture from one of a few directions to the next, and remembers which.
//
//   "OverlapRotator": { "RotationControls": "props/base/FourSides" },
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "OverlapRotator.RotateToNext" }]
//
// DefaultRotator takes every direction, OverlapRotator only those in which the thing and all that it carries touch
// nothing else.
#include <vector>

#include "assets/asset.h"
#include "game/core/services/generic_data.h"
#include "object/event.h"
#include "scene/component.h"

class Authoring;

struct RotationControls : Asset {
  Vec3 RotationAxis{0, 1, 0};
  std::vector<float> PossibleOrientations;  // degrees about it
  int32_t DefaultIndex = 0;
};

struct RotatorGameEvent {
  Ref<SceneObject> RotatedRootObject;
};

class Rotator : public Component, public IGenericDataReceiver {
  DESCRIBED;

 public:
  Event<Ref<Rotator>> Rotated;

  void RotateToNext();
  void ResetOrientation();       // to the default one, in any case
  void ResetOrientationIndex();  // finds the one in which it stands

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override { Save(); }

 protected:
  virtual bool IsRotationValid(Vec3 target, Vec3 offset) = 0;  // degrees: the direction, and the way there
  SceneObject& Root() const { return _root ? *_root : OwnObject(); }
  void OnWake() override;

 private:
  void Author(Authoring& authoring);
  Vec3 AnglesOf(int index) const;
  void SetOrientation(int index);
  void Save() const;
  std::string SaveKey() const { return "Rotator_OrientationIndex" + _keySuffix; }

  Ref<SceneObject> _root;
  Handle<RotationControls> _rotationControls;
  bool _resetOrientationIndexOnWake = true;
  std::string _keySuffix;  // for the second and later ones of a thing
  int32_t _orientationIndex = 0;
  std::shared_ptr<IGenericData> _data;
};
