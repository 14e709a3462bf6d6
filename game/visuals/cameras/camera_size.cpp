#include "game/visuals/cameras/camera_size.h"

#include <algorithm>

#include "object/type.h"
#include "render/camera.h"

TYPE(CameraDimension, "Vantor.Cameras.CameraDimension") {
  type.Member("Width", CameraDimension::Width);
  type.Member("Height", CameraDimension::Height);
}
TYPE(CameraAspect, "Vantor.Cameras.CameraAspect") {
  type.Base<Asset>();
  type.Field("ChangeOrthographicSize", &CameraAspect::_changeOrthographicSize);
  type.Field("ScreenSizeTallest", &CameraAspect::_screenSizeTallest);
  type.Field("ScreenSizeWidest", &CameraAspect::_screenSizeWidest);
  type.Field("FitTo", &CameraAspect::_fitTo);
  type.Field("FixedCameraWidth", &CameraAspect::_fixedCameraWidth);
}

std::pair<float, float> CameraAspect::Get() const {
  return std::minmax({_screenSizeTallest.x / _screenSizeTallest.y, _screenSizeWidest.x / _screenSizeWidest.y});
}

void CameraSizeCalculator::CalculateAspect(const CameraAspect& limits, Vec2 screen) {
  const auto [tallest, widest] = limits.Get();
  const float shape = screen.x / screen.y;
  _aspectRatio = std::clamp(shape, tallest, widest);
  _orthographicSize.reset();
  _viewport = {0, 0, 1, 1};
  const bool isWidthFilled = limits.FitTo() == CameraDimension::Width ? shape <= widest : shape < tallest;
  if (!isWidthFilled) {
    _viewport.Width = *_aspectRatio / shape;
    _viewport.X = (1 - _viewport.Width) / 2;
    return;
  }
  if (limits.ChangeOrthographicSize()) _orthographicSize = limits.FixedCameraWidth() / *_aspectRatio / 2;
  _viewport.Height = shape / *_aspectRatio;
  _viewport.Y = (1 - _viewport.Height) / 2;
}

void CameraSizeCalculator::Apply(Camera& camera) const {
  if (!_aspectRatio) return;
  if (_orthographicSize) camera.OrthographicSize = *_orthographicSize;
  camera.SetAspect(_aspectRatio);
  camera.Viewport = _viewport;
}
