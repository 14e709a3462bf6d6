#pragma once

// For a component that must know of its object becoming inactive even while it is switched off, when no OnDisabled
// tells it. It may be told more than once.
class IDeactivationListener {
 public:
  virtual ~IDeactivationListener() = default;
  virtual void OnDeactivatedWhileOff() = 0;
};
