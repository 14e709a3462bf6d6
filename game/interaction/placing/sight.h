#pragma once
// What a child cannot see, it has lost: nothing is put down behind something else.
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

// Of a doll with that body. One that lies has it at one end, and a cover before the rest.
Bounds FaceOf(SceneObject& doll, const Bounds& body);
Bounds FaceOfUpright(const Bounds& body);
std::vector<Ref<Collider>> BeforeFace(SceneObject& doll);  // what hides each of nine points of it, if anything does

constexpr float Sitting = 0.15f;  // metres: so much lower is a doll than if she stood on her seat

// No doll hides a thing that stands there, and neither that nor what it carries hides a doll's face. Of two dolls both
// faces are seen.
enum class Apart {
  Arms,    // these may not meet
  Bodies,  // arms may
  Crowded  // the same, and a corner of a face may be hidden
};
bool IsSeenBesideDolls(const Collider& shape, Vec3 place, Apart apart = Apart::Arms);

// If that doll came to stand there: how much would be hidden of her face or another one, whichever is more; 1: all.
float HiddenOfFaces(const Collider& doll, Vec3 place);
