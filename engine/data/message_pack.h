#pragma once
// MessagePack, the format of saved records.
//
//   PackWriter out;
//   out.Map(2);
//   out.Text("Name"), out.Text(name);
//   out.Text("Weight"), out.Float(weight);
//   Files::WriteAsync(path, out.Take());
//
//   PackReader in(bytes);
//   for (uint32_t left = in.Map(); left; --left) {
//     const std::string_view key = in.Text();
//     if (key == "Name") name = in.Text();
//     else if (key == "Weight") weight = in.Float();
//     else in.Skip();
//   }
//   in.Leave();
//
// Records follow one another in a file: one read takes one value and stops right behind it.
#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <string_view>
#include <utility>

#include "object/bytes.h"
#include "object/date_time.h"
#include "object/value.h"

class PackWriter {
 public:
  PackWriter() = default;
  PackWriter(const PackWriter&) = delete;

  void Nil() { Byte(0xC0); }
  void Bool(bool value) { Byte(value ? 0xC3 : 0xC2); }
  void Int(int64_t value) {  // in the shortest form
    if (value >= -32 && value < 128)
      Byte(uint8_t(value));
    else
      LongInt(value);
  }
  void Float(float value) {  // always 5 bytes
    const uint32_t bits = __builtin_bswap32(std::bit_cast<uint32_t>(value));
    uint8_t* target = Grow(5);
    *target = 0xCA;
    std::memcpy(target + 1, &bits, 4);
  }
  void Double(double value);  // always 9 bytes
  void Text(std::string_view text) {
    if (text.size() < 32) {
      uint8_t* target = Grow(text.size() + 1);
      *target = uint8_t(0xA0 | text.size());
      text.copy(reinterpret_cast<char*>(target) + 1, text.size());
    } else {
      LongText(text);
    }
  }
  void Binary(ByteView data);
  void Time(DateTime moment);
  void Array(uint32_t count) { Header(count, 0x90, 0xDC); }  // then that many values
  void Map(uint32_t count) { Header(count, 0x80, 0xDE); }    // then that many keys, each followed by its value
  void Untyped(const Value& value);                          // integers keep the width of their kind
  void Raw(ByteView packed) { std::copy(packed.begin(), packed.end(), Grow(packed.size())); }  // ready-made keys

  Bytes Take();
  // For a writer that is used over and over: its memory stays.
  ByteView Written() const { return {_room.data(), size_t(_next - _room.data())}; }
  void Clear() { _next = _room.data(); }

 private:
  uint8_t* Grow(size_t count) {
    if (size_t(_end - _next) < count) Enlarge(count);
    return std::exchange(_next, _next + count);
  }
  void Enlarge(size_t count);
  void Byte(uint8_t byte) { *Grow(1) = byte; }
  void Header(uint32_t count, uint8_t tiny, uint8_t code16) {
    if (count < 16)
      Byte(uint8_t(tiny | count));
    else
      LongHeader(count, 0, code16);
  }
  template <class T>
  void Put(uint8_t code, T value);
  void LongInt(int64_t value);
  void LongText(std::string_view text);
  void LongHeader(uint32_t count, uint8_t code8, uint8_t code16);  // code8: 0 if there is none

  Bytes _room;  // larger than what is written
  uint8_t *_next = nullptr, *_end = nullptr;
};

// Everything here throws FormatError when the next value is of another kind, or damaged. What it returns as a view
// points into the data.
class PackReader {
 public:
  explicit PackReader(ByteView data, int maxDepth = 128) : _data(data), _maxDepth(maxDepth) {}

  size_t Position() const { return _position; }
  size_t Left() const { return _data.size() - _position; }
  bool AtEnd() const { return Left() == 0; }

  bool TryNil();  // true, and behind it, if the next value is nil
  bool Bool();
  int32_t Int();  // from any integer form whose value fits
  int64_t Long();
  uint64_t UnsignedLong();
  float Float();  // from any number
  double Double();
  std::string_view Text();
  ByteView Binary();
  DateTime Time();
  uint32_t Array();  // enters a level, to be left after the last element
  uint32_t Map();    // the same; counts pairs
  void Leave() { --_depth; }
  Value Untyped();
  void Skip();  // one whole value

 private:
  struct Head;
  Head Next();
  const uint8_t* Take(size_t count);
  template <class T>
  T Number();
  void Enter();
  void Owe(size_t count);
  DateTime Timestamp(size_t length);
  [[noreturn]] void Unexpected(uint8_t code);
  [[noreturn]] void Fail(const std::string& what) const;

  ByteView _data;
  size_t _position = 0;
  int _maxDepth;
  int _depth = 0;
  size_t _owed = 0;  // elements that Untyped has yet to read
};
