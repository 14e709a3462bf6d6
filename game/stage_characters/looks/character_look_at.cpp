#include "game/stage_characters/looks/character_look_at.h"

#include <algorithm>
#include <cmath>

#include "game/characters/character_instance.h"
#include "game/core/services/core_services.h"
#include "game/scene/registry/registry_service.h"
#include "game/stage_characters/character_handler.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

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

void CharacterLookAt::SetupBones(const BoneMap& bones) {
  const auto find = [&](const char* name) {
    const auto found = bones.find(name);
    return found == bones.end() ? Ref<SceneObject>() : found->second;
  };
  _head.Bone = find("Head_skn");
  _leftEye.Bone = find("Eye_L_skn");
  _rightEye.Bone = find("Eye_R_skn");
  _tuft.Bone = find("Hair_01_skn");
  if (!_head.Bone || !_leftEye.Bone || !_rightEye.Bone) {
    Log::Warning("It has no head or eyes to look with", this);
    _head.Bone = {};
    return;
  }
  _halfEyeDistance = glm::distance(_leftEye.Bone->Position(), _rightEye.Bone->Position()) / 2;
}

void CharacterLookAt::OnStart() {
  const auto handler = GetComponent<CharacterHandler>();
  const Ref<ICharacterInstance> character = handler ? handler->CharacterInstance() : nullptr;
  if (character) SetupBones(character->BonesMap());
}

void CharacterLookAt::ReleaseLookAt(const SceneObject& target) {
  if (_target.Get() == &target) _target = {};
}

bool CharacterLookAt::IsAskingChild() const {
  constexpr float Glance = 0.9f;  // seconds
  return std::fmod(_wonderingFor, 2 * Glance) > Glance;
}

Ref<SceneObject> CharacterLookAt::Target() {
  if (_target && !IsAskingChild()) return _target;
  const auto registry = _stageCamera ? nullptr : CoreServices::Get<IRegistryService>();
  if (registry) _stageCamera = registry->Get<SceneObject>("StageCamera");
  return _stageCamera;
}

void CharacterLookAt::OnLateUpdate() {
  if (!_head.Bone) return;
  const float seconds = Time::Delta();
  const float step = _blendDuration > 0 ? seconds / _blendDuration : 1;
  const bool wasLooking = _weight > 0;
  _wonderingFor = _isWondering ? _wonderingFor + seconds : 0;
  _weight = std::clamp(_weight + (_isEnabled ? step : -step), 0.0f, 1.0f);
  const Ref<SceneObject> target = _weight > 0 ? Target() : nullptr;
  if (!target) return;

  const Quat doll = OwnObject().Rotation();
  if (!wasLooking)
    for (TurningBone* bone : {&_head, &_leftEye, &_rightEye, &_tuft})
      if (bone->Bone) bone->Restart(doll);

  const Vec3 point = target->Position();
  const Vec3 leaning = _head.Bone->Rotation() * Vec3(0, 1, 0);  // as the clips tilt it
  _head.Turn(doll, _head.Limited(doll, point - _head.Bone->Position()), leaning, seconds, _weight);
  TurnEyes(point, seconds);
  if (!_tuft.Bone) return;
  const Vec3 upright = doll * Vec3(0, 1, 0), face = _head.Bone->Rotation() * Vec3(0, 0, 1);
  _tuft.Turn(doll, face - upright * glm::dot(face, upright), upright, seconds, _weight);
}

void CharacterLookAt::TurnEyes(Vec3 point, float seconds) {
  const Quat doll = OwnObject().Rotation(), head = _head.Bone->Rotation();
  const float distance = glm::distance(_head.Bone->Position(), point);
  const float spread = distance < _nearDistance ? _nearEyeSpread : distance * _eyeSpreadPerMetre;
  const Vec3 aside = doll * Vec3(spread * _halfEyeDistance, 0, 0);
  const auto turn = [&](TurningBone& eye, Vec3 seen) {
    eye.Turn(doll, eye.Limited(head, seen - eye.Bone->Position()), head * Vec3(0, 1, 0), seconds, _weight);
  };
  turn(_leftEye, point - aside);
  turn(_rightEye, point + aside);
}
