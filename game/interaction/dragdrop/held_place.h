#pragma once
// Where a held thing hangs: a finger and a thing go in, a place comes out.
//
// It is a little above what the finger points at. On the way there, in this order:
//
//   the thing's foot points instead of the finger                  a doll may be held by its ear
//   who points at the front of a board means its top               or the drawer, if that is open
//   it stands before a wall, and over a table                      not behind that, where nobody sees it
//   it leaves what stands there, and is lifted                     less below a shelf
//   it stays under the roof, and before curtains and lamps
#include <optional>

#include "game/interaction/dragdrop/drag_targets.h"

// By which point of it the finger holds a thing.
enum class DragPositionType {
  Default,         // its pivot
  FromPointerHit,  // where it was taken
  RelativeHeight,  // that share of its height
  DefaultOffset    // its pivot, moved by an offset
};

// How a finger has hold of a thing.
struct Hold {
  DragPositionType By = DragPositionType::Default;
  Vec3 Offset;      // for DefaultOffset
  float Height;     // above what the finger points at
  LayerMask Solid;  // what it is never held in
  Vec3 Grip;        // from where it was taken to its pivot
  Vec3 TakenFrom;   // where that was
  Vec2 Behind;      // pixels by which it still follows the finger
};

struct HeldPlace {
  Vec3 Position;
  RayHit Pointed;  // what it is held over
};

// None: the finger points at nothing. `hits` gets all that lies under it, the nearest first.
std::optional<HeldPlace> FindHeldPlace(const PointerEvent& finger, const Camera& camera, const HeldThing& held,
                                       const Hold& hold, std::span<RayHit> hits);

// So much higher than what it stands on.
Vec3 Lifted(Vec3 position, const Ref<Collider>& shape, const Hold& hold);
