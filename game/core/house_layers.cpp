#include "game/core/house_layers.h"

#include "physics/physics.h"

static_assert(QueryFilter().Layers == LayerMask::AllBut(HouseLayers::IgnoredByRays));

namespace {
struct LayerNames {
  LayerNames() {
    using namespace HouseLayers;
    for (const HouseLayer& layer : {Default, IgnoredByRays, Terrain, ScreenElements, Walls, Touchable, GUI, Hidden,
                                    Surfaces, OverlayPlusOne, PaintSurfaces, CharacterArea, Entrances, DragBlockers,
                                    AboveTrays, PlacementBlockers, Proximity, Underfoot, VantorNetworkHub})
      Layers::SetName(layer.Number, layer.Name);
  }
};
const LayerNames s_names;
}  // namespace
