#pragma once
// Faces: how much a child sees of each doll's face, by what stands there and by what is still coming, and how much that
// would be if somebody came to stand somewhere. Whoever asks about faces asks here.
//
//   const Faces faces(doll);                         // those of her friends; hers is wherever she might stand
//   if (faces.Loss(there) <= Faces::Corner) ...      // in that box she hides at most a corner of one, or of hers
//
// A loss is 0 when as much is seen as before, and 1 for a whole face. Two that are half hidden are better than one
// that is hidden wholly: shares are squared.
#include <array>
#include <optional>
#include <vector>

#include "object/maths.h"
#include "scene/component.h"

class Camera;
class Collider;

// HeadShape, on each doll: what her head and ears hide, much as a picture of her shows it. Hands know her as a box.
//
//   "HeadShape": { "Center": [0, 0.75, 0], "HalfSize": [0.32, 0.2, 0.15] }  // metres, from between her feet
class HeadShape : public Component {
  DESCRIBED;

 public:
  static constexpr Bounds Usual{{0, 0.75f, 0}, {0.32f, 0.2f, 0.15f}};
  Vec3 Center = Usual.Center, HalfSize = Usual.Extents;
};

constexpr float Sitting = 0.15f;  // metres: so much lower is a doll than if she stood on her seat

// A doll as far as faces go, where she comes to rest.
struct DollShape {
  Bounds Body, Head;          // that from between her feet
  std::array<Vec3, 15> Face;  // parts of it

  explicit DollShape(SceneObject& doll);
  DollShape MovedBy(Vec3 way) const;
  bool Hides(Vec3 point, Vec3 eye) const;
  bool Disturbs(const DollShape& other, Vec3 eye) const;  // they touch, or one hides more than a corner of a face
};

Bounds FaceOfUpright(const Bounds& body);                  // where a child looks for eyes and mouth
std::vector<Ref<Collider>> BeforeFace(SceneObject& doll);  // what hides any part of it now
float HiddenFaces(const SceneObject& doll);                // what she hides of others, and others of her, as she is now

class Faces {
 public:
  static constexpr float Corner = 0.02f;     // a seventh of one
  static constexpr float Tolerable = 0.06f;  // a quarter: for that nobody who stands there hops aside

  explicit Faces(const SceneObject& newcomer);  // a doll or a thing, with all that it carries

  float Loss(const Bounds& there) const { return LossAmongFriends(there) + LossBehindThings(there); }
  float LossAmongFriends(const Bounds& there) const;  // what dolls hide of one another; told at once
  float LossBehindThings(const Bounds& there) const;  // of her own face; toys that are in her way hop aside
  bool TouchesArms(const Bounds& there) const;
  bool IsBehindDoll(Vec3 point) const;

 private:
  struct Friend {
    Ref<SceneObject> Doll;
    DollShape Shape;
    mutable std::optional<uint16_t> Seen{};  // a bit for each part; looked at when somebody could hide them
  };
  uint16_t SeenOf(const Friend& doll) const;
  int BehindFriends(const std::array<Vec3, 15>& face) const;

  Ref<const SceneObject> _newcomer;
  Ref<Camera> _eye;
  bool _isDoll;
  Bounds _head;               // from between her feet
  std::vector<Bounds> _load;  // around the middle of its box
  std::vector<Friend> _friends;
};
