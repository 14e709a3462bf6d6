#pragma once
// CameraManager: knows cameras by name, and owns the two that live for the whole run: "MainCamera", behind everything,
// and "GUICamera", which shows the screens. One unit before the latter is one pixel of the design, 768 high.
//
//   canvas.SetWorldCamera(CameraManager::Instance().GUICamera());
//   CameraManager::Instance().RegisterCamera("StageCamera", camera, true);
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/visuals/cameras/camera_size.h"
#include "object/event.h"
#include "scene/component.h"

class Camera;

// Which screens are shown larger: the packaged "Prefabs/Cameras/SceneCameraSetup".
class SceneCameraSetup : public Asset {
  DESCRIBED;

 public:
  void RefreshCamerasForScene(std::string_view viewKey) const;
  void ReloadDefaults() const;
  bool ContainsKeyForScene(std::string_view viewKey) const;

 private:
  bool _respectSafeAreas = true;
  float _defaultCameraOrthographicSize = 384, _orthographicSize = 320;
  float _minSupportAspectRatio = 4 / 3.0f;  // screens of this shape show everything at the same size
  std::vector<std::string> _sceneKeys;      // the views that use _orthographicSize
};

class CameraManager : public Component {
 public:
  static void Init();  // made on first use, and kept across scene loads
  static CameraManager& Instance();
  static bool IsInstanceNull() { return !s_instance; }

  static Event<> OrthographicCameraSizeChanged;
  Event<> PreAwake, PostAwake, PreDestroy, PostDestroy;  // around the making of its two cameras, and its own end

  Ref<Camera> Find(std::string_view name) const;
  Ref<Camera> operator[](std::string_view name) const;  // with an error in the log if there is none
  Ref<Camera> MainCamera() const { return _mainCamera; }
  Ref<Camera> GUICamera() const { return (*this)["GUICamera"]; }
  std::vector<std::string> RegisteredKeys() const;

  void RegisterCamera(const std::string& name, Camera& camera, bool applyAspect);
  void UnregisterCamera(std::string_view name, Ref<Camera> camera);  // nothing if another one bears the name
  void ApplyAspect(Camera& camera) const { _cameraResizer.Apply(camera); }
  void RecalculateAspect();  // after the screen has changed its size
  void ChangeOrthographicSize(float size);
  void SetAllCamerasEnabled(bool enabled, const std::vector<std::string>& butNot = {});

  Handle<SceneCameraSetup> CameraSetup() const { return _cameraSetup; }
  void SetCameraSetup(Handle<SceneCameraSetup> setup) { _cameraSetup = std::move(setup); }

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void MakeCamera(const std::string& name);

  static Ref<CameraManager> s_instance;
  std::map<std::string, Ref<Camera>, std::less<>> _cameras;
  Ref<Camera> _mainCamera;
  CameraSizeCalculator _cameraResizer;
  Handle<SceneCameraSetup> _cameraSetup;
};
