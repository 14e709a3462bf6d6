#pragma once
// GameEvents: whoever is registered for an event hears it in the described method that bears its name.
//
//   void Clock::OnGameEventExample1(Ref<Object> sender, const ValueList& args);   // a described method
//   GameEvents::Register(GameEvent::OnGameEventExample1, clock);
//
// Code that knows whom it means takes an Event; what scenes share is a ScriptableEvent.
#include "data/value.h"
#include "object/object.h"

enum class GameEvent { OnGameEventExample1 };

namespace GameEvents {
void Register(GameEvent gameEvent, Ref<Object> handler);
void Unregister(GameEvent gameEvent, Ref<Object> handler);
void Fire(GameEvent gameEvent, Ref<Object> sender, const ValueList& args = {});
}  // namespace GameEvents

// Calls every described method whose name contains that text and that takes such an argument, or none.
void CallMethodWithNameContaining(Object& instance, std::string_view methodName, const Value& argument = {});
