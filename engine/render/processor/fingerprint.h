#pragma once
// A number for all that something is made of: another one as soon as any of it differs.
#include <cstdint>
#include <cstring>
#include <type_traits>

class Fingerprint {
 public:
  // Of types without gaps between their fields.
  template <class T>
  requires(std::is_trivially_destructible_v<T> && !std::is_pointer_v<T>) Fingerprint& operator<<(const T& value) {
    Add(&value, sizeof value);
    return *this;
  }
  void Add(const void* bytes, size_t count) {
    const char* from = static_cast<const char*>(bytes);
    for (; count >= sizeof(uint64_t); count -= sizeof(uint64_t), from += sizeof(uint64_t)) {
      uint64_t word;
      std::memcpy(&word, from, sizeof word);
      Mix(word);
    }
    uint64_t rest = 0;
    std::memcpy(&rest, from, count);
    if (count) Mix(rest);
  }
  uint64_t Value() const { return _sum; }

 private:
  void Mix(uint64_t word) {
    _sum = (_sum ^ word) * 0x9E3779B97F4A7C15u;
    _sum ^= _sum >> 32;
  }
  uint64_t _sum = 0x243F6A8885A308D3u;
};
