#include "game/serialization/json/vantor_json.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "data/text.h"
#include "game/serialization/json/utf16.h"

namespace VantorJson {
namespace {
thread_local int s_lastErrorIndex = -1;  // lists from servers are read on workers
thread_local std::string s_lastErrorSnippet;

class Decoder {
 public:
  explicit Decoder(std::string_view text) : _text(text) {}
  bool HasFailed = false;
  size_t Position = 0;

  Value ReadValue() {
    switch (LookAhead()) {
      case '{': return ReadObject();
      case '[': return ReadArray();
      case '"': return ReadString();
      case 't': return Take(4), Value(true);
      case 'f': return Take(5), Value(false);
      case 'n': return Take(4), Value();
      case 'N': return Take(3), Value(std::numeric_limits<double>::quiet_NaN());
      case 'I': return Take(8), Value(std::numeric_limits<double>::infinity());
      case '-': return ReadNumber();
      default: return Fail();
    }
  }

 private:
  // The sign that begins the next token: a word's first letter, '-' for every number, 0 for none.
  char LookAhead() {
    for (; Position < _text.size(); ++Position) {
      switch (const char sign = _text[Position]) {
        case ' ':
        case '\t':
        case '\n':
        case '\r': continue;
        case '{':
        case '}':
        case '[':
        case ']':
        case ':':
        case ',':
        case '"':
        case '-': return sign;
        default: return sign >= '0' && sign <= '9' ? '-' : Word().empty() ? '\0' : sign;
      }
    }
    return 0;
  }
  // The one that stands here, if any.
  std::string_view Word() const {
    for (const std::string_view word : {"true", "false", "null", "NaN", "Infinity"})
      if (_text.substr(Position).starts_with(word)) return word;
    return {};
  }
  // The first place from here whose sign does not fit; else the end.
  template <class Fits>
  size_t EndOfRun(Fits fits) const {
    return size_t(std::find_if_not(_text.begin() + Position, _text.end(), fits) - _text.begin());
  }
  void Take(size_t count) { Position += count; }
  Value Fail() {
    HasFailed = true;
    return {};
  }

  Value ReadObject() {
    if (++_depth > MaxDepth) return Fail();
    ValueMap table;
    for (Take(1);;) {
      const char sign = LookAhead();
      if (sign == ',') {
        Take(1);
      } else if (sign == '}') {
        Take(1);
        --_depth;
        return table;
      } else if (sign != '"') {
        return Fail();
      } else {
        Value key = ReadString();
        if (HasFailed) return {};
        const char colon = LookAhead();
        if (colon != ':') return Take(colon ? std::max<size_t>(Word().size(), 1) : 0), Fail();
        Take(1);
        Value value = ReadValue();
        if (HasFailed) return {};
        table.Set(std::move(key), std::move(value));
      }
    }
  }

  Value ReadArray() {
    if (++_depth > MaxDepth) return Fail();
    ValueList list;
    for (Take(1);;) {
      const char sign = LookAhead();
      if (sign == ',') {
        Take(1);
      } else if (sign == ']') {
        Take(1);
        --_depth;
        return list;
      } else {
        Value element = ReadValue();
        if (HasFailed) return {};
        list.push_back(std::move(element));
      }
    }
  }

  Value ReadString() {
    std::string text;
    bool hasUnits = false;
    for (Take(1);;) {
      const size_t end = EndOfRun([](char sign) { return sign != '"' && sign != '\\'; });
      if (end == _text.size()) return Position = _text.size(), Fail();
      text.append(_text, Position, end - Position);
      Position = end + 1;
      if (_text[end] == '"') return hasUnits ? JoinSurrogates(std::move(text)) : std::move(text);
      if (Position == _text.size()) return Fail();
      const char escape = _text[Position++];
      constexpr std::string_view Escapes = "\"/\\bfnrt", Meant = "\"/\\\b\f\n\r\t";
      if (const size_t known = Escapes.find(escape); known != Escapes.npos) {
        text += Meant[known];
      } else if (escape == 'u') {
        if (!ReadUnit(text)) return Fail();
        hasUnits = true;
      } else {  // dropped, with all its bytes
        Position = EndOfRun([](char byte) { return (uint8_t(byte) & 0xC0) == 0x80; });
      }
    }
  }

  bool ReadUnit(std::string& text) {
    uint32_t unit = 0;
    for (int i = 0; i < 4; ++i) {
      constexpr std::string_view Digits = "0123456789abcdef";
      const size_t digit =
          Position < _text.size() ? Digits.find(char(_text[Position] | (_text[Position] > '9' ? 32 : 0))) : Digits.npos;
      if (digit == Digits.npos) return false;
      unit = unit << 4 | uint32_t(digit);
      ++Position;
    }
    AppendUtf16Unit(text, uint16_t(unit));
    return true;
  }

  Value ReadNumber() {
    if (_text.substr(Position).starts_with("-Infinity"))
      return Take(9), Value(-std::numeric_limits<double>::infinity());
    const size_t end = EndOfRun([](char sign) {
      return (sign >= '0' && sign <= '9') || sign == '+' || sign == '-' || sign == '.' || sign == 'e' || sign == 'E';
    });
    const std::string_view digits = _text.substr(Position, end - Position);
    Position = end;
    auto number = ParseNumber(digits);
    if (!number) number = ParseNumber(digits, NumberStyle::Any);  // "1-"
    return number ? Value(*number) : Fail();
  }

  std::string_view _text;
  int _depth = 0;
};

class Encoder {
 public:
  explicit Encoder(bool sortsKeys) : _sortsKeys(sortsKeys) { Text.reserve(2000); }
  std::string Text;

  // False when a part of it has no form.
  bool Write(const Value& value) {
    return value.Visit([this]<class T>(const T& held) {
      if constexpr (std::is_same_v<T, std::monostate>) {
        Text += "null";
      } else if constexpr (std::is_same_v<T, bool>) {
        Text += held ? "true" : "false";
      } else if constexpr (std::is_arithmetic_v<T>) {
        WriteNumber(double(held));
      } else if constexpr (std::is_same_v<T, std::string>) {
        WriteString(held);
      } else if constexpr (std::is_same_v<T, ValueMap>) {
        return WriteMap(held);
      } else if constexpr (std::is_same_v<T, DateTime>) {
        return false;
      } else {
        return WriteList(held);
      }
      return true;
    });
  }

 private:
  void WriteNumber(double number) {
    if (std::isnan(number)) {
      Text += "NaN";
    } else if (std::isinf(number)) {
      Text += number < 0 ? "-Infinity" : "Infinity";
    } else {
      Text += NumberText(number);
    }
  }

  void WriteUnit(uint32_t unit) {
    static constexpr char Hex[] = "0123456789abcdef";
    Text += "\\u";
    for (int shift = 12; shift >= 0; shift -= 4) Text += Hex[unit >> shift & 15];
  }

  void WriteString(const std::string& held) {
    const bool isPlain = std::all_of(held.begin(), held.end(), [](char sign) { return uint8_t(sign) < 0x80; });
    const std::string repaired = isPlain ? std::string() : RepairUtf8(held);
    const std::string& text = isPlain ? held : repaired;
    Text += '"';
    for (size_t i = 0; i < text.size();) {
      const uint8_t first = uint8_t(text[i++]);
      constexpr std::string_view Special = "\b\t\n\f\r\"\\", Escapes = "btnfr\"\\";
      if (const size_t known = Special.find(char(first)); known != Special.npos) {
        Text += '\\';
        Text += Escapes[known];
      } else if (first >= 32 && first < 127) {
        Text += char(first);
      } else {
        const int more = first < 0x80 ? 0 : first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
        uint32_t code = more == 0 ? first : first & (63u >> more);
        for (int k = 0; k < more; ++k) code = code << 6 | (uint8_t(text[i++]) & 63u);
        if (code >= 0x10000) {
          WriteUnit(0xD800 + ((code - 0x10000) >> 10));
          WriteUnit(0xDC00 + ((code - 0x10000) & 0x3FF));
        } else {
          WriteUnit(code);
        }
      }
    }
    Text += '"';
  }

  template <class List>
  bool WriteList(const List& list) {
    Text += '[';
    bool isFirst = true;
    for (const auto& element : list) {
      if (!std::exchange(isFirst, false)) Text += ", ";
      if (!Write(element)) return false;
    }
    Text += ']';
    return true;
  }

  bool WriteMap(const ValueMap& map) {
    std::vector<const ValueMap::Entry*> members;
    for (const ValueMap::Entry& entry : map) {
      if (!entry.first.Get<std::string>()) return false;
      members.push_back(&entry);
    }
    if (_sortsKeys)
      std::sort(members.begin(), members.end(), [](auto* a, auto* b) {
        return *a->first.template Get<std::string>() < *b->first.template Get<std::string>();
      });
    Text += '{';
    for (const ValueMap::Entry* member : members) {
      if (member != members.front()) Text += ", ";
      WriteString(*member->first.Get<std::string>());
      Text += ':';
      if (!Write(member->second)) return false;
    }
    Text += '}';
    return true;
  }

  bool _sortsKeys;
};
}  // namespace

Value JSONDecode(std::string_view json) {
  Decoder decoder(json);
  Value value = decoder.ReadValue();
  s_lastErrorIndex = decoder.HasFailed ? int(decoder.Position) : -1;
  if (!decoder.HasFailed) return value;
  constexpr size_t Before = 5, Behind = 15;
  const size_t start = decoder.Position - std::min(decoder.Position, Before);
  s_lastErrorSnippet = json.substr(start, decoder.Position + Behind + 1 - start);
  return {};
}

bool LastDecodeSuccessful() { return s_lastErrorIndex == -1; }
int GetLastErrorIndex() { return s_lastErrorIndex; }
std::string GetLastErrorSnippet() { return LastDecodeSuccessful() ? std::string() : s_lastErrorSnippet; }

std::optional<std::string> JSONEncode(const Value& json, bool humanReadable, bool sortKeysAlphabetically) {
  Encoder encoder(sortKeysAlphabetically);
  if (!encoder.Write(json)) return std::nullopt;
  return humanReadable ? JSONFormat(encoder.Text) : std::move(encoder.Text);
}

std::string JSONFormat(std::string_view json) {
  std::string text;
  bool isInString = false;
  int level = 0, backslashes = 0;
  const auto breakLine = [&] {
    text += '\n';
    text.append(size_t(level) * 4, ' ');
  };
  for (const char sign : json) {
    if (sign == '"' && backslashes % 2 == 0) isInString = !isInString;
    backslashes = sign == '\\' ? backslashes + 1 : 0;
    if (isInString || sign == '"') {
      text += sign;
    } else if (sign == ',') {
      text += sign;
      breakLine();
    } else if (sign == ':') {
      text += ": ";
    } else if (sign == '{' || sign == '[') {
      text += sign;
      ++level;
      breakLine();
    } else if (sign == '}' || sign == ']') {
      level = std::max(level - 1, 0);
      breakLine();
      text += sign;
    } else if (sign != ' ') {
      text += sign;
    }
  }
  return text;
}

ValueMap HashtableFromJson(std::string_view json) {
  Value value = JSONDecode(json);
  ValueMap* table = value.Get<ValueMap>();
  return table ? std::move(*table) : ValueMap();
}

std::string ToJson(const ValueMap& table, bool sortKeysAlphabetically) {
  return JSONEncode(table, false, sortKeysAlphabetically).value_or("");
}

std::string ToJson(const std::map<std::string, std::string>& texts) {
  ValueMap table;
  for (const auto& [key, text] : texts) table.Set(key, text);
  return ToJson(table);
}
}  // namespace VantorJson
