/*
 * Hands the calls of a hint in the room on to the inner hint it was authored with, and keeps a
 * sign on the GUI camera's picture over a point of the room. DisplayHint puts up the template,
 * RefreshHint has to follow each frame to move it there, and StopHint clears it.
 */
#include "game/dollhouse/hints/hint.h"

#include "assets/template.h"
#include "game/core/services/core_services.h"
#include "game/scene/registry/registry_service.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(HintBehaviour, "Vantor.VIX.Hints.HintBehaviour") {
  type.Base<Component>();
  type.Field("InnerHint", &HintBehaviour::_innerHint);
}
TYPE(UIHintHandler, "Vantor.VIX.Hints.UIHintHandler") {
  type.Field("HintAssetReference", &UIHintHandler::_hintAssetReference);
}
TYPE(UIHint, "Vantor.VIX.Hints.UIHint") {
  type.Field("UIHintHandler", &UIHint::_uiHintHandler);
  type.Field("HintPosition", &UIHint::_hintPosition);
}

// The inner hint is asked last, and only about things that this one is not a part of. Without an
// inner hint nothing fits.
bool HintBehaviour::IsCompatible(const SceneObject& held) {
  return _innerHint && !OwnObject().IsBelow(held) && _innerHint->IsCompatible(held);
}
void HintBehaviour::DisplayHint() {
  if (_innerHint) _innerHint->DisplayHint();
}
void HintBehaviour::RefreshHint() {
  if (_innerHint) _innerHint->RefreshHint();
}
void HintBehaviour::StopHint() {
  if (_innerHint) _innerHint->StopHint();
}

void UIHint::RefreshHint() {
  if (const Ref<SceneObject> place = Place()) _uiHintHandler.RefreshHint(place->Position());
}

void UIHintHandler::DisplayHint() {
  const auto registry = CoreServices::Get<IRegistryService>();
  _display.Show(_hintAssetReference, registry ? registry->Get<SceneObject>("CanvasHints") : nullptr);
}

void UIHintHandler::RefreshHint(Vec3 position) {
  const Ref<SceneObject> sign = _display.Shown();
  // Until there are a sign and both cameras the sign stays where it is; the next frame tries
  // again.
  if (!sign || CameraManager::IsInstanceNull()) return;
  const Ref<Camera> room = RoomCamera(), screen = CameraManager::Instance().GUICamera();
  if (!room || !screen) return;
  // The room camera turns the point into pixels, and the GUI camera turns those into a place in
  // its own world. The sign keeps its own z, so its depth among other signs does not change.
  const Vec3 at = screen->ScreenToWorld(room->WorldToScreen(position));
  sign->SetPosition({at.x, at.y, sign->Position().z});
}
