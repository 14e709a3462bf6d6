#pragma once
// ShadowCaster: the soft blob under a thing. It lies level on whatever is straight below; of a held thing it lies where
// that would land, once somebody has told.
//
//   "ShadowCaster": { "ShadowParent": "Blob" }
//
// The parent holds a flat renderer of one metre, switched off so that nobody takes it for a part of the thing. It gets
// the size of the thing's model.
//
// While the component is enabled the blob follows the thing in each frame; over the edge of a table it fades as the
// thing comes down. What hangs on a hook or leans in a rack has none, unless a finger holds it. While the component is
// not enabled, the blob stays as it is, or is hidden where it would hang over an edge.
#include <optional>
#include <vector>

#include "game/core/house_layers.h"
#include "object/maths.h"
#include "physics/physics.h"
#include "scene/component.h"

class Authoring;
class Renderer;

class ShadowCaster : public Component {
  DESCRIBED;

 public:
  void Show();
  void Hide();

  // The sun's shadow falls beside the place where a held thing would land. Without it the blob alone tells.
  void LeaveSun();  // with all that it carries
  void ReturnToSun();

  // Of a held thing: where it would come to stand, if that is not straight below. The blob glides there.
  void SetLanding(std::optional<Vec3> place) { _landing = place; }

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  void Author(Authoring& authoring);
  void FitToCorners();
  RayHit FindGround() const;
  bool IsWholeOn(const RayHit& ground) const;  // no corner hangs over its edge
  void SetFade(std::optional<float> alpha);    // none: the material's own colour

  LayerMask _layerMask = HouseLayers::Terrain | HouseLayers::Touchable;
  Ref<SceneObject> _shadowParent;
  Ref<Renderer> _shadowRenderer;    // the first one below
  std::vector<Vec3> _localCorners;  // in the space of the parent
  std::vector<Ref<Renderer>> _outOfSun;
  bool _isHeld = false;
  std::optional<Vec3> _landing;
  Vec3 _aside;             // of the blob, from what is straight below
  uint32_t _placedAt = 0;  // in which pose the thing was when the blob was placed
  float _shadowFadeMaxDistance = 0.08f;
  Vec3 _shadowVisibilityToBoundsRatio{0.75f, 1, 0.75f};  // the part of the blob that has to lie on something
};
