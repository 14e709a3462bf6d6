#pragma once
// CameraControls: how the view of a floor follows fingers.
#include "animation/curve.h"
#include "assets/asset.h"
#include "object/described.h"
#include "object/maths.h"

// A part of the screen, in shares of its width and height.
struct InvalidZoneData {
  Vec2 MinRatio, MaxRatio;
  bool Contains(Vec2 ratio) const {
    return ratio.x >= MinRatio.x && ratio.y >= MinRatio.y && ratio.x <= MaxRatio.x && ratio.y <= MaxRatio.y;
  }
};

class CameraControls : public Asset {
  DESCRIBED;

 public:
  float CameraDragRatio = 1.3f;  // metres of the view for each metre of the finger
  // What a finger holds near the left or the right edge of the screen takes the view along.
  float DeadZone = 0.5f;                                  // the middle of the screen, where it does not
  std::vector<InvalidZoneData> FollowCameraInvalidZones;  // nor there, over trays
  float MaxSpeed = 1;                                     // metres a second, at the very edge
  Curve SpeedCurve;                                       // its share, from the dead zone (0) to the edge (1)
};
