#pragma once
// Game events: news for whoever cares, between objects that do not know each other. Each kind is a plain struct; the
// sender makes one on its stack, and it is gone when all have heard it.
//
//   struct RecipeGameEvent { Ref<SceneObject> Cauldron; bool HasSucceeded; };
//   GameEventDispatcher::AddEventHandler<RecipeGameEvent>(this, &Shelf::OnRecipe);
//   GameEventDispatcher::DispatchEvent(RecipeGameEvent{cauldron, true});
//
// Handlers are told in the order of adding; adding one again moves it to the end. An error of one ends the round and
// reaches the sender.
#include "loop/session.h"
#include "object/event.h"

namespace GameEventDispatcher {
template <class T>
Event<const T&>& Channel() {
  static Event<const T&> channel;
  static const SessionReset reset([] { channel.Clear(); });
  return channel;
}

template <class T, class O, class F>
void AddEventHandler(O* owner, F function) {
  Channel<T>().Add(owner, std::move(function));
}
template <class T, class O, class F>
void RemoveEventHandler(O* owner, F function) {
  Channel<T>().Remove(owner, std::move(function));
}
template <class T>
void DispatchEvent(const T& event) {
  Channel<T>()(event);
}
}  // namespace GameEventDispatcher
