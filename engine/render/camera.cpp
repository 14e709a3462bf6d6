#include "render/camera.h"

#include <algorithm>

#include <glm/gtc/matrix_transform.hpp>

#include "object/type.h"
#include "render/frame/camera_render.h"
#include "render/frame/world.h"
#include "render/quality.h"
#include "render/screen.h"
#include "scene/scene_object.h"

TYPE(ClearMode, "Vantor.Engine.ClearMode") {
  type.Member("Color", ClearMode::Color);
  type.Member("Depth", ClearMode::Depth);
  type.Member("Nothing", ClearMode::Nothing);
}
TYPE(Camera, "Vantor.Engine.Camera") {
  type.Base<Component>();
  type.Field("IsMain", &Camera::IsMain);
  type.Field("IsOrthographic", &Camera::IsOrthographic);
  type.Field("FollowsScale", &Camera::FollowsScale);
  type.Field("Depth", &Camera::Depth);
  type.Field("FieldOfView", &Camera::FieldOfView);
  type.Field("OrthographicSize", &Camera::OrthographicSize);
  type.Field("Near", &Camera::Near);
  type.Field("Far", &Camera::Far);
  type.Field("Clear", &Camera::Clear);
  type.Field("Background", &Camera::Background);
  type.Field("Mask", &Camera::Mask);
  type.Field("Viewport", &Camera::Viewport);
  type.Field("Target", &Camera::Target, &Camera::SetTarget);
}

Event<Ref<Camera>> Camera::AnyBeforeRender;

Ref<Camera> Camera::Main() {
  const std::vector<Ref<Camera>>& all = RenderWorld::Get().Cameras;  // in the order of enabling
  for (auto camera = all.rbegin(); camera != all.rend(); ++camera)
    if (*camera && (*camera)->IsMain) return *camera;
  return {};
}

std::vector<Ref<Camera>> Camera::AllEnabled() {
  std::vector<Ref<Camera>> all = RenderWorld::Get().Cameras;
  std::erase_if(all, [](const Ref<Camera>& camera) { return !camera; });
  std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a->Depth < b->Depth; });
  return all;
}

void Camera::OnEnabled() { RenderWorld::Get().Cameras.emplace_back(this); }
void Camera::OnDisabled() { std::erase(RenderWorld::Get().Cameras, Ref<Camera>(this)); }

void Camera::SetTarget(Handle<RenderTexture> target) { _target = std::move(target); }
void Camera::SetAspect(std::optional<float> aspect) { _aspect = aspect; }
void Camera::SetProjection(std::optional<Mat4> projection) { _projection = projection; }

static Int2 SizeOf(const Handle<RenderTexture>& target) {
  return target ? Int2(target->Width(), target->Height()) : Screen::Size();
}

Rect Camera::PixelRect() const {
  Vec2 size = SizeOf(_target);
  float left = std::clamp(Viewport.X, 0.0f, 1.0f), low = std::clamp(Viewport.Y, 0.0f, 1.0f);
  float right = std::clamp(Viewport.Right(), left, 1.0f), top = std::clamp(Viewport.Top(), low, 1.0f);
  Vec2 from = glm::round(Vec2(left, low) * size), to = glm::round(Vec2(right, top) * size);
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

Int2 Camera::ScaledPixelSize() const {
  Rect full = PixelRect();
  bool isScaled = FollowsScale && (!_target || _target->Info().FollowsScale);
  Vec2 scale = isScaled ? Quality::RenderScale() : Vec2(1);
  return Int2(glm::round(Vec2(full.Width, full.Height) * scale));
}

float Camera::Aspect() const {
  if (_aspect) return *_aspect;
  Rect pixels = PixelRect();
  return pixels.Height > 0 ? pixels.Width / pixels.Height : 1;
}

Mat4 Camera::Projection() const {
  if (_projection) return *_projection;
  // Made for a view that looks along +z, then turned to one that looks down -z.
  Mat4 flip = glm::scale(Mat4(1), Vec3(1, 1, -1));
  float aspect = std::max(Aspect(), 1e-4f), far = std::max(Far, Near + 1e-3f);
  if (IsOrthographic) {
    float half = std::max(OrthographicSize, 1e-4f);
    return glm::orthoLH_NO(-half * aspect, half * aspect, -half, half, Near, far) * flip;
  }
  return glm::perspectiveLH_NO(glm::radians(std::clamp(FieldOfView, 0.01f, 179.0f)), aspect, std::max(Near, 1e-4f),
                               far) *
         flip;
}

Mat4 Camera::View() const {
  const SceneObject& object = OwnObject();
  Quat back = glm::inverse(object.Rotation());
  return glm::scale(Mat4(1), Vec3(1, 1, -1)) * glm::mat4_cast(back) * glm::translate(Mat4(1), -object.Position());
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
  Vec4 seen = View() * Vec4(point, 1), clip = Projection() * seen;
  // A point in the camera's own plane has no place on the screen; it is shown in the middle.
  float w = std::abs(clip.w) > 1e-7f ? clip.w : (clip.w < 0 ? -1e-7f : 1e-7f);
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, -seen.z};
}

Vec3 Camera::ViewportToWorld(Vec3 point) const {
  Mat4 projection = Projection();
  // What the projection makes of this depth tells where on the ray the point lies.
  Vec4 atDepth = projection * Vec4(0, 0, -point.z, 1);
  float w = atDepth.w, x = (point.x * 2 - 1) * w, y = (point.y * 2 - 1) * w;
  Vec3 seen((x - projection[2][0] * -point.z - projection[3][0]) / projection[0][0],
            (y - projection[2][1] * -point.z - projection[3][1]) / projection[1][1], point.z);
  return OwnObject().Position() + OwnObject().Rotation() * seen;
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  Vec3 at = WorldToViewport(point);
  Rect pixels = PixelRect();
  return {pixels.X + at.x * pixels.Width, pixels.Y + at.y * pixels.Height, at.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
  Rect pixels = PixelRect();
  return ViewportToWorld({(point.x - pixels.X) / std::max(pixels.Width, 1.0f),
                          (point.y - pixels.Y) / std::max(pixels.Height, 1.0f), point.z});
}

Ray Camera::ScreenRay(Vec2 point) const {
  Vec3 from = ScreenToWorld({point.x, point.y, Near}), to = ScreenToWorld({point.x, point.y, Near + 1});
  return {from, Normalized(to - from)};
}

void Camera::Render() { CameraRender::Run(*this); }

void Camera::CopyFrom(const Camera& other) {
  IsMain = other.IsMain, IsOrthographic = other.IsOrthographic, FollowsScale = other.FollowsScale;
  Depth = other.Depth, FieldOfView = other.FieldOfView, OrthographicSize = other.OrthographicSize;
  Near = other.Near, Far = other.Far;
  Clear = other.Clear, Background = other.Background, Mask = other.Mask, Viewport = other.Viewport;
  _aspect = other._aspect, _projection = other._projection, _target = other._target;
}

void Camera::Attach(CameraMoment moment, std::shared_ptr<CommandList> list) {
  _lists.emplace_back(moment, std::move(list));
}
void Camera::Detach(CameraMoment moment, const std::shared_ptr<CommandList>& list) {
  auto known = std::find(_lists.begin(), _lists.end(), std::pair(moment, list));
  if (known != _lists.end()) _lists.erase(known);
}
