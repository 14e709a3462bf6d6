#include "authored/node_text.h"

#include <mutex>
#include <set>

#include <nlohmann/json.hpp>

namespace {

// Counts the lines that the parser has read.
class CountingIterator {
 public:
  using iterator_category = std::input_iterator_tag;
  using value_type = char;
  using difference_type = std::ptrdiff_t;
  using pointer = const char*;
  using reference = const char&;
  struct Position {
    int Line = 1;
    int LineBefore = 1;  // of the last character but one: after a number the parser has read a character more
  };

  CountingIterator(const char* at, Position* position) : _at(at), _position(position) {}
  reference operator*() const { return *_at; }
  CountingIterator& operator++() {
    _position->LineBefore = _position->Line;
    if (*_at == '\n') ++_position->Line;
    ++_at;
    return *this;
  }
  bool operator==(const CountingIterator& other) const { return _at == other._at; }
  bool operator!=(const CountingIterator& other) const { return _at != other._at; }

 private:
  const char* _at;
  Position* _position;
};

const std::string* Kept(std::string_view file) {
  static std::mutex s_lock;
  static std::set<std::string, std::less<>>* s_files = new std::set<std::string, std::less<>>;
  std::lock_guard lock(s_lock);
  return &*s_files->emplace(file).first;
}

class Builder final : public nlohmann::json::json_sax_t {
 public:
  Builder(std::string_view file, const CountingIterator::Position& position, Mistakes& mistakes)
      : _file(Kept(file)), _position(position), _mistakes(mistakes) {}

  Node Result;

  bool null() override { return Add({}, _position.Line); }
  bool boolean(bool value) override { return Add(value, _position.Line); }
  bool number_integer(number_integer_t value) override { return Add(int64_t(value), _position.LineBefore); }
  bool number_unsigned(number_unsigned_t value) override {
    if (value > number_unsigned_t(std::numeric_limits<int64_t>::max())) return Add(double(value), _position.LineBefore);
    return Add(int64_t(value), _position.LineBefore);
  }
  bool number_float(number_float_t value, const string_t&) override { return Add(double(value), _position.LineBefore); }
  bool string(string_t& value) override { return Add(std::move(value), _position.Line); }
  bool binary(binary_t&) override { return false; }

  bool start_object(size_t) override { return Open(Node::Map()); }
  bool key(string_t& name) override {
    Node::Map& map = *_open.back()->As<Node::Map>();
    for (const Node::Entry& entry : map)
      if (entry.Key == name)
        _mistakes.Add(*_file, _position.Line, '"' + name + "\" stands already in line " + std::to_string(entry.Line));
    map.push_back({std::move(name), {}, _position.Line});
    return true;
  }
  bool end_object() override { return _open.pop_back(), true; }
  bool start_array(size_t) override { return Open(Node::List()); }
  bool end_array() override { return _open.pop_back(), true; }

  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& error) override {
    // "[...] parse error at line 3, column 5: syntax error while parsing ... - unexpected '}'; expected ..."
    const std::string_view text = error.what();
    const size_t column = text.find("column ");
    const size_t end = column == text.npos ? text.npos : text.find(": ", column);
    _mistakes.Add(*_file, _position.LineBefore,
                  "not JSON: " + std::string(end == text.npos ? text : text.substr(end + 2)));
    return false;
  }

 private:
  Node& Place() {
    if (_open.empty()) return Result;
    if (Node::Map* map = _open.back()->As<Node::Map>()) return map->back().Value;
    return _open.back()->As<Node::List>()->emplace_back();
  }
  bool Add(Node value, int line) {
    value.SetPlace(_file, line);
    Place() = std::move(value);
    return true;
  }
  // Nothing is added beside what is open, so the places stay where they are.
  bool Open(Node value) {
    if (_open.size() >= size_t(Node::MaxDepth)) {
      _mistakes.Add(*_file, _position.Line, "nested too deeply");
      return false;
    }
    value.SetPlace(_file, _position.Line);
    Node& place = Place();
    place = std::move(value);
    _open.push_back(&place);
    return true;
  }

  const std::string* _file;
  const CountingIterator::Position& _position;
  Mistakes& _mistakes;
  std::vector<Node*> _open;
};

void SetLevels(Node& value, int levels) {
  if (value.Text().starts_with('/')) value.SetLevelsToRoot(levels);
  if (Node::List* list = value.As<Node::List>())
    for (Node& item : *list) SetLevels(item, levels);
  if (Node::Map* map = value.As<Node::Map>())
    for (Node::Entry& entry : *map) SetLevels(entry.Value, levels);
}

// Paths from the file's root must still find it when the file has become a part of another one.
void SetLevelsOfObject(Node& object, int levels) {
  Node::Map* map = object.As<Node::Map>();
  if (!map) return;
  for (Node::Entry& entry : *map) {
    Node::Map* children = entry.Key == "children" ? entry.Value.As<Node::Map>() : nullptr;
    Node::List* objects = entry.Key == "objects" ? entry.Value.As<Node::List>() : nullptr;
    if (children) {
      for (Node::Entry& child : *children) SetLevelsOfObject(child.Value, levels + 1);
    } else if (objects) {
      for (Node& root : *objects) SetLevelsOfObject(root, levels + 1);
    } else {
      SetLevels(entry.Value, levels);
    }
  }
}

}  // namespace

std::optional<Node> ParseAuthored(std::string_view text, std::string_view file, Mistakes& mistakes) {
  CountingIterator::Position position;
  Builder builder(file, position, mistakes);
  const CountingIterator begin(text.data(), &position), end(text.data() + text.size(), &position);
  if (!nlohmann::json::sax_parse(begin, end, &builder, nlohmann::json::input_format_t::json, true, true))
    return std::nullopt;
  SetLevelsOfObject(builder.Result, 0);
  return std::move(builder.Result);
}

Value ToValue(const Node& node) {
  if (const std::string* text = node.As<std::string>()) return *text;
  if (const bool* value = node.As<bool>()) return *value;
  if (const int64_t* value = node.As<int64_t>()) return *value;
  if (const double* value = node.As<double>()) return *value;
  if (const Node::List* items = node.As<Node::List>()) {
    ValueList list;
    for (const Node& item : *items) list.push_back(ToValue(item));
    return list;
  }
  if (!node.As<Node::Map>()) return {};
  ValueMap map;
  for (const Node::Entry& entry : node.Entries()) map.Set(entry.Key, ToValue(entry.Value));
  return map;
}
