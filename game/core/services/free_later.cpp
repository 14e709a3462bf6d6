/*
 * Collects objects to be destroyed later, in the destruction phase of the frame or at a session
 * reset.
 */
#include "game/core/services/free_later.h"

#include <utility>
#include <vector>

#include "loop/frame_loop.h"
#include "loop/session.h"

namespace {
std::vector<std::unique_ptr<Object>> s_leaving;

void FreeAll() {
  while (!s_leaving.empty()) {  // one that goes may let go of others
    // The batch dies as a local, so destructors can add to s_leaving, and the loop takes those
    // next.
    const auto leaving = std::exchange(s_leaving, {});
  }
}

const SessionReset s_freeLaterReset(&FreeAll);
const EngineEntry s_freeLaterEntry(typeid(Phases::Destruction), EngineOrder::FreeLater, typeid(FreeLater), &FreeAll);
}  // namespace

void FreeLater(std::unique_ptr<Object> object) {
  if (object) s_leaving.push_back(std::move(object));
}
