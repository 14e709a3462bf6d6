#pragma once
// Events: an ordered list of whom to call, with identity.
//
//   Event<Ref<Attachment>> Attached;
//   anchor->Attached.Add(this, &Shelf::OnAttached);          // the arguments may be left out
//   anchor->Attached.Remove(this, &Shelf::OnAttached);
//   anchor->Attached(attachment);                            // raise
//
// Handlers run in the order of adding, over the list as it stood when the raise began. A dead owner's is never called.
// An error ends the raise and reaches the raiser. An event is a value: it can be copied, cleared and put back.
#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "object/object.h"

// Whom to call: {this, &Shelf::OnAttached}, or {this, [=] { ... }}. Two handlers are equal when owner and member
// function are; one with a lambda equals only its own copies.
template <class... Args>
class Handler {
 public:
  Handler() = default;

  template <class O, class Result, class Class, class... Taken>
  Handler(O* owner, Result (Class::*method)(Taken...)) : _owner(AsObject(owner)) {
    BindMethod<Class>(owner, method);
  }
  template <class O, class Result, class Class, class... Taken>
  Handler(O* owner, Result (Class::*method)(Taken...) const) : _owner(AsObject(owner)) {
    BindMethod<const Class>(owner, method);
  }
  template <class O, class F>
  requires(!std::is_member_function_pointer_v<F>) Handler(O* owner, F function) : _owner(AsObject(owner)) {
    auto kept = std::make_shared<F>(std::move(function));
    _target = kept.get();
    _function = std::move(kept);
    _call = &CallFunction<F>;
  }

  explicit operator bool() const { return _call && _owner; }
  Ref<const Object> Owner() const { return _owner; }
  // The function that it was made with; null if that was no F.
  template <class F>
  const F* Function() const {
    return _call == &CallFunction<F> ? static_cast<const F*>(_target) : nullptr;
  }

  void operator()(Args... args) const {
    if (_call && _owner) _call(*this, args...);
  }

  friend bool operator==(const Handler& a, const Handler& b) {
    return a._target == b._target && a._call == b._call && a._method == b._method && a._owner == b._owner;
  }

 private:
  using MethodBytes = std::array<std::byte, 2 * sizeof(void*)>;

  template <class O>
  static Ref<const Object> AsObject(O* owner) {
    if constexpr (std::is_convertible_v<O*, const Object*>) {
      return Ref<const Object>(owner);
    } else {
      return Ref<const Object>(dynamic_cast<const Object*>(owner));
    }
  }

  // Calls with all arguments, or with none.
  template <class F>
  static void Invoke(F& function, Args... args) {
    if constexpr (std::is_invocable_v<F&, Args...>) {
      function(args...);
    } else {
      static_assert(std::is_invocable_v<F&>, "the handler takes neither the event's arguments nor none");
      function();
    }
  }

  template <class F>
  static void CallFunction(const Handler& self, Args... args) {
    Invoke(*static_cast<F*>(self._target), args...);
  }

  template <class Class, class O, class Method>
  void BindMethod(O* owner, Method method) {
    static_assert(sizeof(Method) <= sizeof(MethodBytes));
    Class* target = owner;
    _target = const_cast<void*>(static_cast<const void*>(target));
    std::memcpy(_method.data(), &method, sizeof(Method));
    _call = [](const Handler& self, Args... args) {
      Method called;
      std::memcpy(&called, self._method.data(), sizeof(Method));
      auto* object = static_cast<Class*>(self._target);
      if constexpr (std::is_invocable_v<Method, Class*, Args...>) {
        (object->*called)(args...);
      } else {
        static_assert(std::is_invocable_v<Method, Class*>, "the handler takes neither the event's arguments nor none");
        (object->*called)();
      }
    };
  }

  Ref<const Object> _owner;
  void* _target = nullptr;
  void (*_call)(const Handler&, Args...) = nullptr;
  MethodBytes _method{};
  std::shared_ptr<void> _function;
};

template <class... Args>
class Event {
 public:
  Event() = default;
  Event(const Event& other) { Add(other); }
  Event(Event&& other) noexcept : _list(std::exchange(other._list, nullptr)) {}
  Event& operator=(const Event& other) {
    if (this == &other) return *this;
    Event copy(other);
    Clear();
    Add(copy);
    return *this;
  }
  ~Event() { Drop(_list); }

  // Adding one again moves it to the end.
  void Add(Handler<Args...> handler) {
    List& list = Changeable();
    Erase(list, [&](const Handler<Args...>& known) { return known == handler; });
    if (list.Handlers.size() == list.Handlers.capacity())
      Erase(list, [](const Handler<Args...>& known) { return !known; });
    list.Handlers.push_back(std::move(handler));
  }
  template <class O, class F>
  void Add(O* owner, F function) {
    Add(Handler<Args...>(owner, std::move(function)));
  }
  void Add(const Event& other) {
    if (!other._list) return;
    const List& from = *other._list;
    std::vector<Handler<Args...>> added(from.Handlers.begin() + from.Wired, from.Handlers.end());
    for (auto& handler : added) Add(std::move(handler));
  }

  void Remove(const Handler<Args...>& handler) {
    if (!_list) return;
    Erase(Changeable(), [&](const Handler<Args...>& known) { return known == handler; });
  }
  template <class O, class F>
  void Remove(O* owner, F function) {
    Remove(Handler<Args...>(owner, std::move(function)));
  }
  void RemoveAll(Ref<const Object> owner) {
    if (!_list) return;
    Erase(Changeable(), [&](const Handler<Args...>& known) { return known.Owner() == owner; });
  }
  void Clear() {
    if (!_list) return;
    List& list = Changeable();
    list.Handlers.resize(list.Wired);
  }

  // Calls wired in data stand first, in file order, survive Clear and are not copied.
  void AddWired(Handler<Args...> handler) {
    List& list = Changeable();
    list.Handlers.insert(list.Handlers.begin() + list.Wired, std::move(handler));
    ++list.Wired;
  }

  template <class F>
  void ForEachWired(F&& visit) const {
    if (!_list) return;
    for (int i = 0; i < _list->Wired; ++i) visit(_list->Handlers[i]);
  }

  bool IsEmpty() const { return !_list || _list->Handlers.empty(); }

  void operator()(Args... args) const {
    if (!_list) return;
    struct Raise {
      List* Walked;
      explicit Raise(List* list) : Walked(list) { ++Walked->Users; }
      ~Raise() { Drop(Walked); }
    } raise(_list);
    for (const Handler<Args...>& handler : raise.Walked->Handlers) handler(args...);
  }

 private:
  struct List {
    std::vector<Handler<Args...>> Handlers;
    int Wired = 0;
    int Users = 1;  // the event, and each raise that walks the list
  };

  static void Drop(List* list) {
    if (list && --list->Users == 0) delete list;
  }

  // A list that is being walked stays as it is; changes go to a copy.
  List& Changeable() {
    if (!_list) {
      _list = new List;
    } else if (_list->Users > 1) {
      List* copy = new List{_list->Handlers, _list->Wired, 1};
      Drop(_list);
      _list = copy;
    }
    return *_list;
  }

  template <class Test>
  static void Erase(List& list, Test test) {
    std::erase_if(list.Handlers, [&, index = 0](const Handler<Args...>& known) mutable {
      return index++ >= list.Wired && test(known);
    });
  }

  List* _list = nullptr;
};
