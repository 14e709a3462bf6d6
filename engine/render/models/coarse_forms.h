#pragma once
// The forms of a mesh for where it is small, and for shadows. They share its vertices, so colours, bones and moods
// stay.
#include "render/mesh.h"

std::vector<CoarseForm> MakeCoarseForms(const Mesh& mesh);
