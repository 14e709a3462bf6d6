#pragma once
// FixedSizedQueue: the latest few of many. What is too much is dropped, oldest first. For one thread.
#include <deque>
#include <utility>

#include "object/error.h"

template <class T>
class FixedSizedQueue {
 public:
  explicit FixedSizedQueue(int size) { SetLimit(size); }
  explicit FixedSizedQueue(std::deque<T> collection) : _queue(std::move(collection)), _limit(int(_queue.size())) {}

  int Limit() const { return _limit; }
  void SetLimit(int limit) {
    if (limit < 0) throw RangeError("value");
    _limit = limit;
    Trim();
  }

  void Enqueue(T value) {
    _queue.push_back(std::move(value));
    Trim();
  }
  const T& Peek() const { return _queue.empty() ? throw InvalidOperationError("The queue is empty") : _queue.front(); }
  T Dequeue() {
    T oldest = Peek();
    _queue.pop_front();
    return oldest;
  }
  void Clear() { _queue.clear(); }
  const std::deque<T>& Items() const { return _queue; }  // oldest first

 private:
  void Trim() {
    while (int(_queue.size()) > _limit) _queue.pop_front();
  }
  std::deque<T> _queue;
  int _limit = 0;
};
