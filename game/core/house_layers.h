#pragma once
// The layers of a house: by them cameras, rays and held things choose what is there for them. A layer is also the mask
// of itself alone. Data calls them by the same names, "layer": "Touchable".
//
//   thing.SetLayer(HouseLayers::Touchable);
//   if (below.Layer() == HouseLayers::Terrain) ...
//   Physics::Raycast(ray, {.Layers = HouseLayers::Terrain | HouseLayers::Walls});
#include "scene/layers.h"

struct HouseLayer : LayerMask {
  int Number;
  const char* Name;
  constexpr HouseLayer(int number, const char* name) : LayerMask(Of(number)), Number(number), Name(name) {}
  constexpr operator int() const { return Number; }
};

namespace HouseLayers {
constexpr HouseLayer Default{0, "Default"};
constexpr HouseLayer IgnoredByRays{2, "IgnoredByRays"};  // unless they ask for it
constexpr HouseLayer Terrain{3, "Terrain"};              // floors
constexpr HouseLayer ScreenElements{5, "ScreenElements"};
constexpr HouseLayer Walls{6, "Walls"};
constexpr HouseLayer Touchable{7, "Touchable"};  // props, dolls
constexpr HouseLayer GUI{8, "GUI"};
constexpr HouseLayer Hidden{9, "Hidden"};
constexpr HouseLayer Surfaces{10, "Surfaces"};              // tops of tables and shelves
constexpr HouseLayer OverlayPlusOne{11, "OverlayPlusOne"};  // preview dolls over the screen
constexpr HouseLayer PaintSurfaces{12, "PaintSurfaces"};    // walls and floors, for brushes alone
constexpr HouseLayer CharacterArea{14, "CharacterArea"};    // where a doll takes what is held out to it
constexpr HouseLayer Entrances{15, "Entrances"};            // where a doll goes in, over the heads of others
constexpr HouseLayer DragBlockers{16, "DragBlockers"};
constexpr HouseLayer AboveTrays{18, "AboveTrays"};  // what a finger holds
constexpr HouseLayer PlacementBlockers{19, "PlacementBlockers"};
constexpr HouseLayer Proximity{20, "Proximity"};  // volumes that a drag leaves alone
constexpr HouseLayer Underfoot{21, "Underfoot"};  // rugs: a finger finds them, and whatever is let go lies on the floor
constexpr HouseLayer VantorNetworkHub{31, "VantorNetworkHub"};

constexpr LayerMask Ground = Terrain | Surfaces;                          // carries things
constexpr LayerMask Shell = Terrain | Walls;                              // pushes out what stands in it
constexpr LayerMask Things = Default | Touchable;                         // hide others from the eye
constexpr LayerMask UnderFinger = Default | Terrain | Walls | Touchable;  // where a finger can point a held thing
}  // namespace HouseLayers
