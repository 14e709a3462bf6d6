#include "game/stage_characters/beside_head.h"

#include <algorithm>

#include "game/characters/character_instance.h"
#include "game/core/house_layers.h"
#include "physics/physics.h"
#include "render/camera.h"
#include "render/renderer.h"

namespace {
constexpr float Nearer = 0.3f, Gap = 0.04f, Cheek = 0.24f;  // metres; Cheek: from the middle of a head
constexpr float PictureEnd = 0.97f;                         // of the view's height
}  // namespace

Vec3 BesideHead(const ICharacterInstance& doll, float width) {
  const Ref<SceneObject> bone = doll.Bone("Head_skn");
  const Ref<Camera> camera = Camera::Main();
  if (!bone || !camera) return bone ? bone->Position() : Vec3();

  const Vec3 head = bone->ToWorld() * Vec4(0, 0.16f, 0, 1);
  float top = head.y;
  for (const Ref<Renderer>& renderer : doll.Renderers())
    if (renderer) top = std::max(top, renderer->WorldBounds().Max().y);
  const SceneObject& eye = camera->OwnObject();
  const Vec3 nearer = glm::normalize(eye.Position() - head) * Nearer, right = eye.Rotation() * Vec3(1, 0, 0);

  const Vec3 above = Vec3(head.x, top + Gap + width / 2, head.z) + nearer;
  if (camera->WorldToViewport(above + eye.Rotation() * Vec3(0, width / 2, 0)).y < PictureEnd) {
    const float at = camera->WorldToViewport(above).x, metre = camera->WorldToViewport(above + right).x - at;
    const float margin = std::min(width / 2 * metre, 0.5f);
    return above + right * std::clamp((std::clamp(at, margin, 1 - margin) - at) / metre, -Cheek, Cheek);
  }
  const float inwards = camera->WorldToViewport(head).x < 0.5f ? 1.0f : -1.0f;
  const Vec3 end = head + right * inwards * (Cheek + Gap + width);
  const bool isInWall = bool(Physics::Linecast(head, end, {HouseLayers::Walls, Triggers::Skip}));
  return head + nearer + right * (isInWall ? -inwards : inwards) * (Cheek + Gap + width / 2);
}
