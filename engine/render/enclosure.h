#pragma once
// A closed box, such as a cupboard whose door is shut: what lies wholly in it is not drawn, for nobody can see it.
#include <optional>

#include "scene/component.h"

class Enclosure : public Component {
 public:
  Vec3 Size, Center;  // in the space of its object
  bool IsShut = true;

  struct Walls {
    Bounds Around, Box;  // in the world, and as they stand
    Mat4 FromWorld;
    bool Hide(const Bounds& thing) const;
  };
  std::optional<Walls> Shut() const;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  DESCRIBED;
};
