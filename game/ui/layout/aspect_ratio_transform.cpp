/*
 * Applies rules that depend on the shape of the GUI camera's picture. Rescale turns the aspect
 * into a whole number of thousandths and gives it to each rule; the rule decides whether it counts
 * and how far the aspect lies between its two bounds. A rule that counts switches its activators'
 * objects and blends scale, position and angles of the others by that share. One that does not
 * count changes nothing and undoes nothing.
 */
#include "game/ui/layout/aspect_ratio_transform.h"

#include <algorithm>
#include <cmath>

#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(ClampMode, "Vantor.UI.Components.ClampMode") {
  type.Member("AllAspects", ClampMode::AllAspects);
  type.Member("ClampToRange", ClampMode::ClampToRange);
  type.Member("ClampToMinOnly", ClampMode::ClampToMinOnly);
  type.Member("ClampToMaxOnly", ClampMode::ClampToMaxOnly);
}
TYPE(Activator, "Vantor.UI.Components.Activator") {
  type.Field("Roots", &Activator::Roots);
  type.Field("IsActive", &Activator::IsActive);
}
TYPE(Transformable, "Vantor.UI.Components.Transformable") {
  type.Field("Roots", &Transformable::Roots);
  type.Field("Scale", &Transformable::Scale);
  type.Field("ScaleRange", &Transformable::ScaleRange);
  type.Field("SplitAxes", &Transformable::SplitAxes);
  type.Field("ScaleMin", &Transformable::ScaleMin);
  type.Field("ScaleMax", &Transformable::ScaleMax);
  type.Field("Reposition", &Transformable::Reposition);
  type.Field("LocalPositionMin", &Transformable::LocalPositionMin);
  type.Field("LocalPositionMax", &Transformable::LocalPositionMax);
  type.Field("Rotate", &Transformable::Rotate);
  type.Field("LocalRotationMin", &Transformable::LocalRotationMin);
  type.Field("LocalRotationMax", &Transformable::LocalRotationMax);
}
TYPE(Transformer, "Vantor.UI.Components.Transformer") {
  type.Field("AspectMin", &Transformer::AspectMin);
  type.Field("AspectMax", &Transformer::AspectMax);
  type.Field("ClampMode", &Transformer::Clamp);
  type.Field("Activators", &Transformer::Activators);
  type.Field("Transformables", &Transformer::Transformables);
}
TYPE(AspectRatioTransform, "Vantor.UI.Components.AspectRatioTransform") {
  type.Base<Component>();
  type.Field("RescaleOnAwake", &AspectRatioTransform::_rescaleOnAwake);
  type.Field("Transformers", &AspectRatioTransform::_transformers);
}

namespace {
// Compared as whole thousandths.
int RatioKey(float aspect) { return int(std::floor(aspect * 1000)); }
}  // namespace

// Without a GUI camera nothing is applied, and nothing here tries again later. Rules run in their
// order, so the last one that sets an object wins.
void AspectRatioTransform::Rescale() {
  if (_transformers.empty()) return;
  const Ref<Camera> camera = CameraManager::Instance().GUICamera();
  if (!camera) return;
  for (const Transformer& rule : _transformers) rule.Apply(RatioKey(camera->Aspect()));
}

// From 4:3 to 16:9 the bounds are 1333 and 1777; a picture of 16:10 has the key 1600 and gives 267
// / 444, about 0.6. The heights in the bounds must not be zero.
std::optional<float> Transformer::RatioAt(int key) const {
  const int min = RatioKey(AspectMin.x / AspectMin.y), max = RatioKey(AspectMax.x / AspectMax.y);
  // The upper bound is outside, so two neighbouring rules can share a bound without both counting
  // there under ClampToRange. With equal bounds the range is empty.
  const bool isInside = min <= key && key < max;
  const bool counts = Clamp == ClampMode::AllAspects || isInside || (Clamp == ClampMode::ClampToMinOnly && key > min) ||
                      (Clamp == ClampMode::ClampToMaxOnly && key >= max);
  if (!counts) return std::nullopt;
  // Equal bounds would divide by zero and give the lower end instead. The clamp matters for keys
  // outside the bounds: with AllAspects they get exactly 0 or 1.
  return min == max ? 0 : std::clamp(float(key - min) / float(max - min), 0.0f, 1.0f);
}

void Transformer::Apply(int key) const {
  const std::optional<float> ratio = RatioAt(key);
  if (!ratio) return;
  for (const Activator& activator : Activators)
    for (const Ref<SceneObject>& root : activator.Roots)
      if (root) root->SetActive(activator.IsActive);
  for (const Transformable& transformable : Transformables) transformable.Apply(*ratio);
}

void Transformable::Apply(float ratio) const {
  for (const Ref<SceneObject>& root : Roots) {
    if (!root) continue;
    // Scale takes precedence over SplitAxes when both are set. With a ScaleRange of 0.8 to 1, a
    // ratio of 0.6 gives 0.92 on all three axes.
    if (Scale) {
      root->SetLocalScale(Vec3(glm::mix(ScaleRange.x, ScaleRange.y, ratio)));
    } else if (SplitAxes) {
      root->SetLocalScale(glm::mix(ScaleMin, ScaleMax, ratio));
    }
    if (Reposition) root->SetLocalPosition(glm::mix(LocalPositionMin, LocalPositionMax, ratio));
    // Angles are blended as plain numbers, so halfway from 350 to 10 is 180, not 0.
    if (Rotate) root->SetLocalAngles(glm::mix(LocalRotationMin, LocalRotationMax, ratio));
  }
}
