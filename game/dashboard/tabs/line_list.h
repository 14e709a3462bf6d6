#pragma once
// LineList: the last lines of something that goes on, the newest at the bottom. Beside the ScrollView that shows them;
// however many come in a frame, it only handles those that stay.
#include <string>
#include <vector>

#include "object/maths.h"
#include "scene/component.h"

class Label;

class LineList : public Component {
  DESCRIBED;

 public:
  int Limit() const { return _limit; }
  void SetLimit(int limit);  // below 0 counts as 0
  void Add(std::string text, Color color);
  void Clear();

 protected:
  void OnUpdate() override;

 private:
  struct Line {
    std::string Text;
    Color Tint;
  };
  void DropBeyondLimit();

  Ref<SceneObject> _line;  // a label, switched off: each line is a copy, which stands beside it
  int _limit = 200;
  std::vector<Line> _coming;
  std::vector<Ref<Label>> _shown;
};
