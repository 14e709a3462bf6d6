#include "object/event.h"

void AnyHandler::KeepFunction(void* function, void (*destroy)(void*)) {
  _function = std::shared_ptr<void>(function, destroy);
  _target = function;
}

bool operator==(const AnyHandler& a, const AnyHandler& b) {
  return a._target == b._target && a._call == b._call && a._method == b._method && a._owner == b._owner;
}

namespace {
template <class Test>
void EraseUnwired(std::vector<AnyHandler>& handlers, int wired, Test test) {
  handlers.erase(std::remove_if(handlers.begin() + wired, handlers.end(), test), handlers.end());
}
}  // namespace

AnyEvent& AnyEvent::operator=(const AnyEvent& other) {
  if (this == &other) return *this;
  const AnyEvent copy(other);
  Clear();
  AddAll(copy);
  return *this;
}

void AnyEvent::AddLast(AnyHandler handler) {
  List& list = Changeable();
  EraseUnwired(list.Handlers, list.Wired, [&](const AnyHandler& known) { return known == handler; });
  if (list.Handlers.size() == list.Handlers.capacity())
    EraseUnwired(list.Handlers, list.Wired, [](const AnyHandler& known) { return !known; });
  list.Handlers.push_back(std::move(handler));
}

void AnyEvent::AddAll(const AnyEvent& other) {
  if (!other._list) return;
  const std::vector<AnyHandler> added(other._list->Handlers.begin() + other._list->Wired, other._list->Handlers.end());
  for (const AnyHandler& handler : added) AddLast(handler);
}

void AnyEvent::AddLastWired(AnyHandler handler) {
  List& list = Changeable();
  list.Handlers.insert(list.Handlers.begin() + list.Wired, std::move(handler));
  ++list.Wired;
}

void AnyEvent::RemoveEqual(const AnyHandler& handler) {
  if (!_list) return;
  List& list = Changeable();
  EraseUnwired(list.Handlers, list.Wired, [&](const AnyHandler& known) { return known == handler; });
}

void AnyEvent::RemoveAll(Ref<const Object> owner) {
  if (!_list) return;
  List& list = Changeable();
  EraseUnwired(list.Handlers, list.Wired, [&](const AnyHandler& known) { return known.Owner() == owner; });
}

void AnyEvent::Clear() {
  if (!_list) return;
  List& list = Changeable();
  list.Handlers.resize(list.Wired);
}

std::span<const AnyHandler> AnyEvent::Wired() const {
  if (!_list) return {};
  return {_list->Handlers.data(), size_t(_list->Wired)};
}

void AnyEvent::Delete(List* list) { delete list; }

// A list that is being walked stays as it is; changes go to a copy.
AnyEvent::List& AnyEvent::Changeable() {
  if (!_list) {
    _list = new List;
  } else if (_list->Users > 1) {
    List* copy = new List{_list->Handlers, _list->Wired, 1};
    Drop(_list);
    _list = copy;
  }
  return *_list;
}
