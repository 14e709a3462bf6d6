/*
 * Turns the head, the eyes and the tuft of a doll towards one point, on top of what the clips
 * wrote, with a weight that fades in and out. SetupBones has to find the head and both eyes first.
 * In each frame a target is chosen, then the head turns, then the eyes within limits that count
 * from the turned head, and last the tuft, which takes its direction from the new face. This order
 * must stay, as each step reads the result of the one before.
 */
#include "game/stage_characters/looks/character_look_at.h"

#include <algorithm>
#include <cmath>

#include "game/characters/character_instance.h"
#include "game/scene/registry/registry_service.h"
#include "game/stage_characters/character_handler.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(CharacterLookAt, "Vantor.VIX.Characters.Rig.CharacterLookAt") {
  type.Base<Component>();
  type.Order(-5);  // clothes and held things follow the bones that it turns
  type.Field("BlendDuration", &CharacterLookAt::_blendDuration).NonNegative();
  type.Field("Head", &CharacterLookAt::_head);
  type.Field("LeftEye", &CharacterLookAt::_leftEye);
  type.Field("RightEye", &CharacterLookAt::_rightEye);
  type.Field("Tuft", &CharacterLookAt::_tuft);
  type.Field("NearEyeSpread", &CharacterLookAt::_nearEyeSpread);
  type.Field("EyeSpreadPerMetre", &CharacterLookAt::_eyeSpreadPerMetre);
  type.Field("NearDistance", &CharacterLookAt::_nearDistance);
}

void CharacterLookAt::SetupBones(const BoneMap& bones, Ref<SceneObject> model) {
  _model = model ? model : Ref<SceneObject>(OwnObject());
  const auto find = [&](const char* name) {
    const auto found = bones.find(name);
    return found == bones.end() ? Ref<SceneObject>() : found->second;
  };
  _tuft.Bone = find("Hair_01_skn");
  for (const auto& [part, name] :
       {std::pair(&_head, "Head_skn"), {&_leftEye, "Eye_L_skn"}, {&_rightEye, "Eye_R_skn"}}) {
    part->Bone = find(name);
    if (part->Bone) continue;
    // An empty head bone is what switches OnLateUpdate off, so it is cleared even if only an eye
    // is missing. The tuft may be missing without harm.
    _head.Bone = {};
    return Log::Error(std::string("Can't get a bone ") + name + " to set up a look at data.", this);
  }
  _halfEyeDistance = glm::distance(_leftEye.Bone->Position(), _rightEye.Bone->Position()) / 2;
}

void CharacterLookAt::OnStart() {
  const auto handler = GetComponent<CharacterHandler>();
  const Ref<ICharacterInstance> character = handler ? handler->CharacterInstance() : nullptr;
  if (character) SetupBones(character->BonesMap(), character->Root());
}

void CharacterLookAt::ReleaseLookAt(const SceneObject& target) {
  if (_target.Get() == &target) _target = {};
}

bool CharacterLookAt::IsAskingChild() const {
  constexpr float Glance = 0.9f;  // seconds
  // A cycle of 1.8 seconds, the first half for the target and the second for the child: 1.0 is the
  // child's turn, 2.0 the target's again. Without wondering the time is 0, so the target keeps its
  // gaze.
  return std::fmod(_wonderingFor, 2 * Glance) > Glance;
}

std::optional<Vec3> CharacterLookAt::Target() {
  if (_target && !IsAskingChild()) return _target->Position();
  // Passed over while a target is set, so that in the child's turn the doll looks at the camera
  // and not at this point.
  if (_point && !_target) return _point;
  if (!_roomCamera) _roomCamera = RoomCamera();
  return _roomCamera ? std::optional(_roomCamera->OwnObject().Position()) : std::nullopt;
}

// As on a stage: however far a doll has turned, a child sees its face.
Vec3 CharacterLookAt::TowardsChild(Vec3 direction) const {
  constexpr float Aside = 0.45f, Ahead = 0.85f;
  const Quat stage = OwnObject().Rotation();
  const Vec3 way = glm::conjugate(stage) * direction;
  // In the space of the doll's root, (-1, 0, -0.5) becomes (-0.45, 0, 0.85). Sideways the result
  // is never more than about 28 degrees off the root's forward.
  return stage * Vec3(std::clamp(way.x, -Aside, Aside), way.y, std::max(way.z, Ahead));
}

void CharacterLookAt::OnLateUpdate() {
  if (!_head.Bone) return;
  const float seconds = Time::Delta();
  const float step = _blendDuration > 0 ? seconds / _blendDuration : 1;
  // Read before the weight changes: the bones restart only in the frame in which it leaves 0.
  const bool wasLooking = _weight > 0;
  _wonderingFor = _isWondering ? _wonderingFor + seconds : 0;
  _weight = std::clamp(_weight + (_isEnabled ? step : -step), 0.0f, 1.0f);
  const std::optional<Vec3> target = _weight > 0 ? Target() : std::nullopt;
  if (!target) return;

  const Quat stage = OwnObject().Rotation(), doll = _model->Rotation();
  if (!wasLooking)
    for (TurningBone* bone : {&_head, &_leftEye, &_rightEye, &_tuft})
      if (bone->Bone) bone->Restart(stage);

  const Vec3 point = *target;
  const Vec3 leaning = _head.Bone->Rotation() * Vec3(0, 1, 0);  // as the clips tilt it
  // Two limits in turn: what the head can do, seen from the model, which may have turned, and then
  // what still shows the face, seen from the root.
  _head.Turn(stage, TowardsChild(_head.Limited(doll, point - _head.Bone->Position())), leaning, seconds, _weight);
  TurnEyes(point, seconds);
  if (!_tuft.Bone) return;
  const Vec3 upright = stage * Vec3(0, 1, 0), face = _head.Bone->Rotation() * Vec3(0, 0, 1);
  // The face direction without its part along the upright, so the tuft turns with the head but
  // does not nod with it.
  _tuft.Turn(stage, face - upright * glm::dot(face, upright), upright, seconds, _weight);
}

void CharacterLookAt::TurnEyes(Vec3 point, float seconds) {
  const Quat stage = OwnObject().Rotation(), head = _head.Bone->Rotation();
  const float distance = glm::distance(_head.Bone->Position(), point);
  // At a spread of 1 the two points are as far apart as the eyes, so near things do not make the
  // doll squint. With the default values it is 0.28 at a distance of 2.
  const float spread = distance < _nearDistance ? _nearEyeSpread : distance * _eyeSpreadPerMetre;
  const Vec3 aside = stage * Vec3(spread * _halfEyeDistance, 0, 0);
  const auto turn = [&](TurningBone& eye, Vec3 seen) {
    eye.Turn(stage, eye.Limited(head, seen - eye.Bone->Position()), head * Vec3(0, 1, 0), seconds, _weight);
  };
  turn(_leftEye, point - aside);
  turn(_rightEye, point + aside);
}
