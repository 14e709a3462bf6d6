// KnifeTool: stands up when it is taken, and makes a stroke when it cuts.
//
//   "KnifeTool": { "Pivot": "Model", "DragRotation": [90, 0, 0], "ForwardOffset": 0.05, "DownwardOffset": -0.04 }
#include "animation/tween.h"
#include "authored/authoring.h"
#include "game/alchemy/recipes/alchemy_tool.h"
#include "game/touch/pointer_trigger.h"
#include "object/type.h"

class KnifeTool : public Component, public IAlchemyTool {
  DESCRIBED;

 public:
  void Play() override;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Pose {
    Vec3 Position, Angles;
  };
  void OnDragStarted(Ref<PointerTrigger>, const PointerPtr&) { Take(_held); }
  void OnDragEnded(Ref<PointerTrigger>, const PointerPtr&) { Take(_resting); }
  void Take(const Pose& pose);
  void Author(Authoring& authoring) { authoring.Default(_pointerTrigger, GetComponent<PointerTrigger>()); }

  Ref<SceneObject> _pivot;
  Ref<PointerTrigger> _pointerTrigger;
  Vec3 _dragOffset, _dragRotation;
  float _forwardOffset = 0, _forwardDuration = 0.25f;     // along its edge, and half of the whole stroke
  float _downwardOffset = 0, _downwardDuration = 0.125f;  // into the food
  Vec3 _cutRotation;                                      // at the end of the first half

  Pose _resting, _held;
  const Pose* _current = &_resting;
  Tween _stroke;
};

TYPE(KnifeTool, "Vantor.VIX.Content.Knife.KnifeTool") {
  type.Base<Component>();
  type.Field("Pivot", &KnifeTool::_pivot);
  type.Field("PointerTrigger", &KnifeTool::_pointerTrigger);
  type.Field("DragOffset", &KnifeTool::_dragOffset);
  type.Field("DragRotation", &KnifeTool::_dragRotation);
  type.Field("ForwardOffset", &KnifeTool::_forwardOffset);
  type.Field("ForwardDuration", &KnifeTool::_forwardDuration).NonNegative();
  type.Field("DownwardOffset", &KnifeTool::_downwardOffset);
  type.Field("DownwardDuration", &KnifeTool::_downwardDuration).NonNegative();
  type.Field("CutRotation", &KnifeTool::_cutRotation);
  type.Method("Cut", &KnifeTool::Play);
  type.Authoring(&KnifeTool::Author);
}

void KnifeTool::OnWake() {
  if (!_pivot) return;
  _resting = {_pivot->LocalPosition(), _pivot->LocalAngles()};
  _held = {_resting.Position + _dragOffset, _dragRotation};
}

void KnifeTool::OnEnabled() {
  if (!_pointerTrigger) return;
  _pointerTrigger->DragStarted.Add(this, &KnifeTool::OnDragStarted);
  _pointerTrigger->DragEnded.Add(this, &KnifeTool::OnDragEnded);
}

void KnifeTool::OnDisabled() {
  if (!_pointerTrigger) return;
  _pointerTrigger->DragStarted.Remove(this, &KnifeTool::OnDragStarted);
  _pointerTrigger->DragEnded.Remove(this, &KnifeTool::OnDragEnded);
}

void KnifeTool::Take(const Pose& pose) {
  _stroke.Stop();
  _current = &pose;
  if (!_pivot) return;
  _pivot->SetLocalPosition(pose.Position);
  _pivot->SetLocalAngles(pose.Angles);
}

// Down and forward at once, then back to how it was held.
void KnifeTool::Play() {
  if (!_pivot) return;
  Take(*_current);
  const Pose& from = *_current;
  const Vec3 end = from.Position + Vec3(_forwardOffset, _downwardOffset, 0);
  Sequence stroke;
  stroke.Insert(0, Tweens::MoveLocal(_pivot, end, _forwardDuration, Axes::X).With(Ease::OutSine));
  stroke.Insert(0, Tweens::MoveLocal(_pivot, end, _downwardDuration, Axes::Y).With(Ease::OutQuad));
  stroke.Insert(0, Tweens::TurnLocal(_pivot, from.Angles + _cutRotation, _forwardDuration).With(Ease::Linear));
  const float back = _forwardDuration;
  stroke.Insert(back, Tweens::MoveLocal(_pivot, from.Position, _forwardDuration, Axes::X).With(Ease::InOutSine));
  stroke.Insert(back, Tweens::MoveLocal(_pivot, from.Position, _downwardDuration, Axes::Y).With(Ease::InOutQuad));
  stroke.Insert(back, Tweens::TurnLocal(_pivot, from.Angles, _forwardDuration).With(Ease::Linear));
  _stroke = stroke.For(_pivot);
}
