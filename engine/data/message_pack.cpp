#include "data/message_pack.h"

#include <bit>
#include <cmath>
#include <cstring>
#include <limits>

#include "object/error.h"

namespace {
constexpr int64_t UnixEpochSeconds = 719'162ll * 86'400;

template <class T>
auto AsUnsigned(T value) {
  if constexpr (sizeof(T) == 1)
    return std::bit_cast<uint8_t>(value);
  else if constexpr (sizeof(T) == 2)
    return std::bit_cast<uint16_t>(value);
  else if constexpr (sizeof(T) == 4)
    return std::bit_cast<uint32_t>(value);
  else
    return std::bit_cast<uint64_t>(value);
}

// The format is big-endian.
template <class T>
void Store(uint8_t* target, T value) {
  auto bits = AsUnsigned(value);
  if constexpr (sizeof(T) == 2) bits = __builtin_bswap16(bits);
  if constexpr (sizeof(T) == 4) bits = __builtin_bswap32(bits);
  if constexpr (sizeof(T) == 8) bits = __builtin_bswap64(bits);
  std::memcpy(target, &bits, sizeof(T));
}

template <class T>
T Fetch(const uint8_t* source) {
  decltype(AsUnsigned(T())) bits;
  std::memcpy(&bits, source, sizeof(T));
  if constexpr (sizeof(T) == 2) bits = __builtin_bswap16(bits);
  if constexpr (sizeof(T) == 4) bits = __builtin_bswap32(bits);
  if constexpr (sizeof(T) == 8) bits = __builtin_bswap64(bits);
  return std::bit_cast<T>(bits);
}

const char* CodeName(uint8_t code) {
  if (code <= 0x7F) return "positive fixint";
  if (code <= 0x8F) return "fixmap";
  if (code <= 0x9F) return "fixarray";
  if (code <= 0xBF) return "fixstr";
  if (code >= 0xE0) return "negative fixint";
  static constexpr const char* names[] = {
      "nil",       "(never used)", "false",    "true",     "bin 8",    "bin 16",   "bin 32",   "ext 8",
      "ext 16",    "ext 32",       "float 32", "float 64", "uint 8",   "uint 16",  "uint 32",  "uint 64",
      "int 8",     "int 16",       "int 32",   "int 64",   "fixext 1", "fixext 2", "fixext 4", "fixext 8",
      "fixext 16", "str 8",        "str 16",   "str 32",   "array 16", "array 32", "map 16",   "map 32"};
  return names[code - 0xC0];
}
}  // namespace

void PackWriter::Enlarge(size_t count) {
  constexpr size_t Small = 1 << 16;
  const size_t written = size_t(_next - _room.data());
  const size_t more = _room.size() < Small ? _room.size() * 4 : _room.size() * 3 / 2;  // all of it is cleared
  _room.resize(std::max(more, written + count + 256));
  _next = _room.data() + written;
  _end = _room.data() + _room.size();
}

Bytes PackWriter::Take() {
  _room.resize(size_t(_next - _room.data()));
  _next = _end = nullptr;
  return std::exchange(_room, {});
}

template <class T>
void PackWriter::Put(uint8_t code, T value) {
  uint8_t* target = Grow(1 + sizeof(T));
  *target = code;
  Store(target + 1, value);
}

void PackWriter::LongInt(int64_t value) {
  if (value >= 0) {
    if (value <= 0xFF)
      Put(0xCC, uint8_t(value));
    else if (value <= 0xFFFF)
      Put(0xCD, uint16_t(value));
    else if (value <= 0xFFFFFFFF)
      Put(0xCE, uint32_t(value));
    else
      Put(0xCF, uint64_t(value));
  } else {
    if (value >= INT8_MIN)
      Put(0xD0, int8_t(value));
    else if (value >= INT16_MIN)
      Put(0xD1, int16_t(value));
    else if (value >= INT32_MIN)
      Put(0xD2, int32_t(value));
    else
      Put(0xD3, value);
  }
}

void PackWriter::Double(double value) { Put(0xCB, value); }

void PackWriter::LongHeader(uint32_t count, uint8_t code8, uint8_t code16) {
  if (code8 && count <= 0xFF)
    Put(code8, uint8_t(count));
  else if (count <= 0xFFFF)
    Put(code16, uint16_t(count));
  else
    Put(uint8_t(code16 + 1), count);
}

void PackWriter::LongText(std::string_view text) {
  if (text.size() > UINT32_MAX) throw ArgumentError("text", "Too long");
  LongHeader(uint32_t(text.size()), 0xD9, 0xDA);
  Raw(AsBytes(text));
}

void PackWriter::Binary(ByteView data) {
  if (data.size() > UINT32_MAX) throw ArgumentError("data", "Too long");
  LongHeader(uint32_t(data.size()), 0xC4, 0xC5);
  Raw(data);
}

// Extension -1: seconds in 4 bytes, with nanoseconds in 8, or in 12 for moments before 1970 and after 2514.
void PackWriter::Time(DateTime moment) {
  const int64_t seconds = moment.Ticks / DateTime::TicksPerSecond - UnixEpochSeconds;
  const uint32_t nanoseconds = uint32_t(moment.Ticks % DateTime::TicksPerSecond * 100);
  if (seconds >= 0 && seconds <= UINT32_MAX && nanoseconds == 0) {
    Byte(0xD6);
    Put(0xFF, uint32_t(seconds));
  } else if (seconds >= 0 && seconds < int64_t(1) << 34) {
    Byte(0xD7);
    Put(0xFF, uint64_t(nanoseconds) << 34 | uint64_t(seconds));
  } else {
    Byte(0xC7);
    Byte(12);
    Put(0xFF, nanoseconds);
    Store(Grow(8), seconds);
  }
}

void PackWriter::Untyped(const Value& value) {
  value.Visit([this]<class T>(const T& held) {
    if constexpr (std::is_same_v<T, std::monostate>)
      Nil();
    else if constexpr (std::is_same_v<T, bool>)
      Bool(held);
    else if constexpr (std::is_same_v<T, float>)
      Float(held);
    else if constexpr (std::is_same_v<T, double>)
      Double(held);
    else if constexpr (std::is_same_v<T, std::string>)
      Text(held);
    else if constexpr (std::is_same_v<T, Bytes>)
      Binary(held);
    else if constexpr (std::is_same_v<T, DateTime>)
      Time(held);
    else if constexpr (std::is_same_v<T, ValueList>) {
      Array(uint32_t(held.size()));
      for (const Value& element : held) Untyped(element);
    } else if constexpr (std::is_same_v<T, ValueMap>) {
      Map(uint32_t(held.size()));
      for (const auto& [key, entry] : held) Untyped(key), Untyped(entry);
    } else {
      constexpr uint8_t code = (std::is_signed_v<T> ? 0xD0 : 0xCC) + std::countr_zero(sizeof(T));
      Put(code, held);
    }
  });
}

// What a value's first bytes say. Length: of the contents in bytes, or the number of elements or pairs.
struct PackReader::Head {
  enum Kind { Nil, Bool, Int, UInt, Float, Double, Text, Binary, Extension, Array, Map } Is;
  uint8_t Code;
  size_t Length = 0;
  union {
    int64_t Signed;
    uint64_t Unsigned;
    double Real;
  };
  bool IsNumber() const { return Is >= Int && Is <= Double; }
  double AsReal() const { return Is == Int ? double(Signed) : Is == UInt ? double(Unsigned) : Real; }
};

void PackReader::Fail(const std::string& what) const {
  throw FormatError(what + " (at byte " + std::to_string(_position) + ")");
}

void PackReader::Unexpected(uint8_t code) {
  Fail("Unexpected msgpack code " + std::to_string(code) + " (" + CodeName(code) + ") encountered.");
}

const uint8_t* PackReader::Take(size_t count) {
  if (count > _data.size() - _position) Fail("The data ends inside a value");
  const uint8_t* start = _data.data() + _position;
  _position += count;
  return start;
}

template <class T>
T PackReader::Number() {
  return Fetch<T>(Take(sizeof(T)));
}

PackReader::Head PackReader::Next() {
  const uint8_t code = *Take(1);
  Head head{.Is = Head::Nil, .Code = code, .Signed = 0};
  const auto is = [&](Head::Kind kind, size_t length) { head.Is = kind, head.Length = length; };
  const auto isSigned = [&](int64_t value) { head.Is = Head::Int, head.Signed = value; };
  const auto isUnsigned = [&](uint64_t value) { head.Is = Head::UInt, head.Unsigned = value; };
  if (code <= 0x7F)
    isUnsigned(code);
  else if (code >= 0xE0)
    isSigned(int8_t(code));
  else if (code <= 0x8F)
    is(Head::Map, code & 15);
  else if (code <= 0x9F)
    is(Head::Array, code & 15);
  else if (code <= 0xBF)
    is(Head::Text, code & 31);
  else
    switch (code) {
      case 0xC0: break;
      case 0xC2:
      case 0xC3: is(Head::Bool, 0), head.Signed = code & 1; break;
      case 0xC4: is(Head::Binary, Number<uint8_t>()); break;
      case 0xC5: is(Head::Binary, Number<uint16_t>()); break;
      case 0xC6: is(Head::Binary, Number<uint32_t>()); break;
      case 0xC7: is(Head::Extension, Number<uint8_t>()); break;
      case 0xC8: is(Head::Extension, Number<uint16_t>()); break;
      case 0xC9: is(Head::Extension, Number<uint32_t>()); break;
      case 0xCA: head.Is = Head::Float, head.Real = Number<float>(); break;
      case 0xCB: head.Is = Head::Double, head.Real = Number<double>(); break;
      case 0xCC: isUnsigned(Number<uint8_t>()); break;
      case 0xCD: isUnsigned(Number<uint16_t>()); break;
      case 0xCE: isUnsigned(Number<uint32_t>()); break;
      case 0xCF: isUnsigned(Number<uint64_t>()); break;
      case 0xD0: isSigned(Number<int8_t>()); break;
      case 0xD1: isSigned(Number<int16_t>()); break;
      case 0xD2: isSigned(Number<int32_t>()); break;
      case 0xD3: isSigned(Number<int64_t>()); break;
      case 0xD4:
      case 0xD5:
      case 0xD6:
      case 0xD7:
      case 0xD8: is(Head::Extension, size_t(1) << (code - 0xD4)); break;
      case 0xD9: is(Head::Text, Number<uint8_t>()); break;
      case 0xDA: is(Head::Text, Number<uint16_t>()); break;
      case 0xDB: is(Head::Text, Number<uint32_t>()); break;
      case 0xDC: is(Head::Array, Number<uint16_t>()); break;
      case 0xDD: is(Head::Array, Number<uint32_t>()); break;
      case 0xDE: is(Head::Map, Number<uint16_t>()); break;
      case 0xDF: is(Head::Map, Number<uint32_t>()); break;
      default: Unexpected(code);
    }
  // Every element takes a byte at least, so a false count ends here and not in an allocation.
  const size_t least = head.Is == Head::Map ? 2 * head.Length : head.Length;
  if (least > _data.size() - _position) Fail("The data ends inside a value");
  return head;
}

bool PackReader::TryNil() {
  if (AtEnd() || _data[_position] != 0xC0) return false;
  ++_position;
  return true;
}

bool PackReader::Bool() {
  const Head head = Next();
  if (head.Is != Head::Bool) Unexpected(head.Code);
  return head.Signed;
}

int64_t PackReader::Long() {
  const Head head = Next();
  if (head.Is != Head::Int && head.Is != Head::UInt) Unexpected(head.Code);
  if (head.Is == Head::UInt && head.Unsigned > INT64_MAX) Fail("The number is too large");
  return head.Signed;
}

uint64_t PackReader::UnsignedLong() {
  const Head head = Next();
  if (head.Is != Head::Int && head.Is != Head::UInt) Unexpected(head.Code);
  if (head.Is == Head::Int && head.Signed < 0) Fail("The number is too small");
  return head.Unsigned;
}

int32_t PackReader::Int() {
  const int64_t value = Long();
  if (value != int32_t(value)) Fail("The number is too large");
  return int32_t(value);
}

double PackReader::Double() {
  const Head head = Next();
  if (!head.IsNumber()) Unexpected(head.Code);
  return head.AsReal();
}

float PackReader::Float() { return float(Double()); }

std::string_view PackReader::Text() {
  const Head head = Next();
  if (head.Is != Head::Text) Unexpected(head.Code);
  return AsText({Take(head.Length), head.Length});
}

ByteView PackReader::Binary() {
  const Head head = Next();
  if (head.Is != Head::Binary) Unexpected(head.Code);
  return {Take(head.Length), head.Length};
}

DateTime PackReader::Time() {
  const Head head = Next();
  if (head.Is != Head::Extension) Unexpected(head.Code);
  return Timestamp(head.Length);
}

DateTime PackReader::Timestamp(size_t length) {
  const int8_t type = Number<int8_t>();
  if (type != -1) Fail("Unknown extension " + std::to_string(type));
  int64_t seconds;
  uint32_t nanoseconds = 0;
  if (length == 4) {
    seconds = Number<uint32_t>();
  } else if (length == 8) {
    const uint64_t both = Number<uint64_t>();
    seconds = int64_t(both & ((uint64_t(1) << 34) - 1));
    nanoseconds = uint32_t(both >> 34);
  } else if (length == 12) {
    nanoseconds = Number<uint32_t>();
    seconds = Number<int64_t>();
  } else {
    Fail("A time of " + std::to_string(length) + " bytes");
  }
  constexpr int64_t End = 3'652'059ll * 86'400 - UnixEpochSeconds;
  if (nanoseconds > 999'999'999 || seconds < -UnixEpochSeconds || seconds >= End) Fail("Not a time");
  return {(seconds + UnixEpochSeconds) * DateTime::TicksPerSecond + nanoseconds / 100};
}

void PackReader::Enter() {
  if (_depth >= _maxDepth)
    Fail("This msgpack sequence has an object graph that exceeds the maximum depth allowed of " +
         std::to_string(_maxDepth) + ".");
  ++_depth;
}

uint32_t PackReader::Array() {
  const Head head = Next();
  if (head.Is != Head::Array) Unexpected(head.Code);
  Enter();
  return uint32_t(head.Length);
}

uint32_t PackReader::Map() {
  const Head head = Next();
  if (head.Is != Head::Map) Unexpected(head.Code);
  Enter();
  return uint32_t(head.Length);
}

// What all open levels still expect must fit into the rest of the data, or nested false counts would add up to memory.
void PackReader::Owe(size_t count) {
  _owed += count;
  if (_owed > _data.size() - _position) Fail("The data ends inside a value");
}

Value PackReader::Untyped() {
  const Head head = Next();
  switch (head.Is) {
    case Head::Nil: return {};
    case Head::Bool: return head.Signed != 0;
    case Head::Float: return float(head.Real);
    case Head::Double: return head.Real;
    case Head::Int:
      switch (head.Code) {
        case 0xD1: return int16_t(head.Signed);
        case 0xD2: return int32_t(head.Signed);
        case 0xD3: return head.Signed;
        default: return int8_t(head.Signed);
      }
    case Head::UInt:
      switch (head.Code) {
        case 0xCD: return uint16_t(head.Unsigned);
        case 0xCE: return uint32_t(head.Unsigned);
        case 0xCF: return head.Unsigned;
        default: return uint8_t(head.Unsigned);
      }
    case Head::Text: return AsText({Take(head.Length), head.Length});
    case Head::Binary: {
      const uint8_t* start = Take(head.Length);
      return Bytes(start, start + head.Length);
    }
    case Head::Extension: return Timestamp(head.Length);
    case Head::Array: {
      Enter();
      Owe(head.Length);
      ValueList list;
      list.reserve(head.Length);
      for (size_t i = 0; i < head.Length; ++i) --_owed, list.push_back(Untyped());
      Leave();
      return list;
    }
    case Head::Map: {
      Enter();
      Owe(2 * head.Length);
      ValueMap map;
      map.Reserve(head.Length);
      for (size_t i = 0; i < head.Length; ++i) {
        _owed -= 2;
        Value key = Untyped();
        map.Set(std::move(key), Untyped());
      }
      Leave();
      return map;
    }
  }
  Unexpected(head.Code);
}

void PackReader::Skip() {
  const Head head = Next();
  switch (head.Is) {
    case Head::Text:
    case Head::Binary: Take(head.Length); return;
    case Head::Extension: Take(1 + head.Length); return;
    case Head::Array:
    case Head::Map:
      Enter();
      for (size_t left = head.Is == Head::Map ? 2 * head.Length : head.Length; left; --left) Skip();
      Leave();
      return;
    default: return;
  }
}
