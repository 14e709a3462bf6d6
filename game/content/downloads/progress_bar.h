#pragma once
// For developers: how far something is, as a bar with its caption, over everything.
#include <string>

#include "object/maths.h"
#include "scene/component.h"

class CanvasRect;
class Label;

class ProgressBar : public Component {
  DESCRIBED;

 public:
  void Draw(float ratio, const std::string& text);  // 0 to 1
  void SetPlace(Vec2 place, float width);           // in parts of the screen; its lower left corner

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  Vec2 _place{0, 0};  // of the screen, its lower left corner
  float _width = 1, _ratio = 0;
  Ref<CanvasRect> _fill;
  Ref<CanvasRect> _back;
  Ref<Label> _text;
};
