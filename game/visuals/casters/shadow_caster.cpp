#include "game/visuals/casters/shadow_caster.h"

#include "authored/authoring.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/renderer.h"

TYPE(ShadowCaster, "Vantor.Game.Casters.ShadowCaster") {
  type.Base<Component>();
  type.Field("LayerMask", &ShadowCaster::_layerMask);
  type.Field("ShadowParent", &ShadowCaster::_shadowParent);
  type.Field("ShadowRenderer", &ShadowCaster::_shadowRenderer);
  type.Field("LocalCorners", &ShadowCaster::_localCorners);
  type.Field("ShadowFadeMaxDistance", &ShadowCaster::_shadowFadeMaxDistance);
  type.Field("ShadowVisibilityToBoundsRatio", &ShadowCaster::_shadowVisibilityToBoundsRatio);
  type.Authoring(&ShadowCaster::Author);
}

void ShadowCaster::Author(Authoring& authoring) {
  if (!_shadowParent) return;
  authoring.Default(_shadowRenderer, _shadowParent->GetBelow<Renderer>(Inactive::Include));
  if (!_shadowRenderer) return authoring.Mistake("ShadowParent", "there is no renderer in it");
  if (!_localCorners.empty()) return;
  const Bounds bounds = _shadowRenderer->WorldBounds();
  const Vec3 half = bounds.Extents * _shadowVisibilityToBoundsRatio;
  for (const Vec2& side : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)})
    _localCorners.push_back(
        _shadowParent->WorldPose().ToLocal(bounds.Center + Vec3(side.x * half.x, 0, side.y * half.z)));
}

void ShadowCaster::Show() {
  if (_shadowParent) _shadowParent->SetActive(true);
}
void ShadowCaster::Hide() {
  if (_shadowParent) _shadowParent->SetActive(false);
}

void ShadowCaster::OnWake() {
  if (!_shadowParent) {
    Log::Warning("Missing shadow parent.", OwnObject());
  } else if (!_shadowRenderer) {
    Log::Warning("Missing shadow renderer.", OwnObject());
  }
}

void ShadowCaster::OnEnabled() {
  if (!_shadowParent || !_shadowRenderer) return;
  _shadowRenderer->OwnObject().SetActive(true);
  OnLateUpdate();
}

void ShadowCaster::OnDisabled() {
  if (!_shadowParent || !_shadowRenderer) return;
  const RayHit ground = FindGround();
  _shadowRenderer->OwnObject().SetActive(!ground || IsWholeOn(ground));
  SetFade({});
  _shadowParent->SetLocalPosition({});
}

RayHit ShadowCaster::FindGround() const {
  constexpr float Lift = 2 * Physics::ContactOffset;
  const Box foot{OwnObject().Position() + Vec3(0, Lift, 0), {0.1f, Physics::ContactOffset, 0.1f}, {}};
  return Physics::BoxCast(foot, {0, -1, 0}, {.Layers = _layerMask, .OnTriggers = Triggers::Skip});
}

bool ShadowCaster::IsWholeOn(const RayHit& ground) const {
  constexpr int TerrainLayer = 3;
  if (ground.Hit->OwnObject().Layer() == TerrainLayer) return true;
  const float height = ground.Hit->WorldBounds().Center.y;
  for (const Vec3& corner : _localCorners) {
    const Vec3 world = _shadowParent->WorldPose().ToWorld(corner);
    const Vec3 point(world.x, height, world.z);
    if (glm::length(ground.Hit->ClosestPoint(point) - point) >= 1e-5f) return false;
  }
  return true;
}

void ShadowCaster::OnLateUpdate() {
  if (!_shadowParent || !_shadowRenderer) return;
  _shadowParent->SetAngles({0, _shadowParent->Angles().y, 0});
  const RayHit ground = FindGround();
  if (!ground) {
    _shadowParent->SetLocalPosition({});
    return SetFade({});
  }
  const Vec3 place = OwnObject().Position();
  _shadowParent->SetPosition({place.x, ground.Point.y, place.z});
  if (IsWholeOn(ground)) return SetFade({});
  SetFade(std::min(ground.Distance / _shadowFadeMaxDistance, 1.0f));
}

void ShadowCaster::SetFade(std::optional<float> alpha) {
  if (!alpha) {
    if (_shadowRenderer->Block()) _shadowRenderer->SetBlock({});
    return;
  }
  const std::vector<Handle<Material>>& materials = _shadowRenderer->Materials();
  if (materials.empty() || !materials[0]) return;
  Color color = materials[0]->Get<Color>("_Color");
  color.A *= *alpha;
  PropertyBlock block;
  block.Set("_Color", color);
  _shadowRenderer->SetBlock(std::move(block));
}
