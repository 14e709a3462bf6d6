#pragma once
#include <utility>
#include <vector>

#include "scene/scene_object.h"

// Where bones stood before they were put at rest; to be put back from the last to the first.
using ShownPoses = std::vector<std::pair<Ref<SceneObject>, Pose>>;
