#pragma once
// RepositionToResizeCam: keeps its object in its place on the screen, whatever the screen's shape. It is authored for
// 1024 x 768 units before the GUI camera: what stands at the right edge there, stands at the right edge everywhere.
//
//   "RepositionToResizeCam": { "RepositionAxis": "XOnly", "RespectSafeArea": true }
//
// Only what stands below the origin of the GUI camera can respect a notch.
#include "object/event.h"
#include "scene/component.h"

class Camera;

enum class RepositiontoResizeCamAxis { XAndY = 0, XOnly = 1, YOnly = 2 };

class RepositionToResizeCam : public Component {
  DESCRIBED;

 public:
  Event<> PositionUpdated;

  void Refresh(bool forceReposition);  // else only if the screen has changed
  Vec3 StartPosition();                // as authored
  void SetStartPosition(Vec3 position);
  void SetScaler(Vec2 scaler) { _scaler = scaler; }  // of the screen's size

 protected:
  void OnWake() override;
  void OnUpdate() override { Refresh(false); }

 private:
  void Setup();
  Vec2 GetScreenSize() const;  // in units
  Vec3 GetNewPosition(Vec2 screen) const;
  Vec3 ClearOfNotches(Vec3 position) const;

  Ref<Camera> _camera;  // none: the GUI camera
  RepositiontoResizeCamAxis _repositionAxis = RepositiontoResizeCamAxis::XAndY;
  Vec2 _defaultSize{1024, 768};
  float _tweakOffset = 0;  // added to the authored place before it is scaled
  bool _respectSafeArea = false;
  RepositiontoResizeCamAxis _safeAreaAxis = RepositiontoResizeCamAxis::XAndY;
  Vec2 _scaler{1, 1}, _screen;
  Vec3 _startPosition;
  bool _isInitialized = false;
};
