#pragma once
// Toys make way for dolls, furniture and doors: what lies where one of them comes hops aside. Tables stay, and so does
// what a doll holds or sits on. When dolls make way for one another, friends_make_way.h says.
#include <optional>
#include <vector>

#include "game/interaction/solvers/solver.h"
#include "physics/physics.h"
#include "scene/scene_object.h"

bool MakesWayFor(const SceneObject& guest, const SceneObject& thing);
std::vector<Ref<SceneObject>> ToysInTheWay(const Box& room,
                                           const SceneObject& guest);  // what stands on one goes with it
std::vector<Ref<SceneObject>> ToysInTheWay(const SceneObject& guest,
                                           Vec3 target);  // where the guest's pivot comes to be
void HopAside(std::vector<Ref<SceneObject>> toys);        // one in each frame, to where it finds room then

// Where each of them would hop to if the guest came to stand there. None: one finds no room, and so all stay.
std::optional<HopsAside> FindHops(const std::vector<Ref<SceneObject>>& toys, const SceneObject& guest, Vec3 target,
                                  int* patience);
void HopAside(const HopsAside& hops);
