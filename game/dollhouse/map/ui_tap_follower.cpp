#include "canvas/canvas.h"
#include "input/input.h"
#include "object/type.h"

// UITapFollower: keeps its rectangle under the finger. Touch events wired in data move it.
class UITapFollower : public Component {
  DESCRIBED;

 public:
  void UpdatePosition();

 private:
  Ref<Canvas> _canvas;
};

TYPE(UITapFollower, "Vantor.VIX.UI.UITapFollower") {
  type.Base<Component>();
  type.Field("Canvas", &UITapFollower::_canvas);
  type.Method("UpdatePosition", &UITapFollower::UpdatePosition);
}

void UITapFollower::UpdatePosition() {
  const Ref<CanvasRect> area = _canvas ? _canvas->GetComponent<CanvasRect>() : nullptr;
  const auto place = area ? area->ToLocal(Input::Primary().Position, _canvas->EventCamera()) : std::nullopt;
  if (place) CanvasRect::Of(OwnObject()).SetAnchoredPosition(*place);
}
