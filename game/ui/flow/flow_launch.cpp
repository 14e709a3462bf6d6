// The flow's ends towards the device: the first screen, and the back key.
#include "game/core/services/zezozeda.h"
#include "game/touch/camera_manager.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "render/camera.h"

void FlowManager::Launch() {
  if (_initialViewKey.empty()) {
    Zezozeda::LogError("FlowManager", "Cannot launch flow. m_InitialViewKey is null/empty. Was Initialize() called?");
  } else if (_definitions.FindView(_initialViewKey)) {
    OpenFirst(_initialViewKey);
  }
}

void FlowManager::LaunchFromScene(Scene scene) {
  if (scene.Name() == "Initialization") return Launch();
  const auto& views = _definitions.Views;
  const auto view = std::find_if(views.begin(), views.end(), [&](auto& known) { return known->Name == scene.Name(); });
  if (view == views.end()) return;
  _initialViewKey = (*view)->Key;
  HoldPicture(true);
  Scenes::Unload(scene).Completed().Add(this, &FlowManager::Launch);
}

// Directly: there is no view yet that could ask for it.
void FlowManager::OpenFirst(const std::string& viewKey) {
  auto action = std::make_shared<ActionNode>();
  action->View = viewKey;
  action->Overlay = false;
  _current = std::make_shared<Change>(Change{std::move(action), {}, {}, SceneMode::Add});
  HoldPicture(true);
  StartDisplay();
}

// With nothing to draw the main camera would clear the screen. Held, the last picture stays until a view stands.
void FlowManager::HoldPicture(bool holds) {
  if (holds == _isPictureHeld || CameraManager::IsInstanceNull()) return;
  _isPictureHeld = holds;
  if (const Ref<Camera> camera = CameraManager::Instance().MainCamera()) camera->SetEnabled(!holds);
}

void FlowManager::SetBackButton(Ref<IButton> button) {
  if (_backButton) _backButton->Released.Remove(this, &FlowManager::OnBackButtonReleased);
  _backButton = button;
  if (_backButton) _backButton->Released.Add(this, &FlowManager::OnBackButtonReleased);
}

bool FlowManager::IsTouchInputEnabled() {
  return !TouchManager::IsInstanceNull() && TouchManager::Instance().IsHandlingTouches();
}

void FlowManager::OnBackButtonReleased() {
  const std::shared_ptr<const ViewNode> current = CurrentViewNode();
  if (!IsTouchInputEnabled() || !current) return;
  if (!BackButtonReleased.IsEmpty()) return BackButtonReleased();
  if (current->ExitsOnBack) {
    if (_quitDialog) _quitDialog->Show();
  } else if (!current->DefaultAction.empty()) {
    TriggerAction(current->DefaultAction);
  }
}
