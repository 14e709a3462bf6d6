// Where a studio's camera must stand so that what it pictures fills the picture.
#include <algorithm>
#include <cmath>

#include "game/characters/icons/icon_capture.h"
#include "object/log.h"
#include "scene/scene_object.h"

namespace {
// A snapshot of the camera in world space. It does not follow later moves, but the framing below
// only shifts the camera, so the three directions stay right.
struct Axes {
  explicit Axes(const Camera& camera)
      : Position(camera.OwnObject().Position()),
        Right(camera.OwnObject().Rotation() * Vec3(1, 0, 0)),
        Up(camera.OwnObject().Rotation() * Vec3(0, 1, 0)),
        Forward(camera.OwnObject().Rotation() * Vec3(0, 0, 1)) {}
  Vec3 Position, Right, Up, Forward;
};

// The two outermost points along one axis of the picture.
struct Reach {
  Reach(const Axes& eye, Vec3 axis, Vec3 max, Vec3 min, float tangent) : Axis(axis), Tangent(tangent) {
    // Two tests, because at equal depth both are false: Near and Far are then both max and Side is
    // 1. Going back half the Width from max then gives the middle, as it should.
    const bool isMinNearer = glm::dot(min - max, eye.Forward) < 0;
    const bool isMinFarther = glm::dot(min - max, eye.Forward) > 0;
    Near = isMinNearer ? min : max;
    Far = isMinFarther ? min : max;
    Width = std::abs(glm::dot(max - min, axis));
    Depth = std::abs(glm::dot(max - min, eye.Forward));
    Side = glm::dot(Near - Far, axis) >= 0 ? 1.0f : -1.0f;
  }
  Vec3 Axis, Near, Far;
  float Tangent, Width, Depth, Side;
};

// Horizontally this depends on the camera's aspect, so Frame sets the picture's aspect first. With
// a field of view of 90 degrees and an aspect of 0.5 it is 1 vertically and 0.5 horizontally.
float Tangent(const RenderSettings& settings, bool isVertical) {
  return std::tan(glm::radians(IconCaptureUtility::GetHalfFOV(settings.IconCamera, isVertical)));
}
}  // namespace

void IconCaptureUtility::Frame(const RenderSettings& settings, const std::vector<Ref<Renderer>>& renderers) {
  const Vec2 border = settings.ViewportBorder;
  // A border of 0.6 on each side would leave 1 - 1.2, less than nothing. The check comes before
  // the camera is touched, so it stays as it was.
  if (1 - 2 * border.x < 0 || 1 - 2 * border.y < 0)
    return Log::Error("Too much border, not enough viewport space for actual item. Aborting");
  Camera& camera = *settings.IconCamera;
  const float aspect = camera.Aspect();
  camera.SetAspect(float(settings.TextureSize.x) / float(settings.TextureSize.y));
  const ViewportData data = GetAllRenderersBounds(camera, renderers);
  // The bounds begin inside out, so this fails when no vertex was found, and the camera then stays
  // where it is.
  if (data.MinViewport.x <= data.MaxViewport.x) {
    const Vec2 filled = data.MaxViewport - data.MinViewport + 2.0f * border;
    // The direction that fills more of the view decides. Spans of 0.4 across and 0.8 up with a
    // border of 0.05 give 0.5 and 0.9, so the height is bound.
    const bool isVerticallyBound = filled.x < filled.y;
    if (camera.IsOrthographic)
      FrameOrthographicCamera(settings, isVerticallyBound, data);
    else
      FramePerspectiveCamera(settings, isVerticallyBound, data);
  }
  camera.SetAspect(aspect);
}

IconCaptureUtility::ViewportData IconCaptureUtility::GetAllRenderersBounds(
    const Camera& camera, const std::vector<Ref<Renderer>>& renderers) {
  ViewportData data;
  // Both begin at the lowest number, since each offset is measured outwards on its own side and
  // the first vertex must win on all four.
  Vec2 maxOffsets(-std::numeric_limits<float>::max()), minOffsets = maxOffsets;
  for (const Ref<Renderer>& renderer : renderers) {
    if (!renderer || !renderer->IsActiveAndEnabled()) continue;
    const Ref<MeshRenderer> shape = renderer.As<MeshRenderer>();
    if (!shape || !shape->GetMesh()) continue;
    if (const auto skinned = shape.As<SkinnedMeshRenderer>()) {
      const Handle<Mesh> pose = MakeAsset<Mesh>("Pose");
      // The mesh itself holds the rest pose, so a skinned shape is baked to measure it as it
      // stands now.
      skinned->Bake(*pose);
      GetMeshBounds(*pose, shape->OwnObject(), camera, true, data, maxOffsets, minOffsets);
    } else {
      GetMeshBounds(*shape->GetMesh(), shape->OwnObject(), camera, false, data, maxOffsets, minOffsets);
    }
  }
  return data;
}

void IconCaptureUtility::GetMeshBounds(const Mesh& mesh, const SceneObject& object, const Camera& camera,
                                       bool resetScale, ViewportData& data, Vec2& maxOffsets, Vec2& minOffsets) {
  const Axes eye(camera);
  // With perspective the outermost point is the one farthest through a side of what the camera sees.
  const float vertical = camera.IsOrthographic ? 0 : GetHalfFOV(&camera, true);
  const float horizontal = camera.IsOrthographic ? 0 : GetHalfFOV(&camera, false);
  // These are the outward normals of the four sides of the view. At a half angle of 45 degrees a
  // point 1 up and 1 ahead lies on the upper side, while one 1 up and 3 ahead lies well inside.
  // Without perspective the angle is 0 and they are the plain axes.
  const Vec3 up = AxisAngle(-eye.Right, vertical) * eye.Up, down = AxisAngle(eye.Right, vertical) * -eye.Up;
  const Vec3 right = AxisAngle(eye.Up, horizontal) * eye.Right, left = AxisAngle(-eye.Up, horizontal) * -eye.Right;

  Pose pose = object.WorldPose();
  if (resetScale) pose.Scale = Vec3(1);
  const Mat4 toWorld = pose.ToMatrix();
  for (const Vec3& vertex : mesh.Vertices()) {
    const Vec3 point = Vec3(toWorld * Vec4(vertex, 1));
    const auto widen = [&](Vec3 side, float& offset, float& viewport, int axis, Vec3& outermost) {
      // Distance through the side decides, not the viewport coordinate, which is only worked out
      // for a new outermost point. Offset, coordinate and point change together, so they belong to
      // the same vertex.
      const float reach = glm::dot(point - eye.Position, side);
      if (reach <= offset) return;
      offset = reach;
      viewport = camera.WorldToViewport(point)[axis];
      outermost = point;
    };
    widen(up, maxOffsets.y, data.MaxViewport.y, 1, data.YMax);
    widen(down, minOffsets.y, data.MinViewport.y, 1, data.YMin);
    widen(right, maxOffsets.x, data.MaxViewport.x, 0, data.XMax);
    widen(left, minOffsets.x, data.MinViewport.x, 0, data.XMin);
  }
}

void IconCaptureUtility::FrameOrthographicCamera(const RenderSettings& settings, bool isVerticallyBound,
                                                 const ViewportData& data) {
  Camera& camera = *settings.IconCamera;
  const int axis = isVerticallyBound ? 1 : 0;
  // The size shrinks or grows by the share of the view that is filled: a span from 0.25 to 0.75
  // with a border of 0.05 gives 0.6, so a size of 5 becomes 3.
  camera.OrthographicSize *= data.MaxViewport[axis] - data.MinViewport[axis] + 2 * settings.ViewportBorder[axis];
  const Axes eye(camera);
  Vec3 place = eye.Position;
  // Centres between the outermost points along Up and Right only; the distance to them does not
  // change the scale without perspective.
  place += eye.Up * glm::dot((data.YMax + data.YMin) / 2.0f - place, eye.Up);
  place += eye.Right * glm::dot((data.XMax + data.XMin) / 2.0f - place, eye.Right);
  camera.OwnObject().SetPosition(place);
}

void IconCaptureUtility::FramePerspectiveCamera(const RenderSettings& settings, bool isVerticallyBound,
                                                const ViewportData& data) {
  Camera& camera = *settings.IconCamera;
  const Axes eye(camera);
  const Reach vertical(eye, eye.Up, data.YMax, data.YMin, Tangent(settings, true));
  const Reach horizontal(eye, eye.Right, data.XMax, data.XMin, Tangent(settings, false));
  const Reach& main = isVerticallyBound ? vertical : horizontal;
  const Reach& other = isVerticallyBound ? horizontal : vertical;

  // The border narrows the view; both points then lie on its sides, the nearer one `fromMiddle` beside its middle.
  const float border = settings.ViewportBorder[isVerticallyBound ? 1 : 0];
  const float narrowing = 1 + border / (0.5f - border);
  // Found by setting both points on the narrowed sides. With a border of 0.1, narrowing is 1.25; a
  // Tangent of 0.5, Width 2 and Depth 1 give 0.8. The camera then stands 2 before the nearer
  // point, and the farther one, at 3, lies 1.2 to the other side.
  const float fromMiddle = (narrowing * main.Width - main.Tangent * main.Depth) / (2 * narrowing);
  Vec3 place = eye.Position;
  place += eye.Forward * (glm::dot(main.Near - eye.Position, eye.Forward) - narrowing / main.Tangent * fromMiddle);
  place += main.Axis * (glm::dot(main.Near - eye.Position, main.Axis) - fromMiddle * main.Side);

  // Along the other axis the free space is as wide on both sides, in the picture.
  const float nearWidth = 2 * other.Tangent * glm::dot(other.Near - place, eye.Forward);
  const float farWidth = 2 * other.Tangent * glm::dot(other.Far - place, eye.Forward);
  // Splits the Width in proportion to how wide the view is at each depth. With view widths of 2
  // and 3 and a Width of 1, the points lie 0.4 and 0.6 from the middle, each 0.2 of its view. The
  // widths must be measured after the move along Forward.
  place += other.Axis *
           (glm::dot(other.Near - place, other.Axis) - other.Side * other.Width * nearWidth / (nearWidth + farWidth));
  camera.OwnObject().SetPosition(place);
}

void IconCaptureUtility::FrameCamera(Camera& camera, Vec2 viewportMin, Vec2 viewportMax) {
  // The size of the view at the near plane. With a field of view of 90 degrees, Near 1 and aspect
  // 1 it is 2 by 2, so the viewport from 0.5 to 1 becomes 0 to 1 on both axes.
  const float height = 2 * std::tan(glm::radians(camera.FieldOfView / 2)) * camera.Near;
  const Vec2 size(camera.Aspect() * height, height);
  const Vec2 min = (viewportMin - 0.5f) * size, max = (viewportMax - 0.5f) * size;
  camera.SetProjection(PerspectiveOffCenter(min.x, max.x, min.y, max.y, camera.Near, camera.Far));
}

Mat4 IconCaptureUtility::PerspectiveOffCenter(float left, float right, float bottom, float top, float near, float far) {
  // Right-handed, with depth from -1 to 1; the four sides are measured at the near plane.
  return glm::frustumRH_NO(left, right, bottom, top, near, far);
}

float IconCaptureUtility::GetHalfFOV(const Ref<const Camera>& camera, bool isVertical) {
  if (!camera) return 0;
  const float half = camera->FieldOfView / 2;
  // The field of view is the whole vertical angle. Aspect scales the tangent, not the angle: 90
  // degrees at an aspect of 0.5 gives about 26.6 across, not 22.5.
  return isVertical ? half : glm::degrees(std::atan(std::tan(glm::radians(half)) * camera->Aspect()));
}
