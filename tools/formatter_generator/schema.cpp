#include "schema.h"

#include <algorithm>
#include <cctype>
#include <functional>
#include <nlohmann/json.hpp>

namespace {
struct SimpleType {
  const char *Name, *Cpp;
  bool MayBeNone;
};
constexpr SimpleType s_types[] = {
    {"text", "std::string", true}, {"bool", "bool", false},        {"int", "int32_t", false},
    {"float", "float", false},     {"time", "DateTime", false},    {"guid", "Guid", false},
    {"vector3", "Vec3", false},    {"vector4", "Vec4", false},     {"rotation", "Quat", false},
    {"bounds", "Bounds", false},   {"asset", "AssetRef<>", false}, {"any", "Value", false},
};

std::string Quoted(const std::string& text) { return '"' + text + '"'; }

std::vector<std::string> Words(const std::string& text, const char* separators) {
  std::vector<std::string> words;
  for (size_t at = 0; (at = text.find_first_not_of(separators, at)) != text.npos;) {
    const size_t end = std::min(text.find_first_of(separators, at), text.size());
    words.push_back(text.substr(at, end - at));
    at = end;
  }
  return words;
}

bool IsName(const std::string& text) {
  return !text.empty() && !std::isdigit(uint8_t(text[0])) &&
         std::all_of(text.begin(), text.end(), [](char c) { return std::isalnum(uint8_t(c)) || c == '_'; });
}

// Tells the parser's place: how many lines it has begun.
struct CountingIterator {
  using iterator_category = std::input_iterator_tag;
  using value_type = char;
  using difference_type = ptrdiff_t;
  using pointer = const char*;
  using reference = const char&;

  const char* At;
  int* Line;
  reference operator*() const { return *At; }
  CountingIterator& operator++() {
    if (*At++ == '\n') ++*Line;
    return *this;
  }
  CountingIterator operator++(int) { return std::exchange(*this, ++CountingIterator(*this)); }
  bool operator==(const CountingIterator& other) const { return At == other.At; }
  bool operator!=(const CountingIterator& other) const { return At != other.At; }
};
}  // namespace

// The schema's JSON knows texts and objects only.
struct Schema::Node {
  std::string Name;
  int Line = 0;
  bool IsObject = false;
  std::string Text;
  std::vector<Node> Children;

  const Node& Object(const char* what) const {
    if (!IsObject) throw Mistake{Line, Quoted(Name) + ": expected " + what + " in { }"};
    return *this;
  }
  const std::string& Word() const {
    if (IsObject || Text.empty()) throw Mistake{Line, Quoted(Name) + ": expected a text"};
    return Text;
  }
};

struct Schema::Reader : nlohmann::json_sax<nlohmann::json> {
  explicit Reader(int& line) : Line(line) { Open.push_back(&Root); }

  int& Line;
  Node Root;
  std::vector<Node*> Open;  // the last one takes the next value

  bool Unexpected() { throw Mistake{Line, "expected a text or { }"}; }
  bool null() override { return Unexpected(); }
  bool boolean(bool) override { return Unexpected(); }
  bool number_integer(number_integer_t) override { return Unexpected(); }
  bool number_unsigned(number_unsigned_t) override { return Unexpected(); }
  bool number_float(number_float_t, const string_t&) override { return Unexpected(); }
  bool binary(binary_t&) override { return Unexpected(); }
  bool start_array(size_t) override { return Unexpected(); }
  bool end_array() override { return true; }
  bool string(string_t& text) override {
    Open.back()->Text = text;
    if (Open.size() > 1) Open.pop_back();
    return true;
  }
  bool start_object(size_t) override { return Open.back()->IsObject = true; }
  bool end_object() override {
    if (Open.size() > 1) Open.pop_back();
    return true;
  }
  bool key(string_t& name) override {
    auto& siblings = Open.back()->Children;
    for (const Node& sibling : siblings)
      if (sibling.Name == name)
        throw Mistake{Line, Quoted(name) + " stands already in line " + std::to_string(sibling.Line)};
    Node& added = siblings.emplace_back();
    added.Name = name;
    added.Line = Line;
    Open.push_back(&added);  // its siblings come once it is closed, so it stays where it is
    return true;
  }
  bool parse_error(size_t, const std::string&, const nlohmann::json::exception& error) override {
    const std::string text = error.what();
    throw Mistake{Line, "expected JSON: " + text.substr(std::min(text.rfind("; ") + 2, text.size()))};
  }
};

std::string Member::Accessor() const {
  std::string name = Name.substr(Name.find_first_not_of('_'));
  name[0] = char(std::toupper(name[0]));
  return name;
}

Schema::Schema(const std::string& text) {
  int line = 1;
  Reader reader(line);
  nlohmann::json::sax_parse(CountingIterator{text.data(), &line}, CountingIterator{text.data() + text.size(), &line},
                            &reader, nlohmann::json::input_format_t::json, true, true);
  reader.Root.Line = 1;
  reader.Root.Name = "schema";
  const auto& nodes = reader.Root.Object("records").Children;

  _records.resize(nodes.size());
  for (size_t i = 0; i < nodes.size(); ++i) {
    Record& record = _records[i];
    record.FullName = nodes[i].Name;
    record.Line = nodes[i].Line;
    record.Name = record.FullName.substr(record.FullName.find_last_of(".+") + 1);
    record.Cpp = record.FullName.substr(record.FullName.rfind('.') + 1);
    std::erase(record.Cpp, '+');
    if (!IsName(record.Cpp) || record.Name.empty())
      throw Mistake{record.Line, Quoted(record.FullName) + ": expected the full name of a class"};
    if (Record*& known = _byName[record.Cpp]; known)
      throw Mistake{record.Line, "expected another name: " + Quoted(record.Cpp) + " stands already in line " +
                                     std::to_string(known->Line)};
    else
      known = &record;
  }
  for (size_t i = 0; i < nodes.size(); ++i) {
    const Node* is = nullptr;  // looked at first: members of other records ask for it
    for (const Node& part : nodes[i].Object("the record's parts").Children)
      if (part.Name == "is") is = &part;
    if (!is) continue;
    _records[i].IsValue = is->Word() == "value";
    _records[i].IsJsonOnly = is->Word() == "json";
    if (!_records[i].IsValue && !_records[i].IsJsonOnly) throw Mistake{is->Line, R"("is": expected "value" or "json")"};
  }
  for (size_t i = 0; i < nodes.size(); ++i) ReadRecord(nodes[i], _records[i]);
  for (Record& record : _records) Complete(record);
  Sorted();
}

void Schema::ReadRecord(const Node& node, Record& record) {
  const Node* members = nullptr;
  for (const Node& part : node.Children) {
    if (part.Name == "module") {
      record.Module = part.Word();
    } else if (part.Name == "version") {
      record.Version = part.Word();
    } else if (part.Name == "class") {
      record.Class = part.Word();
    } else if (part.Name == "constructor") {
      record.Constructor = Words(part.Word(), ", ");
    } else if (part.Name == "members") {
      members = &part;
    } else if (part.Name == "base") {
      const auto base = _byName.find(part.Word());
      if (base == _byName.end()) throw Mistake{part.Line, "\"base\": expected a record, there is no " + part.Text};
      record.Base = base->second;
      record.Needs.push_back(base->second);
      base->second->IsBase = true;
    } else if (part.Name != "is") {
      throw Mistake{part.Line,
                    "expected module, version, base, class, constructor, is or members, not " + Quoted(part.Name)};
    }
  }
  if (record.Module.empty()) throw Mistake{record.Line, record.Name + ": expected its \"module\""};
  if (!members) throw Mistake{record.Line, record.Name + ": expected its \"members\""};
  for (const Node& member : members->Object("members").Children) ReadMember(member, record);
}

void Schema::ReadMember(const Node& node, Record& record) {
  Member member;
  member.Name = node.Name;
  member.Line = node.Line;
  if (!IsName(node.Name) || node.Name.find_first_not_of('_') == node.Name.npos)
    throw Mistake{node.Line, Quoted(node.Name) + ": expected a name of letters and digits"};
  std::vector<std::string> words = Words(node.Word(), " ");
  if (!words.empty() && words[0].ends_with(':')) {
    const std::string number = words[0].substr(0, words[0].size() - 1);
    if (number.empty() || number.size() > 4 || number.find_first_not_of("0123456789") != number.npos)
      throw Mistake{node.Line, Quoted(node.Name) + ": expected a whole number before \":\""};
    member.Key = std::stoi(number);
    words.erase(words.begin());
  }
  const auto take = [&](const char* word) {
    if (words.empty() || words[0] != word) return false;
    words.erase(words.begin());
    return true;
  };
  const bool get = take("get"), set = take("set");
  if (get || set) {
    if (record.Class.empty())
      throw Mistake{node.Line, Quoted(node.Name) + ": expected \"class\" in a record with properties"};
    member.IsProperty = true;
    member.IsRead = get;
    member.IsSet = set;
  }
  if (words.size() != 1) throw Mistake{node.Line, Quoted(node.Name) + ": expected one type"};
  member.Type = ReadType(words[0], node.Line, record);
  record.Own.push_back(std::move(member));
}

MemberType Schema::ReadType(const std::string& text, int line, Record& user) {
  for (const SimpleType& type : s_types)
    if (text == type.Name) return {text, type.Cpp, type.MayBeNone};
  if (const auto record = _byName.find(text); record != _byName.end()) {
    user.Needs.push_back(record->second);
    return {text, record->second->Cpp, !record->second->IsValue};
  }
  const size_t open = text.find('<');
  const std::string outer = text.substr(0, open);
  if (open == text.npos || text.back() != '>' || (outer != "list" && outer != "map"))
    throw Mistake{line, "expected a type, there is no " + Quoted(text)};
  const MemberType inner = ReadType(text.substr(open + 1, text.size() - open - 2), line, user);
  MemberType type{text, "std::vector<" + inner.Cpp + ">", true};
  if (outer == "map") type.Cpp = inner.Cpp == "Value" ? "ValueMap" : "TextMap<" + inner.Cpp + ">";
  const auto isKnown = [&](const Collection& known) { return known.Cpp == type.Cpp; };
  if (!user.IsJsonOnly && std::none_of(_collections.begin(), _collections.end(), isKnown))
    _collections.push_back({type.Cpp, user.Module});
  return type;
}

// Takes over what the bases have, and checks what can only be seen now.
void Schema::Complete(Record& record) {
  for (const Record* needed : record.Needs)
    if (needed->IsJsonOnly && !record.IsJsonOnly)
      throw Mistake{record.Line, record.Name + ": expected records with a formatter, only JSON has " + needed->Name};
  std::vector<const Record*> line{&record};
  while (const Record* base = line.back()->Base) {
    if (std::find(line.begin(), line.end(), base) != line.end())
      throw Mistake{record.Line, record.Name + ": expected a base that does not derive from it"};
    line.push_back(base);
  }
  for (auto each = line.rbegin(); each != line.rend(); ++each) {
    for (const Member& member : (*each)->Own) {
      for (const Member& known : record.Members) {
        if (known.Name == member.Name || (member.Key >= 0 && known.Key == member.Key))
          throw Mistake{member.Line, Quoted(member.Name) + ": expected another key, line " +
                                         std::to_string(known.Line) + " has it already"};
        if ((known.Key < 0) != (member.Key < 0))
          throw Mistake{member.Line, Quoted(member.Name) + ": expected a key like the others', all numbers or none"};
      }
      record.Members.push_back(member);
    }
  }
  if (record.HasNumberKeys())
    std::stable_sort(record.Members.begin(), record.Members.end(), [](auto& a, auto& b) { return a.Key < b.Key; });
  for (const std::string& name : record.Constructor)
    if (std::none_of(record.Members.begin(), record.Members.end(), [&](auto& member) { return member.Name == name; }))
      throw Mistake{record.Line, record.Name + ": expected a member for the constructor's " + Quoted(name)};
  if (!record.Constructor.empty())
    for (const Member& member : record.Members)
      if (!member.IsSet &&
          std::find(record.Constructor.begin(), record.Constructor.end(), member.Name) == record.Constructor.end())
        throw Mistake{member.Line, Quoted(member.Name) + ": expected \"set\", or a place in the constructor"};
}

std::vector<const Record*> Schema::Sorted() const {
  std::vector<const Record*> sorted, open;
  const std::function<void(const Record&)> add = [&](const Record& record) {
    if (std::find(sorted.begin(), sorted.end(), &record) != sorted.end()) return;
    if (std::find(open.begin(), open.end(), &record) != open.end())
      throw Mistake{record.Line, record.Name + ": expected no record inside itself"};
    open.push_back(&record);
    for (const Record* needed : record.Needs) add(*needed);
    open.pop_back();
    sorted.push_back(&record);
  };
  for (const Record& record : _records) add(record);
  return sorted;
}
