#include "game/visuals/tweens/tween_path.h"

#include "object/type.h"

TYPE(TweenPath, "Vantor.Game.Tweening.TweenPath") {
  type.Base<Component>();
  type.Field("PathPoints", &TweenPath::PathPoints);
  type.Field("IsLocal", &TweenPath::IsLocal);
  type.Field("PathName", &TweenPath::PathName);
}

std::vector<Vec3> TweenPath::GetWorldSpaceNodes() const {
  std::vector<Vec3> nodes = PathPoints;
  if (!IsLocal) return nodes;
  for (Vec3& node : nodes) node = OwnObject().WorldPose().ToWorld(node);
  return nodes;
}
