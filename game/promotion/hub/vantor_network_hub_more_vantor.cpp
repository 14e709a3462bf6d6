/*
 * Shows a prepared view full screen and afterwards restores what it changed outside itself. Open
 * takes over audio focus handling, the back key and, once faded in, the other cameras;
 * OnClosePressed undoes this and is where every way of closing ends. _isOpen guards both, so each
 * takes effect once per showing. AdDismissed comes last and tells the owner that the window may be
 * thrown away.
 */
#include "game/promotion/hub/vantor_network_hub_more_vantor.h"

#include <algorithm>
#include <limits>

#include "canvas/canvas.h"
#include "device/app.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/core/services/core_services.h"
#include "game/platform/network/internet_reachability.h"
#include "game/promotion/hub/hub_widgets.h"
#include "game/promotion/hub/user_activity.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/ui/widgets/vui_image.h"
#include "game/visuals/cameras/camera_manager.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/screen.h"

TYPE(VantorNetworkHubMoreVantor, "Vantor.VantorNetwork.VantorNetworkHubMoreVantor") {
  type.Base<Component>();
  type.Field("Window", &VantorNetworkHubMoreVantor::_window);
  type.Field("LayoutContainer", &VantorNetworkHubMoreVantor::_layoutContainer);
  type.Field("CloseButton", &VantorNetworkHubMoreVantor::_closeButton);
  type.Field("CanvasGroup", &VantorNetworkHubMoreVantor::_canvasGroup);
  type.Field("Camera", &VantorNetworkHubMoreVantor::_camera);
  type.Field("Header", &VantorNetworkHubMoreVantor::_header);
  type.Field("LocalizedAdText", &VantorNetworkHubMoreVantor::_localizedAdText);
  type.Method("OnClosePressed", &VantorNetworkHubMoreVantor::OnClosePressed);
}

namespace {
constexpr float LongestStay = 30;  // seconds without a way back, whatever a server says
}

int VantorNetworkHubMoreVantor::Priority() const { return std::numeric_limits<int>::max(); }

// These handlers are live from creation, long before Open, so each must cope with a window that is
// not open.
void VantorNetworkHubMoreVantor::OnWake() {
  VantorInternetReachability::Instance().ReachabilityChanged.Add(this,
                                                                 &VantorNetworkHubMoreVantor::OnReachabilityChanged);
  App::Paused.Add(this, &VantorNetworkHubMoreVantor::OnAppPaused);
  CameraManager::OrthographicCameraSizeChanged.Add(this, &VantorNetworkHubMoreVantor::FitCamera);
  Screen::Resized.Add(this, &VantorNetworkHubMoreVantor::FitCamera);
}

void VantorNetworkHubMoreVantor::OnDestroyed() {
  // Listeners go first: closing then still gives back audio, cameras and back key, but no longer
  // calls an owner that has let go of this window.
  AdDismissed.Clear();
  OnClosePressed();
}

void VantorNetworkHubMoreVantor::Open(Ref<MoreVantorView> view, Handle<Texture> header) {
  if (_isOpen) return;
  // Set before CreateLayout, because a view that fails in there closes the window through
  // OnClosePressed, which does nothing unless this is true.
  _isOpen = true;
  AudioManager& audio = AudioManager::Instance();
  // The previous value is kept rather than assumed, and put back on closing.
  _didHandleFocusChange = std::exchange(audio.ShouldHandleFocusChange, false);
  FitCamera();
  _window->SetActive(true);
  if (_header) {
    _header->SetTexture(header);
    _header->OwnObject().SetActive(bool(header));
  }
  if (_localizedAdText) _localizedAdText->UpdateAdText();
  view->CreateLayout();
  // OnClosePressed has already run by now; going on would start routines for a closed window.
  if (!_isOpen) return;  // there was nothing to see
  // A timer of 45 hides the button for 30 seconds, one of 10 for 10; with 0 it is never hidden.
  if (view->CloseButtonTimer() > 0)
    StartRoutine(ShowCloseButtonAfter(std::min(float(view->CloseButtonTimer()), LongestStay)));
  StartRoutine(FadeIn(view->ShouldTurnOffInGameCameras()));
  SetTouchable(true);
}

// Alpha follows the time passed: at 0.05 seconds a frame it goes through 0, 0.25, 0.5 and 0.75.
// The last step sets 1 outright, as frames seldom add up exactly.
Routine VantorNetworkHubMoreVantor::FadeIn(bool turnsOffOtherCameras) {
  constexpr float Seconds = 0.2f;
  for (float passed = 0; passed < Seconds; passed += Time::Delta()) {
    _canvasGroup->SetAlpha(passed / Seconds);
    co_await NextFrame();
  }
  _canvasGroup->SetAlpha(1);
  // Other cameras go off after the fade, since the game shows through until then. If the window
  // closed meanwhile, OnClosePressed has already been through its list, and cameras turned off now
  // would stay off.
  if (turnsOffOtherCameras && _isOpen) TurnOffOtherCameras();
}

// The back key is held off for the same time, because OnBackButtonPressed looks at whether this
// button is active. Losing the network or pausing the app can still close the window.
Routine VantorNetworkHubMoreVantor::ShowCloseButtonAfter(float seconds) {
  _closeButton->SetActive(false);
  co_await Seconds(seconds);
  _closeButton->SetActive(true);
  for (const Ref<UIImageAlpha>& part : _closeButton->GetAllBelow<UIImageAlpha>()) part->StartFadeIn();
}

// Screens stay: a gate that comes over the film may need their camera.
void VantorNetworkHubMoreVantor::TurnOffOtherCameras() {
  const Ref<Camera> screens = CameraManager::Instance().GUICamera();
  for (const Ref<Camera>& camera : Camera::AllEnabled()) {
    if (camera == _camera || camera == screens || camera->Target()) continue;
    camera->SetEnabled(false);
    // Holds just the cameras that were enabled, so closing does not switch on any that were off
    // before.
    _disabledCameras.push_back(camera);
  }
  _camera->Clear = ClearMode::Color;
  _camera->Background = {0, 0, 0, 0};
}

// It sees what the camera of the screens would: a gate on its layer stands where it always does.
void VantorNetworkHubMoreVantor::FitCamera() {
  const Ref<Camera> screens = CameraManager::Instance().GUICamera();
  if (!screens || !_camera) return;
  // CopyFrom overwrites these three, which are the window's own. Clear may also have been changed
  // by TurnOffOtherCameras before a resize brings us here.
  const float depth = _camera->Depth;
  const LayerMask mask = _camera->Mask;
  const ClearMode clear = _camera->Clear;
  _camera->CopyFrom(*screens);
  _camera->Depth = depth;
  _camera->Mask = mask;
  _camera->Clear = clear;
  _camera->OwnObject().SetWorldPose(screens->OwnObject().WorldPose());
}

void VantorNetworkHubMoreVantor::OnClosePressed() {
  // Makes repeated calls harmless, such as a lost network followed by destruction.
  if (!std::exchange(_isOpen, false)) return;
  if (!AudioManager::IsInstanceNull()) AudioManager::Instance().ShouldHandleFocusChange = _didHandleFocusChange;
  for (const Ref<Camera>& camera : _disabledCameras)
    if (camera) camera->SetEnabled(true);
  _disabledCameras.clear();
  TakeBackKey(false);
  if (_window) _window->SetActive(false);
  // Last, because the listener may drop this window; IsOpen is already false, so it can also
  // prepare the next hub.
  AdDismissed();
}

void VantorNetworkHubMoreVantor::SetTouchable(bool isTouchable) {
  if (_canvasGroup) _canvasGroup->SetBlocksRaycasts(isTouchable);
  // Checking _isOpen keeps a late call from taking the back key for a closed window.
  TakeBackKey(isTouchable && _isOpen);
}

void VantorNetworkHubMoreVantor::TakeBackKey(bool takes) {
  const Ref<BackButtonService> service = CoreServices::Get<BackButtonService>();
  if (!service) return;
  takes ? service->AddBackButtonHandler(this) : service->RemoveBackButtonHandler(this);
}

void VantorNetworkHubMoreVantor::OnBackButtonPressed() {
  if (_closeButton && _closeButton->IsActive()) OnClosePressed();
}

void VantorNetworkHubMoreVantor::OnReachabilityChanged(bool isReachable) {
  if (!isReachable) OnClosePressed();
}

void VantorNetworkHubMoreVantor::OnAppPaused() {
  const Ref<IAppDistributor> store = VantorNetworkService::Distributor();
  // A store page in front can pause the app as well, and the hub has to be there when the family
  // returns from it.
  if (!_isOpen || (store && store->StoreViewActive())) return;
  // Added before closing, while the values of this hub are still being collected.
  UserActivity::AddToHubTelemetry("close_reason", "CloseApp");
  OnClosePressed();
}
