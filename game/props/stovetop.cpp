// The pan on the stove: it cooks like a grid of the oven.
#include "game/props/cooking_station.h"
#include "object/type.h"

class StovetopPan : public CookingStation {
  DESCRIBED;

 public:
  StovetopPan() : CookingStation("Stovetop.UnloadTimestamp") {}
};

TYPE(StovetopPan, "Vantor.VIX.Content.StoveTop.StovetopPan") { type.Base<CookingStation>(); }
