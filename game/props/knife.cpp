// KnifeTool: stands up when it is taken, and chops when it cuts.
//
//   "KnifeTool": { "Pivot": "Model", "DragRotation": [90, 0, 0], "DownwardOffset": -0.13, "Chops": 2 }
#include "game/alchemy/recipes/alchemy_tool.h"
#include "game/props/held_tool.h"
#include "object/type.h"

class KnifeTool : public HeldTool, public IAlchemyTool {
  DESCRIBED;

 public:
  void Play() override;

 private:
  float _forwardOffset = 0, _forwardDuration = 0.25f;     // along its edge, and half of the whole stroke
  float _downwardOffset = 0, _downwardDuration = 0.125f;  // into the food
  Vec3 _cutRotation;                                      // at the end of the first half
  int32_t _chops = 1;
};

TYPE(KnifeTool, "Vantor.VIX.Content.Knife.KnifeTool") {
  type.Base<HeldTool>();
  type.Field("ForwardOffset", &KnifeTool::_forwardOffset);
  type.Field("ForwardDuration", &KnifeTool::_forwardDuration).NonNegative();
  type.Field("DownwardOffset", &KnifeTool::_downwardOffset);
  type.Field("DownwardDuration", &KnifeTool::_downwardDuration).NonNegative();
  type.Field("CutRotation", &KnifeTool::_cutRotation);
  type.Field("Chops", &KnifeTool::_chops).NonNegative();
  type.Method("Cut", &KnifeTool::Play);
}

// Down and forward at once, then back to how it was held.
void KnifeTool::Play() {
  if (!_pivot) return;
  const Pose& from = Current();
  Take(from);
  const Vec3 end = from.Position + Vec3(_forwardOffset, _downwardOffset, 0);
  Sequence stroke;
  stroke.Insert(0, Tweens::MoveLocal(_pivot, end, _forwardDuration, Axes::X).With(Ease::OutSine));
  stroke.Insert(0, Tweens::MoveLocal(_pivot, end, _downwardDuration, Axes::Y).With(Ease::OutQuad));
  stroke.Insert(0, Tweens::TurnLocal(_pivot, from.Angles + _cutRotation, _forwardDuration).With(Ease::Linear));
  const float back = _forwardDuration;
  stroke.Insert(back, Tweens::MoveLocal(_pivot, from.Position, _forwardDuration, Axes::X).With(Ease::InOutSine));
  stroke.Insert(back, Tweens::MoveLocal(_pivot, from.Position, _downwardDuration, Axes::Y).With(Ease::InOutQuad));
  stroke.Insert(back, Tweens::TurnLocal(_pivot, from.Angles, _forwardDuration).With(Ease::Linear));
  Begin(stroke.Repeat(_chops).For(_pivot));
}
