#pragma once
// FrameEvent: raised in each frame, for many who have nothing to do with each other. One handler that fails is logged,
// and the others still run.
#include "object/guard.h"

class FrameEvent : public Event<> {
 public:
  void operator()() const {
    if (IsEmpty()) return;
    for (const AnyHandler& handler : Walk(*this)) Guarded(handler.Owner(), [&] { Handler<>::Call(handler); });
  }
};
