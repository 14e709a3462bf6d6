#pragma once
// BinarySemaphore: locked while anybody holds it. Holding twice under one name counts once.
//
//   _locks.Acquire("Dialog");
//   if (_locks.LockCount() > 0) return;
#include <algorithm>
#include <string>
#include <vector>

template <class T = std::string>
class BinarySemaphore {
 public:
  int LockCount() const { return int(_holders.size()); }
  void Acquire(T holder) {
    if (!IsHeldBy(holder)) _holders.push_back(std::move(holder));
  }
  void Release(const T& holder) { std::erase(_holders, holder); }
  bool IsHeldBy(const T& holder) const { return std::find(_holders.begin(), _holders.end(), holder) != _holders.end(); }

  std::string ToString() const requires std::same_as<T, std::string> {
    std::string text;
    for (const T& holder : _holders) text += (text.empty() ? "" : ", ") + holder;
    return text;
  }

 private:
  std::vector<T> _holders;
};
