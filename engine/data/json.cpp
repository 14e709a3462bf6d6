#include "data/json.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "data/crypto.h"
#include "data/text.h"
#include "object/error.h"

namespace {
constexpr size_t MaxDepth = 128;

// Builds the value while the text is read.
class Builder : public nlohmann::json_sax<nlohmann::json> {
 public:
  Value Result;
  std::string Problem;

  bool null() override { return Add({}); }
  bool boolean(bool value) override { return Add(value); }
  bool number_integer(int64_t value) override { return Add(value); }
  bool number_unsigned(uint64_t value) override {
    return value <= uint64_t(INT64_MAX) ? Add(int64_t(value)) : Add(double(value));
  }
  bool number_float(double value, const std::string&) override { return Add(value); }
  bool string(std::string& text) override { return Add(std::move(text)); }
  bool binary(nlohmann::json::binary_t&) override { return false; }
  bool start_object(size_t) override { return Open(ValueMap()); }
  bool start_array(size_t) override { return Open(ValueList()); }
  bool key(std::string& name) override {
    _open.back().Key = std::move(name);
    return true;
  }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }
  bool parse_error(size_t, const std::string&, const nlohmann::json::exception& error) override {
    Problem = error.what();
    const size_t prefix = Problem.find("] ");  // the library's own number of the error
    if (prefix != std::string::npos) Problem.erase(0, prefix + 2);
    return false;
  }

 private:
  struct Level {
    Value Contents;
    std::string Key;
  };

  bool Add(Value value) {
    if (_open.empty()) {
      Result = std::move(value);
    } else if (ValueMap* map = _open.back().Contents.Get<ValueMap>()) {
      map->Set(std::move(_open.back().Key), std::move(value));
    } else {
      _open.back().Contents.Get<ValueList>()->push_back(std::move(value));
    }
    return true;
  }
  bool Open(Value contents) {
    if (_open.size() == MaxDepth) {
      Problem = "nested deeper than " + std::to_string(MaxDepth);
      return false;
    }
    _open.push_back({std::move(contents), {}});
    return true;
  }
  bool Close() {
    Value done = std::move(_open.back().Contents);
    _open.pop_back();
    return Add(std::move(done));
  }

  std::vector<Level> _open;
};

class Writer {
 public:
  explicit Writer(int indent) : _indent(indent) {}
  std::string Text;

  void Write(const Value& value) {
    value.Visit([this]<class T>(const T& held) {
      if constexpr (std::is_same_v<T, std::monostate>)
        Text += "null";
      else if constexpr (std::is_same_v<T, bool>)
        Text += held ? "true" : "false";
      else if constexpr (std::is_integral_v<T>)
        Text += std::to_string(held);
      else if constexpr (std::is_floating_point_v<T>)
        Number(held);
      else if constexpr (std::is_same_v<T, std::string>)
        Quoted(held);
      else if constexpr (std::is_same_v<T, Bytes>)
        Quoted(ToBase64(held));
      else if constexpr (std::is_same_v<T, DateTime>)
        Quoted(held.Format("yyyy-MM-ddTHH:mm:ssZ"));
      else if constexpr (std::is_same_v<T, ValueList>)
        List(held);
      else
        Map(held);
    });
  }

 private:
  template <class T>
  void Number(T value) {
    if (!std::isfinite(value)) {
      Text += "null";
      return;
    }
    const std::string digits = NumberText(value);
    Text += digits;
    if (digits.find_first_of(".E") == std::string::npos) Text += ".0";
  }

  // Damaged UTF-8 is repaired, or the whole text could not be read again.
  void Quoted(std::string_view text) {
    static constexpr char Hex[] = "0123456789abcdef";
    Text += '"';
    for (char c : RepairUtf8(text)) {
      switch (c) {
        case '"': Text += "\\\""; break;
        case '\\': Text += "\\\\"; break;
        case '\n': Text += "\\n"; break;
        case '\r': Text += "\\r"; break;
        case '\t': Text += "\\t"; break;
        default:
          if (uint8_t(c) >= 0x20)
            Text += c;
          else
            Text += "\\u00", Text += Hex[c >> 4], Text += Hex[c & 15];
      }
    }
    Text += '"';
  }

  void Line() {
    if (!_indent) return;
    Text += '\n';
    Text.append(size_t(_indent) * _depth, ' ');
  }

  template <class Container, class Element>
  void Enclosed(const char* marks, const Container& container, Element element) {
    Text += marks[0];
    ++_depth;
    bool isFirst = true;
    for (const auto& member : container) {
      if (!std::exchange(isFirst, false)) Text += ',';
      Line();
      element(member);
    }
    --_depth;
    if (!container.empty()) Line();
    Text += marks[1];
  }

  void List(const ValueList& list) {
    Enclosed("[]", list, [this](const Value& element) { Write(element); });
  }
  void Map(const ValueMap& map) {
    Enclosed("{}", map, [this](const ValueMap::Entry& member) {
      const std::string* key = member.first.Get<std::string>();
      if (!key) throw ArgumentError("value", "A key of JSON must be a text");
      Quoted(*key);
      Text += _indent ? ": " : ":";
      Write(member.second);
    });
  }

  int _indent;
  int _depth = 0;
};
}  // namespace

Value ParseJson(std::string_view text) {
  Builder builder;
  if (!nlohmann::json::sax_parse(text, &builder)) throw FormatError("JSON: " + builder.Problem);
  return std::move(builder.Result);
}

std::string WriteJson(const Value& value, int indent) {
  Writer writer(indent);
  writer.Write(value);
  return std::move(writer.Text);
}
