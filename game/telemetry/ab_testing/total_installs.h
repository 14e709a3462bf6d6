#pragma once
// How often this family has installed the game. Whoever counts it answers; 0 until somebody does.
#include <functional>

extern std::function<int()> TotalInstalls;
