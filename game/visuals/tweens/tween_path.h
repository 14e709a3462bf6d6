#pragma once
// TweenPath: the way of something that moves, authored in the room.
#include <string>
#include <vector>

#include "scene/component.h"

class TweenPath : public Component {
  DESCRIBED;

 public:
  std::vector<Vec3> PathPoints;
  bool IsLocal = false;  // they go with its object
  std::string PathName;

  std::vector<Vec3> GetWorldSpaceNodes() const;
};
