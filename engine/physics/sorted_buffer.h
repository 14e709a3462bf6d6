#pragma once
#include <algorithm>
#include <span>

// A caller's buffer, filled in order: when there is no room, a better entry pushes the last one out.
template <class Entry, class Before>
class SortedBuffer {
 public:
  SortedBuffer(std::span<Entry> buffer, Before before) : _buffer(buffer), _before(before) {}
  bool IsFull() const { return _count == _buffer.size(); }
  const Entry& Last() const { return _buffer[_count - 1]; }
  bool Takes(const Entry& entry) const { return !IsFull() || (!_buffer.empty() && _before(entry, Last())); }
  void Add(const Entry& entry) {
    if (!Takes(entry)) return;
    size_t place = IsFull() ? _count - 1 : _count++;
    for (; place > 0 && _before(entry, _buffer[place - 1]); --place) _buffer[place] = _buffer[place - 1];
    _buffer[place] = entry;
  }
  std::span<Entry> Finish() {  // empties the rest
    std::fill(_buffer.begin() + std::ptrdiff_t(_count), _buffer.end(), Entry());
    return _buffer.first(_count);
  }

 private:
  std::span<Entry> _buffer;
  Before _before;
  size_t _count = 0;
};

struct OldestFirst {
  template <class T>
  bool operator()(const Ref<T>& a, const Ref<T>& b) const {
    return a.InstanceId() < b.InstanceId();
  }
};
