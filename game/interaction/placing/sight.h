#pragma once
// What a child cannot see, it has lost: nothing is put down behind something else.
#include <functional>
#include <vector>

#include "game/core/house_layers.h"
#include "object/maths.h"
#include "physics/physics.h"

class Camera;
class CanvasRaycaster;
class DollhouseDragAndDroppable;

// What stands between the eye and that point of a thing; empty: the point is seen. Neither the thing itself hides it
// nor what carries it. Each kind of thing only has points of its own.
Ref<Collider> StandsBefore(Vec3 point, const SceneObject& thing, LayerMask layers = HouseLayers::Things,
                           const DollhouseDragAndDroppable* carrier = nullptr);

// The nearest to that point of all that stands between it and the eye, and hides it by that answer.
Ref<Collider> FirstBefore(Vec3 point, LayerMask layers, const std::function<bool(const Collider&)>& hides);

// A curtain before the room, which fingers meet and held things pass.
bool IsHanging(const Collider& trigger);

// What hides a thing of that shape from the camera if it stood there; empty: enough of it is seen, which may be a
// corner that a finger can take. What it would stand on or in hides nothing.
enum class Enough { Most, Corner };
Ref<Collider> HiddenBehind(const Collider& shape, const RayHit& surface, LayerMask layers, Enough seen = Enough::Most);

// What the camera shows now.
class Sight {
 public:
  Sight();
  bool IsBetweenSides(Vec3 place) const;  // of the screen; told at once
  bool IsCovered(Vec3 place) const;       // by a button or a tray, or one that comes back

 private:
  Ref<Camera> _eye;
  std::vector<Ref<CanvasRaycaster>> _canvases;
};

bool Crosses(const Bounds& box, Vec3 from, Vec3 to);     // does that line?
bool Covers(const Bounds& front, const Bounds& behind);  // a third of it, from the eye
