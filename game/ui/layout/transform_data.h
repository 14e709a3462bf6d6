/*
 * Holds a pose, or a pose with a rectangle's layout; ApplyTo is not virtual, so through a
 * TransformData reference only the pose is written.
 */
#pragma once
// How something stands on the screen, as a value.
#include "canvas/canvas_rect.h"

struct TransformData {
  Vec3 LocalPosition;
  Quat LocalRotation{1, 0, 0, 0};
  Vec3 LocalScale{1};
  void ApplyTo(SceneObject& object) const;
  static TransformData Of(const SceneObject& object);
};

struct RectTransformData : TransformData {
  Vec2 AnchorMin{0.5f}, AnchorMax{0.5f}, AnchoredPosition, Pivot{0.5f}, SizeDelta{100};
  void ApplyTo(CanvasRect& rect) const;
  static RectTransformData Of(const CanvasRect& rect);
};
