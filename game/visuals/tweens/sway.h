#pragma once
// Sway: what hangs on a wall or lies on the floor gives way to a finger, though it belongs to the room's one mesh. The
// pieces of it that lie wholly within a box move on their own from the first touch on; the room stays as it is.
//
//   "Sway": { "Of": "/Kitchen", "Manner": "Flags", "Center": [0, 0, 0], "Size": [3.7, 0.3, 0.1] }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "Sway.Touch" }]
//
// The box is in its own object's space. From where the finger was, the movement runs outwards.
#include <vector>

#include "game/touch/pointer_trigger.h"
#include "render/renderer.h"

enum class SwayManner {
  Cloth,  // bends below the box's top: curtains
  Flags,  // each piece swings below its own top: garlands, notes
  Sign,   // all of it swings about the box's top: a picture, a lamp on its cord
  Rug     // ripples flat on the floor
};

class Sway : public Component {
  DESCRIBED;

 public:
  void Touch(const Ref<PointerTrigger>&, const PointerPtr& finger);

 protected:
  void OnUpdate() override;

 private:
  struct Corner {
    Vec3 Rest, Hook;  // Hook: what it turns about
    float Loose = 0;  // 0 at what holds it, 1 at the lower end
  };
  struct Push {
    Vec3 From;
    float Seconds = 0;
  };
  void TakeOutOfRoom();
  Vec3 Moved(const Corner& corner) const;

  Ref<MeshRenderer> _of;
  SwayManner _manner = SwayManner::Cloth;
  Vec3 _center, _size;
  float _strength = 1;

  Handle<Mesh> _mesh;  // what moves; none before the first touch
  std::vector<Corner> _corners;
  std::vector<Push> _pushes;
};
