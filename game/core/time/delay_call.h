#pragma once
// Calls that come later. Each names its owner; once that is gone, the call is dropped and the log says so.
//
//   DelayCall::ByOneFrame(this, &Shelf::Sort);                                   // never in this frame
//   int id = DelayCall::BySeconds(2, this, [this] { Hide(); }, "Hints");         // in game time
//   DelayCall::CancelWithID(id);  DelayCall::CancelWithTag("Hints");
#include <string>
#include <string_view>

#include "object/event.h"

namespace DelayCall {
using Callback = Handler<>;

void ByOneFrame(Callback callback);
template <class O, class F>
void ByOneFrame(O* owner, F function) {
  ByOneFrame(Callback(owner, std::move(function)));
}

// Returns the call's id, 1 to 65535.
int BySeconds(float length, Callback callback, std::string tag = {});
template <class O, class F>
int BySeconds(float length, O* owner, F function, std::string tag = {}) {
  return BySeconds(length, Callback(owner, std::move(function)), std::move(tag));
}

// Whether one was cancelled. Calls without a tag have none to be cancelled by.
bool CancelWithID(int callID);
bool CancelWithTag(std::string_view callTag);
}  // namespace DelayCall
