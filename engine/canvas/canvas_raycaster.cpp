#include "canvas/canvas_raycaster.h"

#include <cmath>

#include "canvas/canvas_painter.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(CanvasRaycaster, "Vantor.Engine.CanvasRaycaster") { type.Base<Component>(); }

Ref<Camera> CanvasRaycaster::EventCamera() const {
  Ref<Canvas> canvas = GetComponent<Canvas>();
  return canvas ? canvas->EventCamera() : nullptr;
}

bool CanvasRaycaster::CanSee() const {
  Ref<Canvas> canvas = GetComponent<Canvas>();
  if (!canvas || !canvas->IsActiveAndEnabled()) return false;
  if (canvas->IsOverlay()) return true;
  Ref<Camera> camera = canvas->EventCamera();
  return camera && camera->IsActiveAndEnabled();
}

namespace {
// The finger's ray in the canvas's space; where it meets a flat thing there is one division away.
struct CanvasRay {
  Vec3 Origin, Direction;

  std::optional<Vec2> Meet(const Pose& at) const {  // in the thing's own space
    Vec3 normal = at.Rotation * Vec3(0, 0, 1);
    float approach = glm::dot(Direction, normal);
    if (std::abs(approach) < 1e-9f) return {};
    Vec3 point = Origin + Direction * (glm::dot(at.Position - Origin, normal) / approach);
    return Vec2(at.ToLocal(point));
  }
  Vec2 AtDepth(float z) const {
    return Direction.z == 0 ? Vec2(Origin) : Vec2(Origin + Direction * ((z - Origin.z) / Direction.z));
  }
};

bool IsFlat(const Pose& at) { return at.Rotation.x == 0 && at.Rotation.y == 0; }

bool IsInMasks(const CanvasPainter& painter, int mask, const CanvasRay& ray) {
  for (; mask >= 0; mask = painter.Masks()[size_t(mask)].Outer) {
    const CanvasPainter::Mask& shape = painter.Masks()[size_t(mask)];
    std::optional<Vec2> local = shape.Shape ? ray.Meet(shape.At) : std::nullopt;
    if (!local || !shape.Shape->Rectangle().Local().Contains(*local)) return false;
  }
  return true;
}
}  // namespace

void CanvasRaycaster::Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) {
  Ref<Canvas> canvas = GetComponent<Canvas>();
  if (!canvas) return;
  Canvas* shown = canvas.Get();  // a part of another canvas is drawn by that one
  if (!canvas->HasOwnOrder()) shown = &canvas->Top();
  if (shown != canvas.Get() && shown->GetComponent<CanvasRaycaster>()) return;
  Ref<Camera> camera = canvas->EventCamera();
  if (camera && !camera->PixelRect().Contains(event->Position)) return;
  Ray ray = camera ? camera->ScreenRay(event->Position) : Ray{{event->Position, -1}, {0, 0, 1}};
  const Pose& pose = shown->OwnObject().WorldPose();
  CanvasRay local;
  local.Origin = pose.ToLocal(ray.Origin);
  local.Direction = pose.ToLocal(ray.At(1)) - local.Origin;

  // One distance for all: what counts inside a canvas is the order of drawing.
  std::optional<Vec3> met = camera ? CanvasRect::Of(shown->OwnObject()).ToWorld(event->Position, camera) : std::nullopt;
  float distance = met ? glm::distance(ray.Origin, *met) : 0;

  shown->Refresh();
  const CanvasPainter& painter = shown->Painter();
  const std::vector<CanvasPainter::Piece>& pieces = painter.Pieces();
  bool isPart = shown != canvas.Get();
  for (size_t i = 0; i < pieces.size(); ++i) {
    const CanvasPainter::Piece& piece = pieces[i];
    Vec2 at = local.AtDepth(piece.At.Position.z);
    bool isFlat = IsFlat(piece.At);
    if (isFlat && (at.x < piece.Box.x || at.y < piece.Box.y || at.x >= piece.Box.z || at.y >= piece.Box.w)) continue;
    if (piece.For != CanvasPainter::Use::Show || !piece.StopsFingers || !piece.Shown) continue;
    Graphic& graphic = *piece.Shown;
    if (!graphic.RaycastTarget || !graphic.IsActiveAndEnabled()) continue;
    if (isPart && !graphic.OwnObject().IsBelow(canvas->OwnObject())) continue;
    std::optional<Vec2> inside = local.Meet(piece.At);
    if (!inside || !graphic.Rectangle().Local().Contains(*inside)) continue;
    if (piece.Clip >= 0) {
      Vec4 clip = painter.Clips()[size_t(piece.Clip)];
      if (at.x < clip.x || at.y < clip.y || at.x >= clip.z || at.y >= clip.w) continue;
    }
    if (!IsInMasks(painter, piece.Mask, local)) continue;
    PointerHit& hit = hits.emplace_back();
    hit.Object = graphic.OwnObject();
    hit.Source = this;
    hit.Point = graphic.OwnObject().WorldPose().ToWorld(Vec3(*inside, 0));
    hit.Normal = graphic.OwnObject().Rotation() * Vec3(0, 0, -1);
    hit.Distance = distance;
    hit.SortLayer = shown->SortLayer();
    hit.SortOrder = shown->SortOrder();
    hit.CameraDepth = camera ? camera->Depth : Unlimited;
    hit.DrawOrder = int(i);
    hit.Screen = event->Position;
  }
}
