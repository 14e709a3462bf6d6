#include "game/ui/widgets/vui_expandable_layout_element.h"

#include <limits>

#include "device/host.h"
#include "game/ui/input/vui_event_system.h"
#include "object/type.h"

TYPE(VUIExpandableLayoutElement, "Vantor.UI.Components.VUIExpandableLayoutElement") {
  type.Base<VUILayoutElement>();
  type.Field("MatchContentWidth", &VUIExpandableLayoutElement::_matchContentWidth);
  type.Field("MatchContentHeight", &VUIExpandableLayoutElement::_matchContentHeight);
  type.Field("CloseEaseType", &VUIExpandableLayoutElement::_closeEaseType);
  type.Field("CloseDuration", &VUIExpandableLayoutElement::_closeDuration);
  type.Field("ClosedHeight", &VUIExpandableLayoutElement::_closedHeight);
  type.Field("ClosedWidth", &VUIExpandableLayoutElement::_closedWidth);
  type.Field("OpenEaseType", &VUIExpandableLayoutElement::_openEaseType);
  type.Field("OpenDuration", &VUIExpandableLayoutElement::_openDuration);
  type.Field("OpenedWidth", &VUIExpandableLayoutElement::_openedWidth);
  type.Field("OpenedHeight", &VUIExpandableLayoutElement::_openedHeight);
  type.Field("ToggleObjects", &VUIExpandableLayoutElement::_toggleObjects);
}

void VUIExpandableLayoutElement::OnWake() {
  _canvasElementEvents = GetComponent<CanvasElementEvents>();
  if (Host::Current().Device->Memory() < int64_t(RamThresholdForAnimations) << 20) _closeDuration = _openDuration = 0;
}

void VUIExpandableLayoutElement::OnEnabled() {
  VUILayoutElement::OnEnabled();
  if (_canvasElementEvents)
    _canvasElementEvents->LayoutCompleted.Add(this, &VUIExpandableLayoutElement::OnLayoutCompleted);
}

void VUIExpandableLayoutElement::OnDisabled() {
  VUILayoutElement::OnDisabled();
  if (_canvasElementEvents)
    _canvasElementEvents->LayoutCompleted.Remove(this, &VUIExpandableLayoutElement::OnLayoutCompleted);
}

void VUIExpandableLayoutElement::OnLateUpdate() {
  if (std::exchange(_wasLayoutRebuilt, false) && IsClosed()) OnClosed();
}

void VUIExpandableLayoutElement::SetToggleObjects(bool isActive) {
  for (const Ref<SceneObject>& object : _toggleObjects)
    if (object) object->SetActive(isActive);
}

void VUIExpandableLayoutElement::Open() {
  OpenStarted();
  SetToggleObjects(true);
  UpdateConstraints();
  _tween.Stop();
  _tween = Tweens::Value(0.0f, 1.0f, _openDuration, {this, &VUIExpandableLayoutElement::Show})
               .With(_openEaseType)
               .For(this)
               .Then({this, [this] { Opened(); }});
}

void VUIExpandableLayoutElement::Close() {
  _tween.Stop();
  _tween = Tweens::Value(1.0f, 0.0f, _closeDuration, {this, &VUIExpandableLayoutElement::Show})
               .With(_closeEaseType)
               .For(this)
               .Then({this, &VUIExpandableLayoutElement::OnClosed});
}

void VUIExpandableLayoutElement::Show(float share) {
  share = std::clamp(share, 0.0f, 1.0f);
  SetPreferred({glm::mix(_closedWidth, _openedWidth, share), glm::mix(_closedHeight, _openedHeight, share)});
}

void VUIExpandableLayoutElement::OnClosed() {
  SetToggleObjects(false);
  VUIEventSystem::SetSelectedSceneObject({});
  Closed();
}

void VUIExpandableLayoutElement::UpdateConstraints() {
  const bool wasOpen = IsOpen();
  SetPreferred({Preferred().x, -1});
  if (_matchContentWidth || _matchContentHeight) {
    if (const Ref<CanvasRect> own = GetComponent<CanvasRect>()) Layout::Rebuild(*own);
    Vec2 largest(0);
    for (const Ref<CanvasRect>& rect : GetAllBelow<CanvasRect>())
      largest =
          glm::max(largest, Vec2(Layout::SizeOf(*rect, Axis::X).Preferred, Layout::SizeOf(*rect, Axis::Y).Preferred));
    if (_matchContentWidth) _openedWidth = largest.x;
    if (_matchContentHeight) _openedHeight = largest.y;
  }
  for (float* size : {&_closedHeight, &_closedWidth, &_openedHeight, &_openedWidth})
    *size = std::clamp(*size, 0.0f, std::numeric_limits<float>::max());
  if (wasOpen) SetPreferred({_openedWidth, _openedHeight});
}
