#pragma once
// How the cameras fit the screen: between the tallest and the widest supported shape it is filled, beyond them bars
// stay free at two sides.
#include <optional>

#include "assets/asset.h"
#include "object/described.h"
#include "object/maths.h"

class Camera;

enum class CameraDimension { Width = 0, Height = 1 };

// The packaged "Prefabs/Cameras/CameraAspect".
class CameraAspect : public Asset {
  DESCRIBED;

 public:
  bool ChangeOrthographicSize() const { return _changeOrthographicSize; }
  CameraDimension FitTo() const { return _fitTo; }
  float FixedCameraWidth() const { return _fixedCameraWidth; }
  std::pair<float, float> Get() const;  // the smallest and the largest width / height

 private:
  bool _changeOrthographicSize = true;  // so that all screens show the same width
  Vec2 _screenSizeTallest{1, 1}, _screenSizeWidest{1, 1};
  CameraDimension _fitTo = CameraDimension::Width;
  float _fixedCameraWidth = 768;
};

class CameraSizeCalculator {
 public:
  void CalculateAspect(const CameraAspect& limits, Vec2 screen);
  void Apply(Camera& camera) const;  // nothing before the first calculation

 private:
  std::optional<float> _aspectRatio, _orthographicSize;
  Rect _viewport{0, 0, 1, 1};
};
