#pragma once
// IDollhouseTool: what a tray lends instead of giving away: a brush. It is there for as long as a finger holds it.
#include <string>

#include "object/event.h"

class IDollhouseTool {
 public:
  virtual ~IDollhouseTool() = default;
  Event<Ref<IDollhouseTool>> Released;                          // it was let go, and can be taken back
  virtual void Initialize(const std::string& inventoryID) = 0;  // the item that it came from
};
