#pragma once
// Everybody: owner of handlers that are called whoever else has gone by then.
//
//   written.Completed().Add(&Everybody(), [promise] { promise.Succeed(); });
#include "object/object.h"

inline const Object& Everybody() {
  static const Object s_everybody;
  return s_everybody;
}
