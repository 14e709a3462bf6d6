#pragma once
// What can be told that its time is over, before it is destroyed.
class IDisposable {
 public:
  virtual ~IDisposable() = default;
  virtual void Dispose() = 0;
};
