#pragma once
// PlacingRules: could a thing lie there, and would a child find it again? Each rule stands here, and has a name.
//
//   const PlacingRules rules(cup);
//   const RayHit place = rules.RestOn(tableTop);
//   if (rules.WhyNot(place, Occasion::LetGo) == Fault::None) ...
//
// They move nothing. What only a thing's solvers know, such as a free hook or seat, they do not.
#include <optional>
#include <vector>

#include "game/core/house_layers.h"
#include "game/interaction/placing/faces.h"
#include "game/interaction/placing/sight.h"
#include "game/interaction/surfaces/surface.h"
#include "object/event.h"
#include "physics/physics.h"
#include "scene/scene_object.h"

class DollhouseDragAndDroppable;

enum class Occasion {
  Held,     // a finger still has it: asked each frame
  LetGo,    // also out of a tray, or because its pile has gone
  Crowded,  // the same, but toys make way, and friends stand arm in arm
  Appears,  // the same, and whoever brings a doll weighs which faces are seen then: in a full room no place shows all
  Unseen,   // let go, and there is no good place in sight: a corner of it will do
  Returns   // its room opens: what was there stays, seen or not
};

enum class Fault {
  None,
  OtherRoom,     // a wall stands between it and the hand, or where it would be
  OutOfPicture,  // beside the screen, or behind a button
  Refused,       // by what would carry it, or by a PlacementBlocker
  StillComing,   // something else lands there, or is that which would carry it
  InTheWay,      // it would stand in another thing
  Hidden,        // behind another thing, or a wall
  HidesFace,     // of a doll; or that doll hides it
  HidesTarget    // that it has just cut or filled
};
const char* NameOf(Fault fault);
constexpr bool MovesToys(Occasion occasion) { return occasion == Occasion::Crowded || occasion == Occasion::Appears; }

struct PlacingNeeds {
  LayerMask Surfaces = HouseLayers::Ground, Obstacles = HouseLayers::Touchable;
  ValidationMode Mode = ValidationMode::Center;
  float SitsAbove = Unlimited;  // on what is higher it comes to the front edge, where a doll can dangle its legs
};

class PlacingRules {
 public:
  explicit PlacingRules(const SceneObject& thing, const PlacingNeeds& needs = {});

  // Where it comes to lie on that top, which a ray has met below the middle of its box: not over an edge, if there is
  // room.
  RayHit RestOn(RayHit ground) const;
  bool SitsAt(Vec3 place) const { return place.y > _needs.SitsAbove; }  // toys hop aside for that
  // `foot`: how high that is when it is let go, if not where it is.
  Fault WhyNot(const RayHit& ground, Occasion occasion, std::optional<float> foot = {}) const;
  // Before anybody looks for a ground: of its pivot, on the way from a hand.
  Fault WhyNotFrom(Vec3 hand, Vec3 place, const Sight* picture) const;
  bool HidesFaces(Vec3 place, Occasion occasion) const;  // of dolls, if she is one; told at once

  static Event<const SceneObject&, Vec3, Fault> Judged;  // for whoever wonders why it lies there

 private:
  Fault Judge(const RayHit& ground, Occasion occasion, float foot) const;
  bool IsReachable(Vec3 from, Vec3 to) const;
  bool IsRefused(const RayHit& ground, Occasion occasion, float foot) const;
  bool IsBlocked(Vec3 place, float foot) const;
  enum class Toys { Stay, MakeWay };
  bool HasRoom(Vec3 place, Occasion occasion, Toys toys) const;
  bool Overlaps(const Collider& part, Vec3 center, Occasion occasion, Toys toys) const;
  bool FewMakeWay(Vec3 place) const;
  bool IsHidden(const RayHit& ground, Enough seen) const;
  bool HidesTarget(const Bounds& there) const;
  Vec3 OnEdge(const Bounds& top, Vec3 place) const;
  Vec3 Within(const Bounds& top, const Bounds& own, Vec3 place) const;
  Bounds BoxAt(Vec3 place) const;
  const Faces& FacesAround() const;
  bool ShowsFaces(Vec3 place, Occasion occasion) const;
  bool IsAmongDolls(const RayHit& ground) const;
  bool IsBesideComing(const Bounds& there) const;

  Ref<const SceneObject> _thing;
  Ref<Collider> _shape;
  Ref<DollhouseDragAndDroppable> _droppable;
  PlacingNeeds _needs;
  mutable std::vector<Ref<Collider>> _stack;  // of all that it carries, too; gathered when first asked
  mutable std::optional<Sight> _picture;
  mutable std::optional<Faces> _faces;
};
