#pragma once
// GameEvents: whoever is registered for an event hears it in the described method that bears its name.
//
//   void Clock::OnGameEventExample1(Ref<Object> sender, const ValueList& args);   // a described method
//   GameEvents::Register(GameEvent::OnGameEventExample1, clock);
//
// Code that knows whom it means takes an Event; what scenes share is a ScriptableEvent.
#include "game/core/values/type_safe_enum.h"
#include "object/object.h"
#include "object/value.h"

struct GameEvent : TypeSafeEnum {
  static const GameEvent OnGameEventExample1;
  using TypeSafeEnum::TypeSafeEnum;
};

namespace GameEvents {
// A handler without such a method is told of in the log.
void Register(const GameEvent& gameEvent, Ref<Object> handler);
void Unregister(const GameEvent& gameEvent, Ref<Object> handler);
void Fire(const GameEvent& gameEvent, Ref<Object> sender, const ValueList& args = {});
}  // namespace GameEvents

namespace MethodInvoker {
// Calls every described method whose name contains that text and that takes such an argument, or none.
void CallMethodWithNameContaining(Object& instance, std::string_view methodName, const Value& argument = {});
}  // namespace MethodInvoker
