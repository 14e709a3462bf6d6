#pragma once
// A part of a screen that opens and closes, as the sections of a long page.
//
//   "VUIExpandableLayoutElement": { "OpenedHeight": 300, "MatchContentHeight": true }
#include "animation/tween.h"
#include "game/ui/layout/canvas_element_events.h"
#include "game/ui/widgets/vui_layout_element.h"

class VUIExpandableLayoutElement : public VUILayoutElement {
  DESCRIBED;

 public:
  static constexpr int RamThresholdForAnimations = 1024;  // megabytes; devices with less open at once

  Event<> Closed, OpenStarted, Opened;
  void Open();
  void Close();
  bool IsOpen() const { return Preferred().y > 0 && Preferred().y == _openedHeight; }
  bool IsClosed() const { return Preferred().y == -1 || Preferred().y == _closedHeight; }
  void UpdateConstraints();  // after its content has changed

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  void Show(float share);  // 0: closed, 1: open
  void OnClosed();
  void SetToggleObjects(bool isActive);
  void OnLayoutCompleted() { _wasLayoutRebuilt = true; }

  bool _matchContentWidth = false, _matchContentHeight = false;
  Ease _closeEaseType = Ease::InQuad, _openEaseType = Ease::OutQuad;
  float _closeDuration = 0.25f, _openDuration = 0.25f;
  float _closedHeight = 0, _closedWidth = 300, _openedWidth = 300, _openedHeight = 300;
  std::vector<Ref<SceneObject>> _toggleObjects;  // active only while it is open
  Ref<CanvasElementEvents> _canvasElementEvents;
  bool _wasLayoutRebuilt = false;
  Tween _tween;
};
