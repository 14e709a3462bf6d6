#pragma once
// How many whole minutes this child has played in all. Whoever counts them answers; 0 until somebody does.
#include <functional>

extern std::function<int()> TotalPlaytime;
