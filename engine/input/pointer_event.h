#pragma once
// One press of one finger, shared by everybody it touches. Game code keeps it, writes to it and reads it frames later;
// the next press is a new one.
#include <memory>
#include <vector>

#include "object/maths.h"
#include "scene/scene_object.h"

class Camera;
class Raycaster;

// What lies under a finger, as a raycaster found it.
struct PointerHit {
  Ref<SceneObject> Object;
  Ref<Raycaster> Source;
  float Distance = 0, Index = 0;  // along the ray; its number among all hits of the finger
  int SortLayer = 0, SortOrder = 0;
  float CameraDepth = 0;
  int DrawOrder = 0;  // within one canvas: later is in front
  int Display = 0;
  Vec3 Point, Normal;
  Vec2 Screen;
  explicit operator bool() const { return bool(Object); }
};

struct BaseEvent {  // select, deselect, update-selected, submit, cancel
  virtual ~BaseEvent() = default;
  bool Used = false;
};
using BasePtr = std::shared_ptr<BaseEvent>;

enum class MoveDirection { Left, Right, Up, Down };
struct MoveEvent : BaseEvent {
  MoveDirection Direction = MoveDirection::Left;
  Vec2 Vector;
};
using MovePtr = std::shared_ptr<MoveEvent>;

struct PointerEvent : BaseEvent {
  int Id = 0;  // the finger
  Vec2 Position, Delta, PressPosition, Scroll;
  PointerHit Hit, PressHit;  // under it now, and where it went down
  Ref<SceneObject> Entered;
  // Who took the press, the one before, who would take a click, and who is dragged. Handlers may exchange or clear
  // Dragged: the next drag, drop and end go to whoever stands there.
  Ref<SceneObject> Pressed, LastPressed, ClickTarget, Dragged;
  std::vector<Ref<SceneObject>> Hovered;  // the object under the finger, then its ancestors
  bool Dragging = false, UseThreshold = true, CanClick = true;
  bool WasCanceled = false;  // no finger let go: a call, a dialog or a lock has ended the press
  double PressTime = 0;      // unscaled

  Ref<Camera> PressCamera() const;  // that saw the object pressed; none for an overlay
  Ref<Camera> HitCamera() const;
  void CopyFrom(const PointerEvent& other);  // all but Pressed, LastPressed, Hovered and Used
};
using PointerPtr = std::shared_ptr<PointerEvent>;
