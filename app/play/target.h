#pragma once
// What a script means by "Kitchen/Oven", tag:DrinkingVessel#2, text:"Play" or 0.5,0.3, and where a finger touches it.
// spot "Sofa/Seat" or spot "Sofa" 0.3,0.5,0 is where an object's own place, or a point in its own metres, is seen now,
// whatever lies there.
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/play/script.h"
#include "object/maths.h"
#include "scene/scene_object.h"

struct Target {
  Word Said;
  std::optional<Vec2> Point;  // of the screen, from the bottom left, 0 to 1
  std::optional<Vec3> Spot;   // of the object

  static Target Read(Words& words);
  std::vector<Ref<SceneObject>> FindAll() const;  // active ones
  Ref<SceneObject> Find() const;                  // the one that "#" asks for, else the first
  Ref<SceneObject> Need() const;                  // throws if there is none

  // The middle of what a finger could touch of it now; throws if that is nothing, and says what is in the way.
  Vec2 Touch() const;
  // The same for a finger that goes down there: a plate is taken beside what lies on it.
  Vec2 Grip() const;

 private:
  Vec2 Reach(bool isGrip) const;
};

// Where an object stands on the screen, in pixels. Areas add the shapes that they know.
struct PlayShape {
  explicit PlayShape(std::optional<Rect> (*measure)(const SceneObject&));
};

// Another prefix: tag, item, text...
struct PlayPrefix {
  PlayPrefix(const char* prefix, std::vector<Ref<SceneObject>> (*find)(const std::string& text));
};

std::string PathOf(const SceneObject& object);
// The middle of what a finger could touch of it now; none: nothing.
std::optional<Vec2> TouchPoint(SceneObject& object);
// Who would answer to a finger at a pixel of the screen; none: nobody.
Ref<SceneObject> TakerAt(Vec2 pixel);
// All that answers to fingers, also where none can reach it now.
std::vector<Ref<SceneObject>> ListenersToFingers();
// What a finger would meet at a place from 0 to 1, as a script names it: spot "Sofa" 0.3,0.5,0.1.
std::string SpotAt(Vec2 point);
// All that a finger could touch now, with the names to use, and where it meets them on the screen, from 0 to 1.
std::vector<std::pair<std::string, Vec2>> TouchableThings();
