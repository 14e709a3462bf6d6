#pragma once
// ShuffleBag: draws what lies in it in random order, all of it before anything comes again, and never the same thing
// twice in a row.
//
//   ShuffleBag<int> breaks({0, 1, 2});
//   animator->Set("IdleBreakType", breaks.GetNext());
#include <algorithm>
#include <optional>
#include <random>
#include <utility>
#include <vector>

#include "object/random.h"

template <class T>
class ShuffleBag {
 public:
  ShuffleBag() = default;
  explicit ShuffleBag(std::vector<T> source) : Source(std::move(source)) { Refill(); }

  std::vector<T> Source;  // what each new round begins with

  // A value as constructed if there is nothing to draw.
  T GetNext() {
    if (_elements.empty()) {
      Refill();
      if (_previous && !_elements.empty() && _elements.front() == *_previous)
        std::rotate(_elements.begin(), _elements.begin() + 1, _elements.end());
    }
    if (_elements.empty()) return T();
    _previous = std::move(_elements.front());
    _elements.erase(_elements.begin());
    return *_previous;
  }

  // The rest of this round, next one first. Changes do not last into the next.
  const std::vector<T>& Remaining() const { return _elements; }
  int Count() const { return int(_elements.size()); }
  bool Contains(const T& item) const { return std::ranges::find(_elements, item) != _elements.end(); }
  void Add(T item) { _elements.push_back(std::move(item)); }
  bool Remove(const T& item) {
    const auto found = std::ranges::find(_elements, item);
    if (found == _elements.end()) return false;
    _elements.erase(found);
    return true;
  }

  // Ends the round, and forgets what was drawn last. The bag can still be used.
  void Dispose() {
    _elements.clear();
    _previous.reset();
  }

 private:
  void Refill() {
    _elements = Source;
    std::ranges::shuffle(_elements, _random);
  }

  std::vector<T> _elements;
  std::optional<T> _previous;
  std::mt19937 _random{Random::FreshSeed()};
};
