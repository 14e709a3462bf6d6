#pragma once
// Another place, rotation and size on other shapes of screens: see aspect_ratio_entries.h.
#include <string>
#include <vector>

#include "game/ui/layout/transform_data.h"

class Authoring;

class DynamicLegacyTransform : public Component {
  DESCRIBED;

 public:
  struct ScreenTransform {
    std::string Name;
    float AspectRatio = 0;
    TransformData Data;
  };
  void ApplyAspectRatio();

 protected:
  void OnWake() override { ApplyAspectRatio(); }

 private:
  void Author(Authoring& authoring);
  Ref<SceneObject> _transform;  // left out: its own
  std::vector<ScreenTransform> _transformsByAspectRatios;
  float _recordedAspect = 0;
};
