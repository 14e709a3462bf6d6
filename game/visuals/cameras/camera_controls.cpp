/*
 * Describes the settings for following a finger, and the screen zones they contain, so that their
 * values can be set by field name.
 */
#include "game/visuals/cameras/camera_controls.h"

#include "object/type.h"

TYPE(InvalidZoneData, "Vantor.Game.Cameras.CameraControls.InvalidZoneData") {
  type.Field("MinRatio", &InvalidZoneData::MinRatio);
  type.Field("MaxRatio", &InvalidZoneData::MaxRatio);
}
TYPE(CameraControls, "Vantor.Game.Cameras.CameraControls") {
  type.Base<Asset>();
  type.Field("CameraDragRatio", &CameraControls::CameraDragRatio);
  type.Field("DeadZone", &CameraControls::DeadZone);
  type.Field("FollowCameraInvalidZones", &CameraControls::FollowCameraInvalidZones);
  // The only field with a bound; the drag ratio and the dead zone take negative numbers too.
  type.Field("MaxSpeed", &CameraControls::MaxSpeed).NonNegative();
  type.Field("SpeedCurve", &CameraControls::SpeedCurve);
}
