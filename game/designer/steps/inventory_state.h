#pragma once
// InventoryState: the design is kept, the doll wears it from now on, and the visit is over.
#include "game/designer/designer.h"

class InventoryState : public ClothingDesignerState {
 public:
  explicit InventoryState(ClothingDesignerContext& context)
      : ClothingDesignerState(ClothingDesignerSteps::Inventory, context) {}
  void Enter() override;

 private:
  void Keep();
};
