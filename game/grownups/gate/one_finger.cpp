#include "game/grownups/gate/one_finger.h"

#include <utility>

#include "input/input.h"
#include "loop/session.h"

namespace {
int s_holders = 0;
bool s_hadMultiTouch = true;
const SessionReset s_oneFingerReset([] { s_holders = 0; });
}  // namespace

void OneFinger::Hold() {
  if (std::exchange(_isHeld, true)) return;
  if (s_holders++ == 0) s_hadMultiTouch = std::exchange(Input::MultiTouch, false);
}

void OneFinger::Release() {
  if (!std::exchange(_isHeld, false) || s_holders == 0) return;
  if (--s_holders == 0) Input::MultiTouch = s_hadMultiTouch;
}
