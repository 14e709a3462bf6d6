#pragma once
// For owners that let go of an object while one of its functions may still be running: it lives until the frame's
// destruction step.
#include <memory>

#include "object/object.h"

void FreeLater(std::unique_ptr<Object> object);
