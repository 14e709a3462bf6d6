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
//
// Nearly every file has to do with events, so what does not depend on their arguments is compiled once, in event.cpp.
#include <array>
#include <cstring>
#include <memory>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

#include "object/object.h"

// A handler of an event of any type.
class AnyHandler {
 public:
  AnyHandler() = default;
  explicit operator bool() const { return _call && _owner; }
  Ref<const Object> Owner() const { return _owner; }
  friend bool operator==(const AnyHandler& a, const AnyHandler& b);

 private:
  template <class...>
  friend class Handler;
  using AnyCall = void (*)();  // cast from what the event's type calls, and back
  AnyHandler(const Object* owner, AnyCall call) : _owner(owner), _call(call) {}
  void KeepFunction(void* function, void (*destroy)(void*));

  Ref<const Object> _owner;
  void* _target = nullptr;
  AnyCall _call = nullptr;
  std::array<std::byte, 2 * sizeof(void*)> _method{};
  std::shared_ptr<void> _function;
};

// Whom to call: {this, &Shelf::OnAttached}, or {this, [=] { ... }}. Two handlers are equal when owner and member
// function are; one with a lambda equals only its own copies.
template <class... Args>
class Handler : public AnyHandler {
 public:
  Handler() = default;

  template <class O, class Result, class Class, class... Taken>
  Handler(O* owner, Result (Class::*method)(Taken...)) : Handler(owner, static_cast<Class*>(owner), method) {}
  template <class O, class Result, class Class, class... Taken>
  Handler(O* owner, Result (Class::*method)(Taken...) const)
      : Handler(owner, const_cast<Class*>(static_cast<const Class*>(owner)), method) {}
  template <class O, class F>
  Handler(O* owner, F function) : AnyHandler(AsObject(owner), AnyCall(&CallFunction<F>)) {
    KeepFunction(new F(std::move(function)), [](void* kept) { delete static_cast<F*>(kept); });
  }

  void operator()(Args... args) const { Call(*this, args...); }

  // For one that was made as a Handler<Args...>.
  static void Call(const AnyHandler& handler, const Args&... args) {
    if (handler) reinterpret_cast<TypedCall>(handler._call)(handler, args...);
  }
  // The function that it was made with; null if that was no F.
  template <class F>
  static const F* FunctionOf(const AnyHandler& handler) {
    return handler._call == AnyCall(&CallFunction<F>) ? static_cast<const F*>(handler._target) : nullptr;
  }

 private:
  using TypedCall = void (*)(const AnyHandler&, const Args&...);

  template <class O, class Class, class Method>
  Handler(O* owner, Class* target, Method method) : AnyHandler(AsObject(owner), AnyCall(&CallMethod<Class, Method>)) {
    static_assert(sizeof method <= sizeof _method);
    _target = target;
    std::memcpy(_method.data(), &method, sizeof method);
  }

  template <class O>
  static const Object* AsObject(O* owner) {
    if constexpr (std::is_convertible_v<O*, const Object*>) {
      return owner;
    } else {
      return dynamic_cast<const Object*>(owner);
    }
  }

  // Both call with all arguments, or with none.
  template <class Class, class Method>
  static void CallMethod(const AnyHandler& handler, const Args&... args) {
    Method method;
    std::memcpy(&method, handler._method.data(), sizeof method);
    auto* target = static_cast<Class*>(handler._target);
    if constexpr (requires { (target->*method)(args...); }) {
      (target->*method)(args...);
    } else {
      static_assert(
          requires { (target->*method)(); }, "the handler takes neither the event's arguments nor none");
      (target->*method)();
    }
  }
  template <class F>
  static void CallFunction(const AnyHandler& handler, const Args&... args) {
    F& function = *static_cast<F*>(handler._target);
    if constexpr (requires { function(args...); }) {
      function(args...);
    } else {
      static_assert(
          requires { function(); }, "the handler takes neither the event's arguments nor none");
      function();
    }
  }
};

// An event of any type.
class AnyEvent {
 public:
  AnyEvent() = default;
  AnyEvent(const AnyEvent& other) { AddAll(other); }
  AnyEvent(AnyEvent&& other) noexcept : _list(std::exchange(other._list, nullptr)) {}
  AnyEvent& operator=(const AnyEvent& other);
  ~AnyEvent() { Drop(_list); }

  void RemoveAll(Ref<const Object> owner);
  void Clear();
  bool IsEmpty() const { return !_list || _list->Handlers.empty(); }

  // Calls wired in data stand first, in file order, survive Clear and are not copied.
  std::span<const AnyHandler> Wired() const;

 protected:
  void AddLast(AnyHandler handler);  // an equal one moves
  void AddAll(const AnyEvent& other);
  void AddLastWired(AnyHandler handler);
  void RemoveEqual(const AnyHandler& handler);

  struct List {
    std::vector<AnyHandler> Handlers;
    int Wired = 0;
    int Users = 1;  // the event, and each raise that walks the list
  };
  // The handlers as they stand, whatever happens to the event meanwhile.
  class Walk {
   public:
    explicit Walk(const AnyEvent& event) : _list(event._list) { ++_list->Users; }
    Walk(const Walk&) = delete;
    ~Walk() { Drop(_list); }
    const AnyHandler* begin() const { return _list->Handlers.data(); }
    const AnyHandler* end() const { return begin() + _list->Handlers.size(); }

   private:
    List* _list;
  };

 private:
  static void Drop(List* list) {
    if (list && --list->Users == 0) Delete(list);
  }
  static void Delete(List* list);
  List& Changeable();

  List* _list = nullptr;
};

template <class... Args>
class Event : public AnyEvent {
 public:
  // Adding one again moves it to the end.
  void Add(Handler<Args...> handler) { AddLast(std::move(handler)); }
  template <class O, class F>
  void Add(O* owner, F function) {
    AddLast(Handler<Args...>(owner, std::move(function)));
  }
  void Add(const Event& other) { AddAll(other); }

  void Remove(const Handler<Args...>& handler) { RemoveEqual(handler); }
  template <class O, class F>
  void Remove(O* owner, F function) {
    RemoveEqual(Handler<Args...>(owner, std::move(function)));
  }

  void AddWired(Handler<Args...> handler) { AddLastWired(std::move(handler)); }

  void operator()(Args... args) const {
    if (IsEmpty()) return;
    const Walk walk(*this);
    for (const AnyHandler& handler : walk) Handler<Args...>::Call(handler, args...);
  }
};
