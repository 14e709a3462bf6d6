#pragma once
// What nobody can see is not drawn: what lies wholly in an Enclosure, such as a cupboard whose door is shut, or for the
// camera wholly behind a Partition, a wall between two rooms.
#include <array>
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

// A flat box that nobody can look through.
class Partition : public Component {
 public:
  Vec3 Size, Center;  // in the space of its object

  // What an eye does not see: all that lies behind each of these planes. Empty if the eye is in the wall's own plane.
  using Shade = std::array<Vec4, 5>;
  std::optional<Shade> From(Vec3 eye) const;
  static bool Hides(const Shade& shade, const Bounds& thing);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  DESCRIBED;
};
