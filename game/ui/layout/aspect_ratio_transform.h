#pragma once
// AspectRatioTransform: rules that move, scale, turn and switch things by the shape of the picture, between two shapes
// gradually:
//
//   "AspectRatioTransform": { "Transformers": [ { "AspectMin": [4, 3], "AspectMax": [16, 9],
//       "Transformables": [ { "Roots": ["Title"], "Scale": true, "ScaleRange": [0.8, 1] } ] } ] }
#include <optional>
#include <vector>

#include "scene/component.h"

enum class ClampMode { AllAspects = 0, ClampToRange = 1, ClampToMinOnly = 2, ClampToMaxOnly = 3 };

struct Activator {
  std::vector<Ref<SceneObject>> Roots;
  bool IsActive = true;
};

struct Transformable {
  std::vector<Ref<SceneObject>> Roots;
  bool Scale = false, SplitAxes = false, Reposition = false, Rotate = false;
  Vec2 ScaleRange{1, 1};  // at the one end and at the other
  Vec3 ScaleMin{1}, ScaleMax{1}, LocalPositionMin, LocalPositionMax, LocalRotationMin, LocalRotationMax;
  void Apply(float ratio) const;
};

struct Transformer {
  Vec2 AspectMin{1, 1}, AspectMax{1, 1};  // as width and height
  ClampMode Clamp = ClampMode::ClampToRange;
  std::vector<Activator> Activators;
  std::vector<Transformable> Transformables;

  // The aspect is a thousandth of `key`. None: the rule does not count for it; else how far from min to max.
  std::optional<float> RatioAt(int key) const;
  void Apply(int key) const;
};

class AspectRatioTransform : public Component {
  DESCRIBED;

 public:
  void Rescale();

 protected:
  void OnWake() override {
    if (_rescaleOnAwake) Rescale();
  }

 private:
  bool _rescaleOnAwake = true;
  std::vector<Transformer> _transformers;
};
