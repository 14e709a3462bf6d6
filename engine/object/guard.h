#pragma once
// Every call from the engine into the game goes through Guarded: an error is logged with its object, and the frame
// goes on.
#include <utility>

#include "object/log.h"

template <class F>
bool Guarded(Ref<const Object> about, F&& call) {
  try {
    std::forward<F>(call)();
    return true;
  } catch (...) {
    Log::Exception(std::current_exception(), about);
    return false;
  }
}
