#pragma once
// PayoffState: the doll is delighted with what it wears. After a while the child can go on, or back to the stickers.
#include "game/core/time/timer.h"
#include "game/designer/designer.h"

class PayoffState : public ClothingDesignerState {
 public:
  explicit PayoffState(ClothingDesignerContext& context);
  void Enter() override;
  void Exit() override;

 private:
  void OnCelebrated();
  AutoTimer _celebration{this, 3};
};
