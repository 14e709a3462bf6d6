#pragma once
// Layouts that differ by the shape of the screen. When it wakes, the entry whose ratio of width to height is nearest to
// the screen's is applied, once:
//
//   "DynamicRectTransform": { "RectByAspectRatios": [
//       { "Name": "Tablet", "AspectRatio": 1.333, "Data": { "SizeDelta": [900, 600], ... } }, ... ] }
//
// "RecordedAspect": 1.78 takes the authored layout itself as the entry for that ratio.
#include <string>
#include <vector>

#include "canvas/canvas_rect.h"
#include "object/event.h"

class Authoring;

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

float ScreenAspectRatio();  // width to height

class DynamicLegacyTransform : public Component {
  DESCRIBED;

 public:
  struct ScreenTransform {
    std::string Name;
    float AspectRatio = 0;
    TransformData Data;
  };
  void ApplyAspectRatio();

 protected:
  void OnWake() override { ApplyAspectRatio(); }

 private:
  void Author(Authoring& authoring);
  Ref<SceneObject> _transform;  // left out: its own
  std::vector<ScreenTransform> _transformsByAspectRatios;
  float _recordedAspect = 0;
};

class DynamicRectTransform : public Component {
  DESCRIBED;

 public:
  struct ScreenRectTransform {
    std::string Name;
    float AspectRatio = 0;
    RectTransformData Data;
  };
  void ApplyAspectRatio();

 protected:
  void OnWake() override { ApplyAspectRatio(); }

 private:
  void Author(Authoring& authoring);
  Ref<CanvasRect> _rectTransform;  // left out: the one beside it
  std::vector<ScreenRectTransform> _rectByAspectRatios;
  float _recordedAspect = 0;
};

// Raises the event of that entry instead, with its name and ratio.
class DynamicRectTrigger : public Component {
  DESCRIBED;

 public:
  using TriggerEvent = ::Event<const std::string&, float>;
  struct ScreenRectTriggerData {
    std::string Name;
    float AspectRatio = 0;
    TriggerEvent AspectRatioTriggered;
  };
  TriggerEvent AspectRatioTriggered;
  void CheckAspectRatioTriggers();

 protected:
  void OnWake() override { CheckAspectRatioTriggers(); }

 private:
  void Author(Authoring& authoring);
  Ref<CanvasRect> _rectTransform;  // left out: the one beside it; without any it raises nothing
  std::vector<ScreenRectTriggerData> _eventByAspectRatios;
};
