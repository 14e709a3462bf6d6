#include "scene/moved_list.h"

#include <array>
#include <bit>

#include "scene/scene_object.h"

namespace {
std::array<MovedList*, 8> s_lists;
}

MovedList::MovedList() {
  size_t place = 0;
  while (place < s_lists.size() && s_lists[place]) ++place;
  if (place == s_lists.size()) throw InvalidOperationError("There are eight lists of moved objects already");
  s_lists[place] = this;
  _bit = uint8_t(1 << place);
}

MovedList::~MovedList() { s_lists[size_t(std::countr_zero(_bit))] = nullptr; }

void MovedList::Watch(SceneObject& object) {
  if (object._watchers & _bit) return;
  object._watchers |= _bit;
  object._watchersBelow |= _bit;
  TellAbove(object);
  Note(object);
}

void MovedList::TellAbove(SceneObject& object) {
  const uint8_t watchers = object._watchersBelow;
  for (SceneObject* above = object._parent; above && (watchers & ~above->_watchersBelow); above = above->_parent)
    above->_watchersBelow |= watchers;
}

void MovedList::Note(SceneObject& top) {
  for (uint8_t lists = uint8_t(top._watchersBelow & ~top._listed); lists; lists &= uint8_t(lists - 1)) {
    MovedList* list = s_lists[size_t(std::countr_zero(lists))];
    if (!list) continue;
    std::vector<Ref<SceneObject>>& tops = list->_tops;
    if (tops.size() == tops.capacity())  // as long as nothing is drawn nobody takes them
      std::erase_if(tops, [](const Ref<SceneObject>& one) { return !one; });
    tops.push_back(top);
  }
  top._listed |= top._watchersBelow;
}

const std::vector<Ref<SceneObject>>& MovedList::Take() {
  _found.clear();
  if (_tops.empty()) return _found;
  for (const Ref<SceneObject>& top : _tops) {
    if (!top) continue;
    top->_listed &= uint8_t(~_bit);
    _open.push_back(top.Get());
    while (!_open.empty()) {  // what was visited was visited with everything below it
      SceneObject& object = *_open.back();
      _open.pop_back();
      if (!(object._watchersBelow & _bit) || (object._visited & _bit)) continue;
      object._visited |= _bit;
      _visited.push_back(&object);
      if (object._watchers & _bit) _found.push_back(object);
      for (auto child = object._children.rbegin(); child != object._children.rend(); ++child)
        _open.push_back(child->get());
    }
  }
  for (SceneObject* object : _visited) object->_visited = 0;
  _visited.clear();
  _tops.clear();
  return _found;
}
