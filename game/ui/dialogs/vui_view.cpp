/*
 * Sets up a screen's canvas and opens or shuts it to touches as the view gains and loses the top.
 * When the view is loaded, its parameters choose the style for the widgets below, may remove the
 * canvas's own camera and may change the render mode. From then on OnViewOpened and the two focus
 * methods go through SetReachable, which switches the canvas and the view's own event system
 * together.
 */
#include "game/ui/dialogs/vui_view.h"

#include "data/text.h"
#include "game/ui/input/vui_event_system.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(VUICanvas, "Vantor.VUI.VUICanvas") {
  type.Base<Component>();
  type.Field("RenderModeOnEnable", &VUICanvas::_renderModeOnEnable);
  type.Field("RenderCamera", &VUICanvas::_renderCamera);
}
TYPE(VUIView, "Vantor.VUI.VUIView") {
  type.Base<View>();
  type.Field("Canvas", &VUIView::_canvas);
  type.Field("EventSystem", &VUIView::_eventSystem);
}

namespace {
constexpr const char* DefaultStyle = "UI/Styles/DefaultStyle";

// Works on the text form, so numbers and words both do: "1" and "TRUE" are true, "0" and "yes" are
// false.
bool IsTrue(const std::any& value) {
  const std::string text = TextOf(value);
  const auto number = ParseNumber(text);
  return number ? *number != 0 : Compare(text, "true", TextOrder::IgnoreCase) == 0;
}
}  // namespace

void VUICanvas::OnWake() {
  if (const Ref<Canvas> canvas = GetComponent<Canvas>()) canvas->SetWorldCamera(GetCamera());
}

// Runs at each enabling, so a mode or depth set in the meantime gives way to the authored mode and
// depth 0.
void VUICanvas::OnEnabled() {
  SetRenderMode(_renderModeOnEnable);
  SetDepth(0);
}

Ref<Camera> VUICanvas::GetCamera() const {
  return _renderCamera ? _renderCamera : CameraManager::Instance().GUICamera();
}

void VUICanvas::SetDepth(float depth) {
  const Vec3 position = OwnObject().LocalPosition();
  OwnObject().SetLocalPosition({position.x, position.y, depth});
}

void VUICanvas::SetRenderMode(CanvasMode mode) {
  if (const Ref<Canvas> canvas = GetComponent<Canvas>()) canvas->SetMode(mode);
}

void VUICanvas::DestroyCamera() {
  if (_renderCamera) DestroyLater(Ref<SceneObject>(_renderCamera->OwnObject()));
}

// Without a CanvasGroup the answer is yes, as SetTouchable then has nothing to switch off.
bool VUICanvas::IsTouchable() const {
  const Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
  return !group || group->BlocksRaycasts();
}

void VUICanvas::SetTouchable(bool isTouchable) {
  if (const Ref<CanvasGroup> group = GetComponent<CanvasGroup>()) group->SetBlocksRaycasts(isTouchable);
}

void VUIView::OnWake() {
  // The view's own event system stays off until SetReachable turns it on.
  if (_eventSystem) _eventSystem->OwnObject().SetActive(false);
  View::OnWake();
}

void VUIView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  _style = ParseStyleResource(parameters.Find("STYLE"));
  SetStyle(_style);
  const std::any* disablesCamera = parameters.Find("DISABLE_CAMERA");
  if (_canvas && disablesCamera && IsTrue(*disablesCamera)) _canvas->DestroyCamera();
  const std::string mode = parameters.Get<std::string>("CANVAS_RENDER_MODE");
  if (!_canvas || mode.empty()) return;
  // A mode may be given by its name or by its number written as text; the loop accepts the numbers
  // of these three. Anything else throws, by which time the style has been applied and the camera
  // dealt with.
  std::optional<CanvasMode> named = Types::Named<CanvasMode>(mode);
  for (const CanvasMode known : {CanvasMode::ScreenSpaceOverlay, CanvasMode::ScreenSpaceCamera, CanvasMode::WorldSpace})
    if (mode == std::to_string(int(known))) named = known;
  if (!named) throw ArgumentError("CANVAS_RENDER_MODE", "There is no canvas mode " + mode);
  _canvas->SetRenderMode(*named);
}

// Tries a path, then a handle, then the style of VUIStyle, then the default one. The casts give
// null unless the stored type matches exactly, so a value of another type counts as absent. An
// empty handle or a path that finds nothing also falls through to the next choice.
Handle<VUIStyleResource> VUIView::ParseStyleResource(const std::any* value) {
  Handle<VUIStyleResource> style;
  if (const auto* path = value ? std::any_cast<std::string>(value) : nullptr; path && !path->empty())
    style = Packaged::Find<VUIStyleResource>(*path);
  if (const auto* given = value ? std::any_cast<Handle<VUIStyleResource>>(value) : nullptr) style = *given;
  if (const Ref<VUIStyle> ofAll = VUIStyle::Instance(); !style && ofAll) style = ofAll->Style();
  return style ? style : Packaged::Find<VUIStyleResource>(DefaultStyle);
}

void VUIView::SetStyle(const Handle<VUIStyleResource>& style) {
  if (!style) return;
  for (const Ref<IVUIStylable>& stylable : GetAllBelow<IVUIStylable>(Inactive::Include)) stylable->SetStyle(style);
}

// Either part may be absent; the other is still switched.
void VUIView::SetReachable(bool isReachable) {
  if (_canvas) _canvas->SetTouchable(isReachable);
  if (_eventSystem) _eventSystem->OwnObject().SetActive(isReachable);
}

void VUIView::OnViewOpened() {
  View::OnViewOpened();
  SetReachable(State() == ViewStateId::Opened);  // whoever heard of it may have covered it already
}

void VUIView::OnFocusGain() {
  // Switched before the base class is told, here and in OnFocusLost, so that whatever it sets off
  // finds the new state in place.
  SetReachable(true);
  View::OnFocusGain();
}

void VUIView::OnFocusLost() {
  SetReachable(false);
  View::OnFocusLost();
}
