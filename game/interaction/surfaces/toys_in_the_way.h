#pragma once
// Toys make way for a doll: what lies where it sits down hops aside. Tables, dolls and what another doll holds stay.
#include <vector>

#include "physics/physics.h"
#include "scene/scene_object.h"

bool MakesWayFor(const SceneObject& guest, const SceneObject& thing);
std::vector<Ref<SceneObject>> ToysInTheWay(const Box& room,
                                           const SceneObject& guest);  // what stands on one goes with it
void HopAside(const std::vector<Ref<SceneObject>>& toys);
// They hop aside. Where one finds no other place it stays, and there is no room for the guest: false.
bool FindOtherPlaces(const std::vector<Ref<SceneObject>>& toys, SceneObject& guest);
