#pragma once
// Toys make way for dolls, furniture and doors: what lies where one of them comes hops aside. Tables and what another
// doll holds stay. So does a doll, unless a friend comes who would hide her face, or hers.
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
