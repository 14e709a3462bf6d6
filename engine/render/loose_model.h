#pragma once
// A model straight from its .glb file, with the pictures beside it: for tools, tests and benchmarks.
#include <string>

class SceneObject;

SceneObject& LoadLooseModel(const std::string& file);  // stands in the active scene
