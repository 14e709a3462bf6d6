// RegistryTransformAimConstraint: finds the target of an AimConstraint by its key in the room's registry. Without a key
// it is the camera: so a flower faces whoever looks at it.
//
//   "AimConstraint": { "Active": false }, "RegistryTransformAimConstraint": { "AimConstraint": "AimConstraint" }
#include "animation/transform_constraints.h"
#include "game/core/services/core_services.h"
#include "game/scene/registry/registry_service.h"
#include "object/type.h"

class RegistryTransformAimConstraint : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    if (_aimConstraint && _addWorldRotationOffset) _aimConstraint->RotationOffset += OwnObject().Angles();
  }
  void OnEnabled() override {
    if (!_aimConstraint) return;
    std::vector<WeightedTransform>& sources = _aimConstraint->Sources;
    if (sources.empty()) sources.emplace_back();
    if (const auto registry = CoreServices::Get<IRegistryService>(); registry && !sources[0].Transform)
      sources[0] = {registry->Get<SceneObject>(_registryKey)};
    _aimConstraint->Active = bool(sources[0].Transform);
  }
  void OnDisabled() override {
    if (_aimConstraint) _aimConstraint->Active = false;
  }

 private:
  std::string _registryKey = "StageCamera";
  Ref<AimConstraint> _aimConstraint;
  bool _addWorldRotationOffset = true;
};

TYPE(RegistryTransformAimConstraint, "Vantor.Game.Rotation.RegistryTransformAimConstraint") {
  type.Base<Component>();
  type.Field("RegistryKey", &RegistryTransformAimConstraint::_registryKey);
  type.Field("AimConstraint", &RegistryTransformAimConstraint::_aimConstraint);
  type.Field("AddWorldRotationOffset", &RegistryTransformAimConstraint::_addWorldRotationOffset);
}
