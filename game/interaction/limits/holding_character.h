#pragma once
// On a doll: what hangs below it is in its paws, and is left there.
struct IHoldingCharacter {
  virtual ~IHoldingCharacter() = default;
};
