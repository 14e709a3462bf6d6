/*
 * Keeps a table of cameras by name and fits them to the screen. The first call of Instance makes
 * the manager, whose OnWake copies the two packaged cameras, registers them and then listens for
 * changes of the screen's size. Cameras registered later can have the limits last calculated
 * applied to them at once. SceneCameraSetup decides by the name of a view which orthographic size
 * the two built-in cameras get, and sets it through the manager.
 */
#include "game/visuals/cameras/camera_manager.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "assets/assets.h"
#include "assets/template.h"
#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"
#include "scene/scenes.h"

TYPE(SceneCameraSetup, "Vantor.Cameras.Layouts.SceneCameraSetup") {
  type.Base<Asset>();
  type.Field("RespectSafeAreas", &SceneCameraSetup::_respectSafeAreas);
  type.Field("DefaultCameraOrthographicSize", &SceneCameraSetup::_defaultCameraOrthographicSize);
  type.Field("MinSupportAspectRatio", &SceneCameraSetup::_minSupportAspectRatio);
  type.Field("OrthographicSize", &SceneCameraSetup::_orthographicSize);
  type.Field("SceneKeys", &SceneCameraSetup::_sceneKeys);
}
TYPE(CameraManager, "Vantor.Cameras.CameraManager") { type.Base<Component>(); }

namespace {
constexpr const char* Folder = "Prefabs/Cameras/";
// The event is static and outlives any manager, so its listeners are dropped by the session reset.
const SessionReset s_cameraManagerReset([] { CameraManager::OrthographicCameraSizeChanged.Clear(); });
}  // namespace

void SceneCameraSetup::RefreshCamerasForScene(std::string_view viewKey) const {
  const Int2 screen = Screen::Size();
  const float shape = float(screen.x) / float(screen.y);
  // The tolerance is so tiny that the shapes must be equal: 1024 by 768 matches 4 / 3 and keeps
  // its present size, while 1920 by 1080 goes on.
  if (!_respectSafeAreas || std::abs(shape - _minSupportAspectRatio) <= std::numeric_limits<float>::denorm_min())
    return;
  // A view that is not listed goes back to the default, which undoes the size of a listed one
  // before it. With 320 in place of 384 the view is 640 units high, not 768, so things look 1.2
  // times as large.
  if (!ContainsKeyForScene(viewKey)) return ReloadDefaults();
  CameraManager::Instance().ChangeOrthographicSize(_orthographicSize);
}

void SceneCameraSetup::ReloadDefaults() const {
  CameraManager::Instance().ChangeOrthographicSize(_defaultCameraOrthographicSize);
}

bool SceneCameraSetup::ContainsKeyForScene(std::string_view viewKey) const {
  return std::find(_sceneKeys.begin(), _sceneKeys.end(), viewKey) != _sceneKeys.end();
}

Event<> CameraManager::OrthographicCameraSizeChanged;
Ref<CameraManager> CameraManager::s_instance;

void CameraManager::Init() {
  // AddComponent has to run OnWake at once, as Instance uses s_instance right after this.
  if (!s_instance)
    Scenes::KeepAcrossLoads(SceneObject::Create("CameraManager").AddComponent<CameraManager>().OwnObject());
}

CameraManager& CameraManager::Instance() {
  Init();
  return *s_instance;
}

void CameraManager::OnWake() {
  // A second manager stops here, without cameras and without listening to the screen.
  if (s_instance) return Log::Warning("CameraManager has already been initialized.", this);
  // Set before the events and the cameras, so that code they reach can call Instance without
  // making another manager.
  s_instance = this;
  _cameraSetup = Packaged::Find<SceneCameraSetup>(std::string(Folder) + "SceneCameraSetup");
  PreAwake();
  MakeCamera("MainCamera");
  MakeCamera("GUICamera");
  // Looked up this once: a camera registered as "MainCamera" later does not change what
  // MainCamera() returns.
  if (const auto main = _cameras.find("MainCamera"); main != _cameras.end()) _mainCamera = main->second;
  PostAwake();
  // Needs both cameras in the table, since it calculates the limits and then applies them to what
  // is registered.
  RecalculateAspect();
  Screen::Resized.Add(this, &CameraManager::RecalculateAspect);
}

void CameraManager::OnDestroyed() {
  PreDestroy();
  // A surplus manager must not clear the entry of the real one. PreDestroy is still told with the
  // instance in place, PostDestroy without it.
  if (s_instance == this) s_instance = nullptr;
  PostDestroy();
}

void CameraManager::MakeCamera(const std::string& name) {
  const Handle<Template> prefab = Packaged::Find<Template>(Folder + name);
  // Without its prefab the name stays unregistered, and looking it up with [] logs an error.
  if (!prefab) return;
  SceneObject& object = Copy(prefab->Root());
  Scenes::KeepAcrossLoads(object);
  if (const Ref<Camera> camera = object.GetComponent<Camera>()) RegisterCamera(name, *camera, true);
}

Ref<Camera> CameraManager::Find(std::string_view name) const {
  // The table compares string views directly, so no string is made for the search.
  const auto found = _cameras.find(name);
  return found == _cameras.end() ? Ref<Camera>() : found->second;
}

Ref<Camera> CameraManager::operator[](std::string_view name) const {
  const Ref<Camera> camera = Find(name);
  if (!camera) Log::Error("Camera is not registered", this);
  return camera;
}

std::vector<std::string> CameraManager::RegisteredKeys() const {
  std::vector<std::string> keys;
  for (const auto& [name, camera] : _cameras) keys.push_back(name);
  return keys;
}

void CameraManager::RegisterCamera(const std::string& name, Camera& camera, bool applyAspect) {
  if (name.empty()) return Log::Error("Cannot register a camera with a null or empty string name.", this);
  // The first owner keeps the name, even if its camera is gone, until UnregisterCamera frees it. A
  // refused camera is left as it was, its aspect included.
  if (_cameras.contains(name)) return Log::Error("Camera with this name already exists!", this);
  if (applyAspect) ApplyAspect(camera);
  _cameras.emplace(name, camera);
}

void CameraManager::UnregisterCamera(std::string_view name, Ref<Camera> camera) {
  const auto found = _cameras.find(name);
  if (found == _cameras.end()) return Log::Warning("Camera already removed!", this);
  // A camera that was refused a name can still unregister itself without removing the one that
  // holds it. An entry whose camera is gone may be removed by anyone.
  if (!found->second || found->second == camera) _cameras.erase(found);
}

void CameraManager::RecalculateAspect() {
  const Handle<CameraAspect> limits = Packaged::Find<CameraAspect>(std::string(Folder) + "CameraAspect");
  // Without limits the cameras keep the aspect they have.
  if (!limits) return;
  _cameraResizer.CalculateAspect(*limits, Vec2(Screen::Size()));
  for (const auto& [name, camera] : _cameras)
    if (camera) ApplyAspect(*camera);
}

void CameraManager::ChangeOrthographicSize(float size) {
  for (const char* name : {"MainCamera", "GUICamera"})
    if (const auto found = _cameras.find(name); found != _cameras.end() && found->second)
      found->second->OrthographicSize = size;
  // Told even if the size is the same or neither camera exists.
  OrthographicCameraSizeChanged();
}

void CameraManager::SetAllCamerasEnabled(bool enabled, const std::vector<std::string>& butNot) {
  for (const auto& [name, camera] : _cameras)
    if (camera && std::find(butNot.begin(), butNot.end(), name) == butNot.end()) camera->SetEnabled(enabled);
}
