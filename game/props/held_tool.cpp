#include "game/props/held_tool.h"

#include "authored/authoring.h"
#include "object/type.h"

TYPE(HeldTool, "Vantor.VIX.Content.HeldTool") {
  type.Base<Component>();
  type.Field("Pivot", &HeldTool::_pivot);
  type.Field("PointerTrigger", &HeldTool::_pointerTrigger);
  type.Field("DragOffset", &HeldTool::_dragOffset);
  type.Field("DragRotation", &HeldTool::_dragRotation);
  type.Authoring(&HeldTool::Author);
}

void HeldTool::Author(Authoring& authoring) { authoring.Default(_pointerTrigger, GetComponent<PointerTrigger>()); }

void HeldTool::OnWake() {
  if (!_pivot) return;
  _resting = {_pivot->LocalPosition(), _pivot->LocalAngles()};
  _held = {_resting.Position + _dragOffset, _dragRotation};
}

void HeldTool::OnEnabled() {
  if (!_pointerTrigger) return;
  _pointerTrigger->DragStarted.Add(this, &HeldTool::OnDragStarted);
  _pointerTrigger->DragEnded.Add(this, &HeldTool::OnDragEnded);
}

void HeldTool::OnDisabled() {
  if (!_pointerTrigger) return;
  _pointerTrigger->DragStarted.Remove(this, &HeldTool::OnDragStarted);
  _pointerTrigger->DragEnded.Remove(this, &HeldTool::OnDragEnded);
}

void HeldTool::OnDragStarted(Ref<PointerTrigger>, const PointerPtr&) {
  _isHeld = true;
  Take(_held);
}

void HeldTool::OnDragEnded(Ref<PointerTrigger>, const PointerPtr&) {
  _isHeld = false;
  if (!_stroke.IsPlaying()) Take(_resting);
}

void HeldTool::Begin(Tween stroke) {
  _stroke = stroke;
  _stroke.Then({this, [this] { Take(Current()); }});
}

void HeldTool::Take(const Pose& pose) {
  _stroke.Stop();
  if (!_pivot) return;
  _pivot->SetLocalPosition(pose.Position);
  _pivot->SetLocalAngles(pose.Angles);
}
