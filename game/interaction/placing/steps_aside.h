#pragma once
// IStepsAside: a doll who can be asked to make way.
class IStepsAside {
 public:
  virtual ~IStepsAside() = default;
  virtual bool IsFree() const = 0;  // she stands there, at most in talk or with a toy, or dances
};
