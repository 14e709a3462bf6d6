// LightDirOverrider: stands on a camera whose picture is lit from another side than the room.
//
//   "LightDirOverrider": { "LightDir": "Lamp" }     // the light goes where that looks; none: where the camera does
#include "object/type.h"
#include "render/camera.h"
#include "render/shader.h"

class LightDirOverrider : public Component, public ICameraListener {
  DESCRIBED;

 public:
  void OnBeforeRender() override {
    const SceneObject& light = _lightDir ? *_lightDir : OwnObject();
    Shaders::SetGlobal(LightDirOverride, Vec4(light.Rotation() * Vec3(0, 0, -1), 0));
  }
  void OnAfterRender() override { Shaders::SetGlobal(LightDirOverride, Vec4(0)); }

 private:
  static constexpr NameHash LightDirOverride = "_LightDirOverride";
  Ref<SceneObject> _lightDir;
};

TYPE(LightDirOverrider, "Vantor.VIX.LightDirOverrider") {
  type.Base<Component>();
  type.Field("LightDir", &LightDirOverrider::_lightDir);
}
