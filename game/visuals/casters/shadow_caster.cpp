#include "game/visuals/casters/shadow_caster.h"

#include "authored/authoring.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/measure.h"
#include "render/renderer.h"

TYPE(ShadowCaster, "Vantor.Game.Casters.ShadowCaster") {
  type.Base<Component>();
  type.Field("LayerMask", &ShadowCaster::_layerMask);
  type.Field("ShadowParent", &ShadowCaster::_shadowParent);
  type.Field("ShadowRenderer", &ShadowCaster::_shadowRenderer);
  type.Field("LocalCorners", &ShadowCaster::_localCorners);
  type.Field("ShadowFadeMaxDistance", &ShadowCaster::_shadowFadeMaxDistance);
  type.Field("ShadowVisibilityToBoundsRatio", &ShadowCaster::_shadowVisibilityToBoundsRatio);
  type.Method("LeaveSun", &ShadowCaster::LeaveSun);
  type.Method("ReturnToSun", &ShadowCaster::ReturnToSun);
  type.Authoring(&ShadowCaster::Author);
}

void ShadowCaster::Author(Authoring& authoring) {
  if (!_shadowParent) return;
  authoring.Default(_shadowRenderer, _shadowParent->GetBelow<Renderer>(Inactive::Include));
  if (!_shadowRenderer) return authoring.Mistake("ShadowParent", "there is no renderer in it");
  const std::optional<Bounds> shown = MeasureMeshes(OwnObject());
  if (!_localCorners.empty() || !shown) return;
  constexpr float Softness = 1.4f;  // its rim is next to nothing
  constexpr float Least = 0.16f;    // metres: a spoon's can still be seen
  const Vec3 half = glm::max(shown->Size() * Softness, Vec3(Least)) / 2.0f * _shadowVisibilityToBoundsRatio;
  for (const Vec2& side : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)})
    _localCorners.push_back({shown->Center.x + side.x * half.x, 0, shown->Center.z + side.y * half.z});
}

// The corners mark the part of the blob that has to lie on something; the whole of it is larger.
void ShadowCaster::FitToCorners() {
  if (_localCorners.size() != 4) return;
  const Vec3 middle = (_localCorners[0] + _localCorners[2]) / 2.0f;
  const Vec3 size = (_localCorners[2] - _localCorners[0]) / _shadowVisibilityToBoundsRatio;
  SceneObject& spot = _shadowRenderer->OwnObject();
  spot.SetLocalPosition({middle.x, spot.LocalPosition().y, middle.z});
  spot.SetLocalScale({size.x, size.z, 1});
}

void ShadowCaster::Show() {
  if (_shadowParent) _shadowParent->SetActive(true);
}
void ShadowCaster::Hide() {
  if (_shadowParent) _shadowParent->SetActive(false);
}

void ShadowCaster::LeaveSun() {
  ReturnToSun();
  _isHeld = true;
  for (const Ref<Renderer>& renderer : GetAllBelow<Renderer>(Inactive::Include)) {
    if (!renderer->CastsShadows) continue;
    renderer->CastsShadows = false;
    _outOfSun.push_back(renderer);
  }
}

void ShadowCaster::ReturnToSun() {
  _isHeld = false;
  _landing.reset();
  _aside = {};
  for (const Ref<Renderer>& renderer : std::exchange(_outOfSun, {}))
    if (renderer) renderer->CastsShadows = true;
}

void ShadowCaster::OnWake() {
  if (!_shadowParent) {
    Log::Warning("Missing shadow parent.", OwnObject());
  } else if (!_shadowRenderer) {
    Log::Warning("Missing shadow renderer.", OwnObject());
  } else {
    FitToCorners();
  }
}

void ShadowCaster::OnEnabled() {
  if (!_shadowParent || !_shadowRenderer) return;
  _shadowRenderer->OwnObject().SetActive(true);
  _placedAt = 0;
  OnLateUpdate();
}

void ShadowCaster::OnDisabled() {
  ReturnToSun();
  if (!_shadowParent || !_shadowRenderer) return;
  const RayHit ground = FindGround();
  _shadowRenderer->OwnObject().SetActive(!ground || IsWholeOn(ground));
  SetFade({});
  _shadowParent->SetLocalPosition({});
}

// What lies under the middle, as for whoever sets a thing down: a neighbour that is higher carries no blob.
RayHit ShadowCaster::FindGround() const {
  const Vec3 foot = OwnObject().Position() + Vec3(0, Physics::ContactOffset, 0);
  return Physics::Raycast({foot, {0, -1, 0}}, {.Layers = _layerMask, .OnTriggers = Triggers::Skip});
}

bool ShadowCaster::IsWholeOn(const RayHit& ground) const {
  if (ground.Hit->OwnObject().Layer() == HouseLayers::Terrain) return true;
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
  // Hundreds of things may stand about. One that stands still looks now and then whether its ground has gone.
  constexpr int pause = 8;  // frames
  const uint32_t pose = OwnObject().PoseVersion();
  if (std::exchange(_placedAt, pose) == pose && !_isHeld && (Time::Frame() + InstanceId()) % pause != 0) return;
  _shadowParent->SetAngles({0, _shadowParent->Angles().y, 0});
  const RayHit ground = FindGround();
  constexpr float Standing = 0.04f;  // metres between a thing and what it stands on, rugs and doilies included
  _shadowRenderer->OwnObject().SetActive(_isHeld || !ground || ground.Distance < Standing);
  if (!ground) {
    _shadowParent->SetLocalPosition({});
    return SetFade({});
  }
  const Vec3 place = OwnObject().Position();
  // Rugs and doilies are thicker than the floor that one stands on. Under a held thing the blob lies on them; under one
  // that stands it must not cover the foot.
  const float lift = std::min(ground.Distance / 5, 0.03f);
  const Vec3 below(place.x, ground.Point.y + lift, place.z);
  if (_isHeld) {
    constexpr float GlideTime = 0.05f;
    const Vec3 aside = _landing ? *_landing + Vec3(0, lift, 0) - below : Vec3();
    _aside += (aside - _aside) * (1 - std::exp(-Time::Delta() / GlideTime));
  }
  _shadowParent->SetPosition(below + _aside);
  if (_landing || IsWholeOn(ground)) return SetFade({});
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
