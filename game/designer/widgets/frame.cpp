/*
 * Moves the upper right offset of a canvas element towards a target with a damped spring, one step
 * a frame.
 */
#include "game/designer/widgets/frame.h"

#include "animation/smoothing.h"
#include "canvas/canvas_rect.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(RectTransformFrame, "Vantor.VIX.ClothingDesigner.RectTransformFrame") {
  type.Base<Component>();
  type.Field("DampingRatio", &RectTransformFrame::_dampingRatio).NonNegative();
  type.Field("Frequency", &RectTransformFrame::_frequency).NonNegative();
}

// Starts at rest where the layout has put it; a target set before waking is overwritten here.
void RectTransformFrame::OnWake() { TargetOffsetMax = CanvasRect::Of(OwnObject()).OffsetMax(); }

void RectTransformFrame::OnUpdate() {
  CanvasRect& frame = CanvasRect::Of(OwnObject());
  Vec2 offset = frame.OffsetMax();
  SpringStep(offset, _velocity, TargetOffsetMax, _frequency, _dampingRatio, Time::Delta());
  frame.SetOffsetMax(offset);
}
