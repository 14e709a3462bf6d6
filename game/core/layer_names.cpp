#include "scene/layers.h"

namespace {
struct LayerNames {
  LayerNames() {
    Layers::SetName(0, "Default");
    Layers::SetName(2, "IgnoredByRays");
    Layers::SetName(3, "Terrain");  // floors
    Layers::SetName(5, "ScreenElements");
    Layers::SetName(6, "Walls");
    Layers::SetName(7, "Touchable");  // props, dolls
    Layers::SetName(8, "GUI");
    Layers::SetName(9, "Hidden");
    Layers::SetName(10, "Surfaces");
    Layers::SetName(11, "OverlayPlusOne");  // preview dolls over the screen
    Layers::SetName(14, "CharacterArea");
    Layers::SetName(16, "DragBlockers");
    Layers::SetName(18, "AboveTrays");  // what a finger holds
    Layers::SetName(19, "PlacementBlockers");
    Layers::SetName(20, "Proximity");  // volumes that a drag leaves alone
    Layers::SetName(31, "VantorNetworkHub");
  }
};
const LayerNames s_names;
}  // namespace
