#pragma once
// PainterComponent: a tool that a child holds over walls, floors and furniture. Each shows its paint as long as the
// finger is there, and keeps it when the finger lifts. Whatever else ends the drag leaves the house as it was.
//
//   "components": {
//     "PointerTrigger": { "EventMask": ["DragStarted", "DragEnded"] },
//     "PaintBrush": { "Renderer": "Bristles", "RaycastLayerMask": ["Touchable", "PaintSurfaces"] }
//   },
//   "wire": [
//     { "on": "PointerTrigger.DragStarted", "call": "PaintBrush.OnDragStarted" },
//     { "on": "PointerTrigger.DragEnded", "call": "PaintBrush.OnDragEnd" }
//   ]
//
// What it paints with says the record of its item, which derived classes read and show.
#include "assets/asset_ref.h"
#include "game/dollhouse/dollhouse_tool.h"
#include "game/scene/tags/tag_comparison.h"
#include "input/pointer_event.h"
#include "scene/component.h"

class Camera;
class IPaintable;
class PaintableTarget;
class PointerTrigger;
class Texture;

class PainterComponent : public Component, public IDollhouseTool {
  DESCRIBED;

 public:
  ::Event<Ref<PainterComponent>> PaintApplied, OnPreview;

  void Initialize(const std::string& inventoryID) override;
  bool IsInitialized() const { return _isInitialized; }  // without it neither previews nor paints
  const PointerPtr& EventData() const { return _eventData; }

  void OnDragStarted(Ref<PointerTrigger> trigger, const PointerPtr& event);
  void OnDragEnd(Ref<PointerTrigger> trigger, const PointerPtr& event);

 protected:
  void OnWake() override;
  void OnLateUpdate() override;
  void OnDestroyed() override { EndPreview(); }

  virtual bool TakeUp(const std::string& itemID) = 0;  // false: that item is not for such a tool
  void SetColor(Color color) { _color = color; }
  void SetTexture(const std::optional<std::string>& guid);
  const Ref<SceneObject>& PaintAppliedVfx() const { return _paintAppliedVfx; }  // shown when it has painted

 private:
  void Follow();
  Ref<IPaintable> RaycastPaintableTarget(Vec2 pointed) const;
  void EndPreview();
  void Apply(PaintableTarget& surface);
  void Announce(bool hasBegun);

  bool _clearPaint = false;     // takes off paint and pattern
  LayerMask _raycastLayerMask;  // each of them is looked at by itself: no crowd on one hides what another has
  std::string _raycastCameraRegistryId = "StageCamera";
  TagComparison _tagComparison;  // which surfaces it is for
  float _spawningDepth = 4;      // how far before the camera it is held
  Ref<SceneObject> _paintAppliedVfx;

  Color _color;
  AssetRef<Texture> _textureReference;
  Ref<Camera> _raycastCamera;
  Ref<PaintableTarget> _paintableTarget;  // under the finger, and showing this paint
  PointerPtr _eventData;                  // of the finger that holds it
  bool _isInitialized = false;
};
