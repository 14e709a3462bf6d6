#include "authored/node.h"

#include <algorithm>
#include <charconv>
#include <cstring>

#include "authored/mistakes.h"
#include "object/error.h"

void Mistakes::Add(const Node& where, std::string text) { Add(where.File(), where.Line(), std::move(text)); }

void Mistakes::Warn(const Node& where, std::string text) {
  _warnings.emplace(where.File(), where.Line(), "warning: " + std::move(text));
}

void Mistakes::Warn(std::string_view what, std::string text) {
  _warnings.emplace(what, 0, "warning: " + std::move(text));
}

std::vector<std::string> Mistakes::Told(const Places& places) {
  std::vector<std::string> lines;
  for (const auto& [file, line, text] : places)
    lines.push_back(line > 0 ? file + ":" + std::to_string(line) + ": " + text : file + ": " + text);
  return lines;
}

Node::Node() noexcept = default;
Node::Node(bool value) : _held(value) {}
Node::Node(int64_t value) : _held(value) {}
Node::Node(double value) : _held(value) {}
Node::Node(std::string value) : _held(std::move(value)) {}
Node::Node(const char* value) : _held(std::string(value)) {}
Node::Node(List value) : _held(std::move(value)) {}
Node::Node(Map value) : _held(std::move(value)) {}
Node::Node(const Node& other) = default;
Node::Node(Node&& other) noexcept = default;
Node& Node::operator=(const Node& other) = default;
Node& Node::operator=(Node&& other) noexcept = default;
Node::~Node() = default;

std::optional<double> Node::Number() const {
  if (const int64_t* whole = As<int64_t>()) return double(*whole);
  if (const double* real = As<double>()) return *real;
  return std::nullopt;
}

std::string_view Node::Text() const {
  const std::string* text = As<std::string>();
  return text ? std::string_view(*text) : std::string_view();
}

const Node::Map& Node::Entries() const {
  static const Map s_none;
  const Map* map = As<Map>();
  return map ? *map : s_none;
}

const Node::List& Node::Items() const {
  static const List s_none;
  const List* list = As<List>();
  return list ? *list : s_none;
}

const Node* Node::Find(std::string_view key) const {
  for (const Entry& entry : Entries())
    if (entry.Key == key) return &entry.Value;
  return nullptr;
}
Node* Node::Find(std::string_view key) { return const_cast<Node*>(std::as_const(*this).Find(key)); }

void Node::Set(std::string_view key, Node value, int line) {
  if (Node* known = Find(key)) {
    *known = std::move(value);
    return;
  }
  if (!As<Map>()) _held = Map();
  As<Map>()->push_back({std::string(key), std::move(value), line});
}

void Node::Remove(std::string_view key) {
  if (Map* map = As<Map>()) std::erase_if(*map, [&](const Entry& entry) { return entry.Key == key; });
}

std::string Node::Shown() const {
  if (const bool* value = As<bool>()) return *value ? "true" : "false";
  if (const int64_t* whole = As<int64_t>()) return std::to_string(*whole);
  if (const double* real = As<double>()) {
    char text[32];
    return std::string(text, std::to_chars(text, std::end(text), *real).ptr);
  }
  if (const std::string* text = As<std::string>()) return '"' + *text + '"';
  if (As<List>()) return "a list of " + std::to_string(Items().size());
  return As<Map>() ? "{ ... }" : "null";
}

bool operator==(const Node& a, const Node& b) { return a._held == b._held && a._levelsToRoot == b._levelsToRoot; }

namespace {

enum Tag : uint8_t { Null, False, True, Whole, Real, Text, RootedText, List, Map };

void WriteCount(uint64_t count, Bytes& out) {
  for (; count >= 0x80; count >>= 7) out.push_back(uint8_t(count) | 0x80);
  out.push_back(uint8_t(count));
}

void WriteText(std::string_view text, Bytes& out) {
  WriteCount(text.size(), out);
  out.insert(out.end(), text.begin(), text.end());
}

void Write(const Node& node, Bytes& out) {
  if (const bool* value = node.As<bool>()) {
    out.push_back(*value ? True : False);
  } else if (const int64_t* whole = node.As<int64_t>()) {
    out.push_back(Whole);
    WriteCount((uint64_t(*whole) << 1) ^ uint64_t(*whole >> 63), out);  // small ones are short, also below 0
  } else if (const double* real = node.As<double>()) {
    out.push_back(Real);
    const auto* bytes = reinterpret_cast<const uint8_t*>(real);
    out.insert(out.end(), bytes, bytes + sizeof *real);
  } else if (const std::string* text = node.As<std::string>()) {
    out.push_back(node.LevelsToRoot() > 0 ? RootedText : Text);
    if (node.LevelsToRoot() > 0) WriteCount(uint64_t(node.LevelsToRoot()), out);
    WriteText(*text, out);
  } else if (const Node::List* list = node.As<Node::List>()) {
    out.push_back(List);
    WriteCount(list->size(), out);
    for (const Node& item : *list) Write(item, out);
  } else if (const Node::Map* map = node.As<Node::Map>()) {
    out.push_back(Map);
    WriteCount(map->size(), out);
    for (const Node::Entry& entry : *map) {
      WriteText(entry.Key, out);
      Write(entry.Value, out);
    }
  } else {
    out.push_back(Null);
  }
}

class Unpacker {
 public:
  explicit Unpacker(ByteView data) : _rest(data) {}

  Node Read(int depth) {
    if (depth > Node::MaxDepth) Fail("it is nested too deeply");
    switch (Take(1)[0]) {
      case Null: return {};
      case False: return false;
      case True: return true;
      case Whole: {
        const uint64_t folded = ReadNumber();
        return int64_t(folded >> 1) ^ -int64_t(folded & 1);
      }
      case Real: {
        double real;
        std::memcpy(&real, Take(sizeof real).data(), sizeof real);
        return real;
      }
      case Text: return ReadText();
      case RootedText: {
        const uint64_t levels = ReadNumber();
        if (levels > uint64_t(Node::MaxDepth)) Fail("a path leads out of it");
        Node text = ReadText();
        text.SetLevelsToRoot(int(levels));
        return text;
      }
      case List: {
        Node::List list;
        for (size_t left = ReadCount(1); left > 0; --left) list.push_back(Read(depth + 1));
        return list;
      }
      case Map: {
        Node::Map map;
        for (size_t left = ReadCount(2); left > 0; --left) {
          std::string key = ReadText();
          map.push_back({std::move(key), Read(depth + 1)});
        }
        return map;
      }
      default: Fail("it holds an unknown kind of value");
    }
  }
  void End() const {
    if (!_rest.empty()) Fail("there is more than its content");
  }

 private:
  [[noreturn]] static void Fail(const char* why) { throw FormatError(std::string("Packed data is damaged: ") + why); }

  ByteView Take(size_t count) {
    if (count > _rest.size()) Fail("it ends too early");
    const ByteView taken = _rest.first(count);
    _rest = _rest.subspan(count);
    return taken;
  }
  uint64_t ReadNumber() {
    uint64_t number = 0;
    for (int shift = 0; shift < 64; shift += 7) {
      const uint8_t byte = Take(1)[0];
      number |= uint64_t(byte & 0x7F) << shift;
      if (byte < 0x80) return number;
    }
    Fail("a number has no end");
  }
  size_t ReadCount(size_t leastSize) {  // of things of at least that many bytes
    const uint64_t count = ReadNumber();
    if (count > _rest.size() / leastSize) Fail("it claims more than it holds");
    return size_t(count);
  }
  std::string ReadText() { return std::string(AsText(Take(ReadCount(1)))); }

  ByteView _rest;
};

}  // namespace

Bytes Node::Pack() const {
  Bytes packed;
  Write(*this, packed);
  return packed;
}

Node Node::Unpack(ByteView data) {
  Unpacker unpacker(data);
  Node node = unpacker.Read(0);
  unpacker.End();
  return node;
}
