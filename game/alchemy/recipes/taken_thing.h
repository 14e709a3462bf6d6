#pragma once
// TakenThing: something that a recipe has taken. It still stands there, in the way of others, but no finger can carry
// it away, no other recipe gets it, and it is saved as it was before. Then it is used up, or given back.
#include <vector>

#include "object/object.h"
#include "scene/pose.h"

class CombinableBehaviour;
class Component;
class IAnchor;
class ObjectProxy;
class SceneObject;

class TakenThing {
 public:
  // One that keeps its stack stays where it is in that, until it makes way or when it is given back.
  TakenThing(CombinableBehaviour& thing, bool keepsStack);

  void PutDownLoad();  // what lay on it finds a place beside it

  bool IsThere() const;  // nobody has thrown it away, and its room is not being closed
  void MakeWay();        // what it becomes may stand in its place; then it must be used up
  void UseUp();
  void GiveBack();

 private:
  void SwitchOff(Ref<Component> part);

  Ref<CombinableBehaviour> _thing;
  Ref<ObjectProxy> _proxy;  // none for what is not saved
  bool _wasAutonomous = false, _keepsStack;
  Pose _pose;  // an intro moves and shrinks it
  std::vector<Ref<SceneObject>> _load;
  std::vector<Ref<IAnchor>> _anchors;
  std::vector<Ref<Component>> _off;
};
