#pragma once
// On a doll: what hangs below it is in its paws, and is left there. Dolls do not hold anything yet.
struct IHoldingCharacter {
  virtual ~IHoldingCharacter() = default;
};
