#pragma once
// LiquidRenderer: a drink in its glass. It stands in up to four layers, level whichever way the glass is held, slops
// when that is moved, and calms down.
//
//   "Liquid": { "components": { "MeshRenderer": { "Materials": ["materials/drink"] }, "LiquidRenderer": {} } }
//
// The mesh is the whole inside of the glass; the material cuts it at the surface. A vessel says how much of what is in
// it.
#include "assets/asset.h"
#include "object/maths.h"
#include "scene/component.h"

class Authoring;
class Material;
class MeshRenderer;

class LiquidRenderer : public Component {
  DESCRIBED;

 public:
  float FillAmount() const { return _fillAmount; }  // 0 to 1, as all of these
  void SetFillAmount(float amount) { _fillAmount = glm::clamp(amount, 0.0f, 1.0f); }

  // Shares of what is in it; the top layer has the rest. The overfill layer lies lowest: it runs out below.
  void SetMiddleLayerRatio(float ratio) { _middleLayerRatio = glm::clamp(ratio, 0.0f, 1.0f); }
  void SetBottomLayerRatio(float ratio) { _bottomLayerRatio = glm::clamp(ratio, 0.0f, 1.0f); }
  void SetOverfillLayerRatio(float ratio) { _overfillLayerRatio = glm::clamp(ratio, 0.0f, 1.0f); }
  void SetTopLayerColor(Color color) { _topLayerColor = color; }
  void SetMiddleLayerColor(Color color) { _middleLayerColor = color; }
  void SetBottomLayerColor(Color color) { _bottomLayerColor = color; }
  void SetOverfillLayerColor(Color color) { _overfillLayerColor = color; }

  // The surface tilts with the glass, as if somebody drank from it.
  void SetLocalGravity(bool isLocal) { _localGravity = isLocal; }
  bool IsCalm() const;  // it has slopped to rest

 protected:
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  struct Look {  // what the material is told
    float FillAmount = -1, Height = 0;
    Vec4 FillWorldPosition{};
    float MiddleLayerRatio = 0, BottomLayerRatio = 0, OverfillLayerRatio = 0;
    Color TopLayerColor, MiddleLayerColor, BottomLayerColor, OverfillLayerColor;
    Vec2 Wobble{};
    bool LocalGravity = false;
    bool operator==(const Look&) const = default;
  };
  void Author(Authoring& authoring);
  void UpdateWobble(float seconds);
  void Show(const Look& look);

  Ref<SceneObject> _transform;  // whose movements count
  float _fillOffset = 0.1f;     // what the material is told of a full glass; an empty one is 1
  float _wobbleIntensity = 0.02f, _wobbleSpeed = 1, _wobbleRecovery = 1;
  float _fillAmount = 1;
  float _middleLayerRatio = 0.25f, _bottomLayerRatio = 0.25f, _overfillLayerRatio = 0;
  Color _topLayerColor{1, 0, 0, 1}, _middleLayerColor{0, 1, 0, 1}, _bottomLayerColor{0, 0, 1, 1},
      _overfillLayerColor{0, 0, 0, 1};
  bool _localGravity = false;

  Ref<MeshRenderer> _meshRenderer;
  Handle<Material> _material;
  Vec3 _lastPosition;
  Quat _lastRotation;
  Vec3 _velocity, _angularVelocity;  // metres and radians a second, as of the last frame
  Vec2 _wobble, _lastWobble;         // along x and z: gathered, and shown
  float _wave = 0, _timeAccumulator = 0;
  Look _shown;
};
