#pragma once
// FriendsMakeWay: a doll comes among friends. Whom would she disturb there, and where would those go? Only who stands
// in her room and does nothing else, at most with a toy, is asked. While this lives they are nowhere, so that each
// place can be looked at.
//
// All dolls have one body: where she could stand, each of them could. So a place is looked at once, for all of them.
#include <functional>
#include <optional>
#include <vector>

#include "game/interaction/placing/faces.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/placing/placing_rules.h"
#include "game/interaction/solvers/solver.h"

class FriendsMakeWay {
 public:
  using Look = std::function<std::optional<RestingPlace>(Vec3)>;  // would she come to rest there?

  FriendsMakeWay(SceneObject& doll, Vec3 hand, Look look);
  std::optional<HopsAside> FindHops(Vec3 place);  // none: somebody would find no other place

  static constexpr float Farthest = 2;  // metres: a child looks for them where they stood

 private:
  struct Spot {
    Vec3 Place;
    bool IsOutside;                // of an upright picture: there a friend hops only at last
    std::optional<bool> IsFree{};  // none: nobody has looked yet
  };
  struct Friend {
    Ref<SceneObject> Doll;
    DollShape Shape;
    AssumedPlace Away;
    std::vector<Spot*> Near{};  // where she could hop to, the nearest first
  };
  bool IsFree(Spot& spot);
  bool IsInOneRoom(Vec3 from, Vec3 to) const { return _rules.WhyNotFrom(from, to, nullptr) == Fault::None; }

  Ref<SceneObject> _doll;
  PlacingRules _rules;
  Look _look;
  Vec3 _eye;
  std::vector<Friend> _friends;
  std::vector<Spot> _spots;
};
