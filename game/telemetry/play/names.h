#pragma once
// What reports call rooms, dolls and things: by names of our own, never by one that a child or a file has given.
#include <set>
#include <string>

#include "data/text.h"
#include "game/scene/tags/tag.h"

class FlowParameters;
class SceneObject;

// In alphabetical order, each once.
struct ByName {
  bool operator()(const std::string& a, const std::string& b) const {
    const int order = Compare(a, b, TextOrder::Root);
    return order != 0 ? order < 0 : a < b;
  }
};
using NameSet = std::set<std::string, ByName>;

namespace TelemetryNames {
bool IsRoom(const Tag& room);                  // false: the floor has only just opened
std::string OfRoom(const Tag& room);           // "kitchen"; "N/A" for none
std::string OfActiveRoom();                    // "N/A" where there are no rooms
std::string OfThing(const SceneObject& root);  // "mug"; "Glacia"
std::string OfItem(const std::string& id);     // of a tray; all that a child has designed are "own_design"
}  // namespace TelemetryNames

// A screen's parameter, if it is a text.
std::string TextParameter(const FlowParameters& parameters, std::string_view key, std::string otherwise = {});
