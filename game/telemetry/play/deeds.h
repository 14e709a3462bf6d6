#pragma once
// What a child itself has done, told from what the game does: a thing that comes into view also finds its place by a
// drop, and so does whatever lay on a table that is carried away.
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"

namespace ChildsDeeds {
bool IsFinger(const PointerPtr& event);
// Let go by a finger, or taken out of a tray by a tap.
bool IsPutDown(const SolverGameEvent& event);

// What comes out of trays. A thing that finds no room at first is let down once more: it counts once.
class Newcomer {
 public:
  bool IsTaken(const DragAndDropGameEvent& event);
  bool IsPlaced(const SolverGameEvent& event);  // not if it went back into the tray

 private:
  Ref<SceneObject> _thing;
  bool _isPlaced = false;
};
}  // namespace ChildsDeeds
