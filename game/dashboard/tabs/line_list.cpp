#include "game/dashboard/tabs/line_list.h"

#include <algorithm>
#include <iterator>

#include "assets/template.h"
#include "canvas/label.h"
#include "object/type.h"

TYPE(LineList, "Vantor.Debugging.Dashboard.LineList") {
  type.Base<Component>();
  type.Field("Line", &LineList::_line);
  type.Field("Limit", &LineList::_limit);
  type.Method("SetLimit", &LineList::SetLimit);
  type.Method("Clear", &LineList::Clear);
}

void LineList::SetLimit(int limit) {
  _limit = std::max(limit, 0);
  DropBeyondLimit();
}

void LineList::DropBeyondLimit() {
  const size_t limit = size_t(_limit);
  if (_coming.size() > limit) _coming.erase(_coming.begin(), _coming.end() - ptrdiff_t(limit));
  for (; _shown.size() > limit; _shown.erase(_shown.begin())) DestroyLater(_shown.front()->OwnObject());
}

void LineList::Add(std::string text, Color color) {
  _coming.push_back({std::move(text), color});
  if (_coming.size() > 2 * size_t(_limit)) DropBeyondLimit();
}

void LineList::Clear() {
  _coming.clear();
  for (const Ref<Label>& line : std::exchange(_shown, {})) DestroyLater(line->OwnObject());
}

// The oldest ones take the new texts, and go to the end. A flood takes several frames, so that none is long.
void LineList::OnUpdate() {
  if (_coming.empty()) return;
  constexpr size_t mostAtOnce = 50;
  DropBeyondLimit();
  const auto end = _coming.begin() + ptrdiff_t(std::min(_coming.size(), mostAtOnce));
  std::vector<Line> lines(std::make_move_iterator(_coming.begin()), std::make_move_iterator(end));
  _coming.erase(_coming.begin(), end);
  for (Line& line : lines) {
    Ref<Label> label;
    if (_shown.size() < size_t(_limit)) {
      SceneObject& made = Copy(*_line, {.Parent = _line->Parent()});
      made.SetActive(true);
      label = made.GetComponent<Label>();
    } else {
      label = _shown.front();
      _shown.erase(_shown.begin());
      label->OwnObject().SetIndex(_line->Parent()->ChildCount() - 1);
    }
    label->SetText(std::move(line.Text));
    label->SetOwnColor(line.Tint);
    _shown.push_back(label);
  }
}
