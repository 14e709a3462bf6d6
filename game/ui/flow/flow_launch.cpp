// The flow's ends towards the device: the first screen, the back key, the cloud.
#include "device/device.h"
#include "game/core/services/zezozeda.h"
#include "game/persistence/saves/save_manager.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/visuals/cameras/camera_manager.h"
#include "render/camera.h"

namespace {
constexpr const char* StartScene = "Initialization";
}  // namespace

// Asks after each change of screens to offer the cloud what has changed. That does nothing: it has been offered
// already.
class CloudSyncListener : public Observer {
 public:
  bool AllowPushCloudValues = false;

  void OnNotify(ISubject&, const std::any& args) override {
    const auto* parameters = std::any_cast<FlowParameters>(&args);
    // Notices whose args are not FlowParameters give a null pointer here and are passed over.
    if (AllowPushCloudValues && parameters && parameters->Find(ActionNode::FromParam))
      SaveManager::Instance().PushCloudValues();
  }
};

void FlowManager::OnWake() {
  SingletonComponent::OnWake();
  _cloudSyncListener = OwnObject().AddComponent<CloudSyncListener>();
  RegisterObserver(_cloudSyncListener);
}

void FlowManager::SetCloudSyncOnSceneChangeEnabled(bool isEnabled) {
  // The listener is made in OnWake. A setting made before that is dropped, and pushing stays off.
  if (_cloudSyncListener) _cloudSyncListener->AllowPushCloudValues = isEnabled;
}

void FlowManager::Launch() {
  if (_initialViewKey.empty()) {
    Zezozeda::LogError("FlowManager", "Cannot launch flow. m_InitialViewKey is null/empty. Was Initialize() called?");
  } else if (_definitions.FindView(_initialViewKey)) {
    // A key that no definition knows opens nothing and logs nothing; only an empty key is
    // reported.
    OpenFirst(_initialViewKey);
  }
}

void FlowManager::Launch(const std::string& path, const std::string& overridesPath, const std::string& initialViewKey) {
  Initialize(path, overridesPath, initialViewKey);
  Launch();
}

void FlowManager::LaunchWithAction(const std::string& path, const std::string& initialViewKey, bool clearsViews,
                                   OnViewDisplayed displayed, const std::string& actionKey,
                                   const FlowParameters& parameters) {
  SetDefinitions(FlowDefinitions::Load(path));
  while (clearsViews && !_viewStack.empty()) PopView(true);
  RefreshOverlay();
  if (!_definitions.FindView(initialViewKey)) return;
  // The view opens long after this call may have returned, so key and parameters are captured by
  // value. `displayed` runs first: if it leaves the flow busy, the action that follows is dropped,
  // or queued if its definition says so.
  OpenFirst(initialViewKey, [this, displayed = std::move(displayed), actionKey, parameters] {
    if (displayed) displayed();
    if (!actionKey.empty()) TriggerAction(actionKey, parameters);
  });
}

void FlowManager::LaunchFromScene(Scene scene) {
  if (scene.Name() == StartScene) return Launch();
  const auto& views = _definitions.Views;
  const auto view = std::find_if(views.begin(), views.end(), [&](auto& known) { return known->Name == scene.Name(); });
  if (view == views.end()) return;
  // This lasts: a later Launch() without arguments opens the same view again, until Initialize
  // names another.
  _initialViewKey = (*view)->Key;
  // Held before the unloading, which may take the scene's own picture away, and not only from
  // OpenFirst, which runs after it.
  HoldPicture(true);
  Scenes::Unload(scene).Completed().Add(this, [this] { Launch(); });
}

// Directly: there is no view yet that could ask for it.
void FlowManager::OpenFirst(const std::string& viewKey, OnViewDisplayed displayed) {
  // The action is made by hand and names nothing but its view, so TriggerAction is passed by: no
  // busy check, no view asked for consent, none told to close. Callers must see to it that the key
  // is defined and no other change is running.
  auto action = std::make_shared<ActionNode>();
  action->View = viewKey;
  action->Overlay = false;
  _current = std::make_shared<Change>(Change{std::move(action), {}, std::move(displayed), SceneMode::Add});
  HoldPicture(true);
  StartDisplay();
}

// With nothing to draw the main camera would clear the screen. Held, the last picture stays until a view stands.
void FlowManager::HoldPicture(bool holds) {
  // Asking twice is harmless. LaunchFromScene holds the picture, OpenFirst asks again a little
  // later, and the second call ends here.
  if (holds == _isPictureHeld || CameraManager::IsInstanceNull()) return;
  _isPictureHeld = holds;
  if (const Ref<Camera> camera = CameraManager::Instance().MainCamera()) camera->SetEnabled(!holds);
}

void FlowManager::ResetActiveScene() {
  for (const Scene& scene : Scenes::All())
    if (scene.Name() == StartScene) Scenes::SetActive(scene);
}

void FlowManager::OnOrientationChange(const std::string& message) {
  OrientationChanged(message == "PORTRAIT" ? Orientation::Portrait : Orientation::LandscapeLeft);
}

void FlowManager::SetBackButton(Ref<IButton> button) {
  // The old button must let go first, or it would still lead here after being replaced. Setting
  // the same button again leaves one handler, not two, and a null button just ends the listening.
  if (_backButton) _backButton->Released.Remove(this, &FlowManager::OnBackButtonReleased);
  _backButton = button;
  if (_backButton) _backButton->Released.Add(this, &FlowManager::OnBackButtonReleased);
}

bool FlowManager::IsTouchInputEnabled() {
  return !TouchManager::IsInstanceNull() && TouchManager::Instance().IsHandlingTouches();
}

void FlowManager::OnBackButtonReleased() {
  const std::shared_ptr<const ViewNode> current = CurrentViewNode();
  // Below a loading screen, a screen may answer fingers already.
  if (!IsTouchInputEnabled() || !current || IsLoadingScreenActive()) return;
  // The order is the rule: a listener shuts out the screen's definition altogether, and
  // ExitsOnBack shuts out DefaultAction. A screen that exits on back does nothing here while no
  // quit dialog is set.
  if (!BackButtonReleased.IsEmpty()) return BackButtonReleased();
  if (current->ExitsOnBack) {
    if (_quitDialog) _quitDialog->Show();
  } else if (!current->DefaultAction.empty()) {
    TriggerAction(current->DefaultAction);
  }
}
