// The salad bar and its tongs, which lie in it until somebody takes them.
#include "game/props/serving/serving_source.h"
#include "object/type.h"

class BarSalad : public ServingSource {};
class TongsSalad : public SpawnedServer {};

TYPE(BarSalad, "Vantor.VIX.Content.BarSalad.BarSalad") { type.Base<ServingSource>(); }
TYPE(TongsSalad, "Vantor.VIX.Content.BarSalad.TongsSalad") { type.Base<SpawnedServer>(); }
