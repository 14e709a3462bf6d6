#pragma once
// CharacterLookAt: head and eyes of a doll follow what interests it: what a child holds out to it, else a friend, else
// the child. Its tuft stays upright. It stands on the doll's root, and comes after the clips and before all that
// follows a bone.
//
//   look->SetLookAtTarget(apple);   // while it hovers
//   look->ReleaseLookAt(apple);     // it looks back at the child
//   look->SetWondering(true);       // in turn at both: what is this empty cup for?
#include <optional>

#include "game/stage_characters/looks/turning_bone.h"
#include "game/visuals/meshes/skinned_mesh_utility.h"
#include "scene/component.h"

class Camera;

class CharacterLookAt : public Component {
  DESCRIBED;

 public:
  void SetLookAtEnabled(bool isEnabled) { _isEnabled = isEnabled; }  // up to what the doll does; off at first
  void SetLookAtTarget(SceneObject& target) { _target = target; }
  // Where it looks unless a child holds out something.
  void SetLookAtPoint(std::optional<Vec3> point) { _point = point; }
  void ReleaseLookAt(const SceneObject& target);  // if it looks at another one by now: nothing
  void SetWondering(bool isWondering) { _isWondering = isWondering; }

  // One without a head or eyes looks at nothing.
  void SetupBones(const BoneMap& bones, Ref<SceneObject> model = {});

 protected:
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  std::optional<Vec3> Target();
  Vec3 TowardsChild(Vec3 direction) const;
  bool IsAskingChild() const;
  void TurnEyes(Vec3 point, float seconds);

  float _blendDuration = 0.25f;  // seconds
  TurningBone _head, _leftEye, _rightEye, _tuft;
  // How far beside the point each eye looks, as parts of half their distance: near it, and for each metre further away.
  float _nearEyeSpread = 1, _eyeSpreadPerMetre = 0.14f, _nearDistance = 1;

  bool _isEnabled = false;
  bool _isWondering = false;
  float _weight = 0, _wonderingFor = 0;  // seconds
  float _halfEyeDistance = 0;
  Ref<SceneObject> _target;
  Ref<Camera> _roomCamera;
  std::optional<Vec3> _point;
  Ref<SceneObject> _model;  // turns, while the doll's root does not
};
