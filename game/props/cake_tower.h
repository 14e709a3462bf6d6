#pragma once
// CakeTower: cakes that stand upon one another while they are being cut, and how their pieces do so afterwards.
//
//   tower->Hold(strawberry);                 // as long as the recipes run
//   tower->Layers[0].Slices = ...;
//   tower->Stand();                          // in the frame in which the cakes are used up
//
// One that ends before gives everything back as it is.
#include <vector>

#include "game/interaction/spawning/coming_thing.h"

class CombinableBehaviour;
class Component;
class IAnchor;
class ObjectProxy;
class SceneObject;

class CakeTower {
 public:
  struct Layer {
    Ref<CombinableBehaviour> Cake;
    int Below;                             // the layer that it stands on; -1: none
    std::vector<Ref<ObjectProxy>> Slices;  // none: it stays whole
    std::vector<Ref<SceneObject>> Load;    // what lies on it, besides other layers and the topper

    std::vector<Ref<SceneObject>> Pieces() const;
  };
  ~CakeTower() { Release(); }

  void Hold(const Ref<SceneObject>& thing);  // out of reach, and in nobody's way, until all stands again
  void Stand();                              // each piece on one of those below it, and what lay there on them

  std::vector<Layer> Layers;  // from below
  Ref<SceneObject> Topper;
  int TopLayer = 0;                 // that the topper stands on
  std::vector<ComingThing> Copies;  // of the topper, for the other pieces
  Vec3 Shift;                       // of all pieces, so that those in front stay in the house
  Ref<IAnchor> Place;               // that the tower stands on; none: the floor
  int Coming = 0;                   // layers that are being cut

 private:
  void Release();
  void Decorate();
  void PutBack(SceneObject& thing, const Layer& layer);

  std::vector<Ref<Component>> _held;
  std::vector<Ref<SceneObject>> _inTheWay;  // of what lies on top
};
