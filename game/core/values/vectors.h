#pragma once
// Vectors as texts, and points that are picked or built. Arithmetic, component by component, is GLM's.
#include <string>
#include <string_view>
#include <vector>

#include "object/maths.h"

std::string ToInvariantString(Vec2 vector);  // "(1, 2.5)"
std::string ToInvariantString(Vec3 vector);
// With brackets or without. Zero for other texts, which are logged.
Vec3 ParseVector3(std::string_view text);
Int2 ParseVector2Int(std::string_view text);

bool IsSameDirection(Vec3 a, Vec3 b);  // no more than a right angle apart; one without length fits all
bool IsValid(Quat rotation);           // all numbers, and not all zero
bool IsDefault(Quat rotation);         // all zero, or as good as
float MaxComponent(Vec2 vector);       // the later one where they can't be compared
float MaxComponent(Vec3 vector);

// Every combination; the last coordinate changes first.
std::vector<Vec2> GetCartesianProduct(const std::vector<float>& optionsX, const std::vector<float>& optionsY);
std::vector<Vec3> GetCartesianProduct(const std::vector<float>& optionsX, const std::vector<float>& optionsY,
                                      const std::vector<float>& optionsZ);
std::vector<Vec3> GetCubeVertices(float scale = 1);  // around the origin, edges of that length

Vec3 GetRandomPoint(const Bounds& box);
bool Contains(const Bounds& box, const Bounds& other);
float GetVolume(const Bounds& box);
