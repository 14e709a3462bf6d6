#pragma once
// MovedList: which of the watched objects have changed pose, layer, parent or activity since the last look, also
// through an ancestor. Objects at rest, and objects that nobody watches, cost nothing.
//
//   static MovedList s_moved;                      // physics, rendering and canvas have one each
//   s_moved.Watch(collider.OwnObject());           // ends with the object
//   for (Ref<SceneObject> object : s_moved.Take()) UpdateColliders(*object);
#include <vector>

#include "object/object.h"

class SceneObject;

class MovedList {
 public:
  MovedList();
  ~MovedList();
  MovedList(const MovedList&) = delete;

  void Watch(SceneObject& object);              // it stands in the next list in any case
  const std::vector<Ref<SceneObject>>& Take();  // each once; holds until the next call

 private:
  friend class SceneObject;
  friend struct ObjectTree;
  static void Note(SceneObject& top);          // it and everything below has changed
  static void TellAbove(SceneObject& object);  // that somebody watches something below

  uint8_t _bit;
  std::vector<Ref<SceneObject>> _tops;  // of what changed
  std::vector<Ref<SceneObject>> _found;
  std::vector<SceneObject*> _open, _visited;  // kept, so that looking allocates nothing
};
