#include "game/designer/stage.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "assets/template.h"
#include "canvas/canvas_rect.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/designer/widgets/frame.h"
#include "game/visuals/particles/passing_effect.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/renderer.h"

TYPE(ClothingDesignerCameraHandler, "Vantor.VIX.ClothingDesigner.ClothingDesignerCameraHandler") {
  type.Base<Component>();
  type.Event("ZoomingIn", &ClothingDesignerCameraHandler::ZoomingIn);
  type.Event("ZoomingOut", &ClothingDesignerCameraHandler::ZoomingOut);
  type.Field("Camera", &ClothingDesignerCameraHandler::_camera);
  type.Field("ViewRect", &ClothingDesignerCameraHandler::_viewRect);
  type.Field("LightShaft", &ClothingDesignerCameraHandler::_lightShaft);
  type.Field("Smile", &ClothingDesignerCameraHandler::_smile);
  type.Field("HeightMultiplier", &ClothingDesignerCameraHandler::_heightMultiplier);
  type.Field("ViewportBorder", &ClothingDesignerCameraHandler::_viewportBorder);
  type.Field("LowerBorder", &ClothingDesignerCameraHandler::_lowerBorder).NonNegative();
  type.Field("ZoomDuration", &ClothingDesignerCameraHandler::_zoomDuration).NonNegative();
}
TYPE(ClothingDesignerAudioManager, "Vantor.VIX.ClothingDesigner.ClothingDesignerAudioManager") {
  type.Base<Component>();
  type.Field("ColorApplied", &ClothingDesignerAudioManager::_colorApplied);
  type.Field("PatternApplied", &ClothingDesignerAudioManager::_patternApplied);
  type.Field("DecalApplied", &ClothingDesignerAudioManager::_decalApplied);
  type.Field("CustomizationRemoved", &ClothingDesignerAudioManager::_customizationRemoved);
}
TYPE(ClothingDesignerParticleEffect, "Vantor.VIX.ClothingDesigner.ClothingDesignerParticleEffect") {
  type.Base<Component>();
  type.Field("Camera", &ClothingDesignerParticleEffect::_camera);
  type.Field("Feedback", &ClothingDesignerParticleEffect::_feedback);
  type.Field("Hint", &ClothingDesignerParticleEffect::_hint);
  type.Field("Pause", &ClothingDesignerParticleEffect::_pause).NonNegative();
}

// ---- The camera ----

void ClothingDesignerCameraHandler::OnWake() {
  _initialPosition = _zoomPosition = _camera->OwnObject().Position();
  _initialAngles = _zoomAngles = ToAngles(_camera->OwnObject().Rotation());
}

void ClothingDesignerCameraHandler::OnDestroyed() {
  _move.Stop();
  _turn.Stop();
}

// Of what bends only its place counts: a doll may just jump for joy.
static Bounds BoundsAtRest(const Ref<Renderer>& renderer) {
  const auto bending = renderer.As<SkinnedMeshRenderer>();
  const Handle<Mesh> mesh = bending ? bending->GetMesh() : nullptr;
  return mesh ? BoundsThrough(mesh->LocalBounds(), renderer->OwnObject().ToWorld()) : renderer->WorldBounds();
}

void ClothingDesignerCameraHandler::SetCameraZoomPosition(std::vector<Ref<Renderer>> renderers) {
  constexpr float Sway = 0.82f;     // as wide as that, in heights, is a doll with long ears that tilts its head
  constexpr float Neck = 0.5f;      // metres at most from the upper end of a garment that has a neck to the smile
  constexpr float Head = 0.72f;     // metres; where the picture is high enough for the face, the tray leaves that free
  constexpr float Eyes = 0.52f;     // metres; above trousers and skirts both eyes are free, also of a tilted head
  constexpr float ArmsDown = 0.8f;  // as wide as that are sleeves that were sewn with the arms held out
  constexpr float Forehead = 0.1f;  // metres that are left out above trousers and skirts: legs need room for a finger
  constexpr float Beside = 0.03f;   // metres that are seen beside those: shoes are wider
  std::optional<Bounds> seen;
  _zoomed = std::move(renderers);
  for (const Ref<Renderer>& renderer : _zoomed)
    if (renderer && seen)
      seen->Include(BoundsAtRest(renderer));
    else if (renderer)
      seen = BoundsAtRest(renderer);
  _zoomPosition = _initialPosition;
  if (!seen) return;
  const bool hasNeck = _smile && _smile->Position().y - seen->Max().y < Neck;
  if (_smile) seen->Include(_smile->Position() - Vec3(0, hasNeck ? 0 : Forehead, 0));
  seen->Include(seen->Min() - Vec3(0, _lowerBorder * seen->Size().y, 0));

  const Vec3 size = seen->Size(), middle = seen->Center, low = seen->Min();
  Vec2 view = _viewRect ? _viewRect->Size() : Vec2(1);
  if (const auto frame = _viewRect ? _viewRect->GetComponent<RectTransformFrame>() : nullptr)
    view += frame->TargetOffsetMax - _viewRect->OffsetMax();  // it may still make room for a tray
  const float tangent = std::tan(glm::radians(_camera->FieldOfView * 0.5f));
  const float proportion = view.x / view.y;
  const float width = hasNeck ? std::max(size.x * ArmsDown, Sway * size.y) : size.x + 2 * Beside;
  const bool isHeightDecisive = proportion > width / size.y;
  const float extent = isHeightDecisive ? size.y : std::max(width, hasNeck ? Head : Eyes) / proportion;
  const float distance = extent / (1 - _viewportBorder) * 0.5f / tangent;
  _zoomPosition = {middle.x, low.y + _heightMultiplier * size.y, low.z - distance};
  const Vec3 gaze = Vec3(middle.x, middle.y, seen->Max().z) - _zoomPosition;
  _zoomAngles = {glm::degrees(std::atan2(-gaze.y, gaze.z)), 0, 0};
}

Ray ClothingDesignerCameraHandler::FingerRay(Vec2 screen) const { return _camera->ScreenRay(screen); }

void ClothingDesignerCameraHandler::ZoomIn() {
  _isZoomedIn = true;
  ZoomingIn();
  Fly(_zoomPosition, _zoomAngles);
}
void ClothingDesignerCameraHandler::ZoomOut() {
  _isZoomedIn = false;
  ZoomingOut();
  Fly(_initialPosition, _initialAngles);
}

void ClothingDesignerCameraHandler::Fly(Vec3 position, Vec3 angles) {
  _move.Stop();
  _turn.Stop();
  _move = Tweens::Move(_camera->OwnObject(), position, _zoomDuration).With(_zoomEase);
  _turn = Tweens::Turn(_camera->OwnObject(), angles, _zoomDuration).With(_rotationEase);
}

void ClothingDesignerCameraHandler::OnLateUpdate() {
  if (_lightShaft) {
    Vec3 way = _camera->OwnObject().Position() - _lightShaft->Position();
    way.y = 0;
    if (glm::length(way) > 1e-5f) _lightShaft->SetRotation(LookRotation(way));
  }
  const Ref<CanvasRect> screen = _viewRect ? _viewRect->Above() : nullptr;
  if (!screen || screen->Size().x <= 0) return;
  if (const Vec2 before = std::exchange(_screenSize, screen->Size()); _isZoomedIn && before != _screenSize) {
    SetCameraZoomPosition(_zoomed);  // a window that is turned shows less at the sides, or more
    ZoomIn();
  }
  const float middle = _viewRect->OwnObject().LocalPosition().x + _viewRect->Local().Center().x;
  const float shift = (middle - screen->Local().Center().x) / (screen->Size().x * 0.5f);
  _camera->SetProjection({});
  if (std::abs(shift) < 1e-4f) return;
  Mat4 projection = _camera->Projection();
  projection[2][0] -= shift;
  _camera->SetProjection(projection);
}

// ---- The sounds ----

void ClothingDesignerAudioManager::PlayClip(ClipId id) {
  const std::array players{_colorApplied, _patternApplied, _decalApplied, _customizationRemoved};
  if (const Ref<AudioPlayer> player = players.at(size_t(id))) player->PlaySequential();
}

// ---- The stars ----

void ClothingDesignerParticleEffect::Show(const Handle<Template>& effect, Vec3 place) const {
  constexpr float BeforeTheCloth = 0.06f;
  ShowPassingEffect(effect, place + BeforeTheCloth * glm::normalize(_camera->OwnObject().Position() - place));
}

void ClothingDesignerParticleEffect::Play(const Places& places) const {
  for (const std::optional<Vec3>& place : places)
    if (place) Show(_feedback, *place);
}

void ClothingDesignerParticleEffect::Hint(std::function<Places()> places) {
  _places = std::move(places);
  _waited = 0;
}

void ClothingDesignerParticleEffect::OnUpdate() {
  if (!_places || (_waited += Time::Delta()) < _pause) return;
  _waited = 0;
  Places places = _places();
  std::erase(places, std::nullopt);
  if (!places.empty()) Show(_hint, *places[_next++ % places.size()]);
}
