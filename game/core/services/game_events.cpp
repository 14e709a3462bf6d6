/*
 * Calls methods by name on objects that registered for a game event. The event's own text is the
 * name of the method, and MethodFor looks it up at registration, removal and firing. Handlers are
 * kept per event in the order they registered, and a session reset forgets them all.
 */
#include "game/core/services/game_events.h"

#include <algorithm>
#include <map>

#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"

const GameEvent GameEvent::OnGameEventExample1("OnGameEventExample1");

namespace {
// The key is the event's address, so a copy with the same name counts as another event.
std::map<const GameEvent*, std::vector<Ref<Object>>> s_handlersByGameEvent;
const SessionReset s_gameEventsReset([] { s_handlersByGameEvent.clear(); });

// Gives null, with a warning, if the method is missing, and throws if its parameters do not fit.
const MethodInfo* MethodFor(const GameEvent& gameEvent, const Object& handler) {
  const std::string& name = gameEvent.Value();
  const MethodInfo* method = Types::Of(handler).FindMethod(name);
  if (!method) {
    Log::Warning("Object " + std::string(Types::Of(handler).Name()) + " doesn't handle the game event " + name,
                 handler);
  } else if (!method->Takes({&KindOf<Ref<Object>>(), &KindOf<ValueList>()})) {
    throw ArgumentError("handler", method->Name + " must take a sender and a list of values");
  }
  return method;
}
}  // namespace

void GameEvents::Register(const GameEvent& gameEvent, Ref<Object> handler) {
  if (handler && MethodFor(gameEvent, *handler)) s_handlersByGameEvent[&gameEvent].push_back(handler);
}

void GameEvents::Unregister(const GameEvent& gameEvent, Ref<Object> handler) {
  if (!handler || !s_handlersByGameEvent.contains(&gameEvent) || !MethodFor(gameEvent, *handler)) return;
  std::vector<Ref<Object>>& handlers = s_handlersByGameEvent[&gameEvent];
  // Removes one entry; an object registered twice is still called once.
  if (const auto found = std::ranges::find(handlers, handler); found != handlers.end()) handlers.erase(found);
}

void GameEvents::Fire(const GameEvent& gameEvent, Ref<Object> sender, const ValueList& args) {
  // A copy, so handlers can register or unregister during the round without disturbing the loop.
  const std::vector<Ref<Object>> handlers = s_handlersByGameEvent[&gameEvent];
  // The order must be the one MethodFor checks: sender, then list.
  const void* const values[] = {&sender, &args};
  for (const Ref<Object>& handler : handlers)
    if (handler) MethodFor(gameEvent, *handler)->Invoke(dynamic_cast<void*>(handler.Get()), values);
}

// Calls every method whose name contains the text, in any position: "Lid" reaches both OpenLid and
// CloseLid. Case matters.
void MethodInvoker::CallMethodWithNameContaining(Object& instance, std::string_view methodName, const Value& argument) {
  for (const MethodInfo& method : Types::Of(instance).Methods())
    if (method.Name.find(methodName) != std::string::npos) CallMethod(instance, method.Name, argument);
}
