#pragma once
// Node: authored data as a tree that keeps the order of its keys.
//
// Read from a text file it knows its lines (node_text.h); packed into bytes, as the game ships it, it does not.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "object/bytes.h"

class Node {
 public:
  struct Entry;
  using List = std::vector<Node>;
  using Map = std::vector<Entry>;

  Node() noexcept;  // null
  Node(bool value);
  Node(int64_t value);
  Node(double value);
  Node(std::string value);
  Node(const char* value);
  Node(List value);
  Node(Map value);
  Node(const Node& other);
  Node(Node&& other) noexcept;
  Node& operator=(const Node& other);
  Node& operator=(Node&& other) noexcept;
  ~Node();

  // Null unless it is exactly that.
  template <class T>
  const T* As() const {
    return std::get_if<T>(&_held);
  }
  template <class T>
  T* As() {
    return std::get_if<T>(&_held);
  }
  bool IsNull() const { return _held.index() == 0; }
  std::optional<double> Number() const;  // also a whole one
  std::string_view Text() const;         // empty if it is no text

  // Of a map; null or empty if there is no such key, or no map.
  const Node* Find(std::string_view key) const;
  Node* Find(std::string_view key);
  const Map& Entries() const;
  const List& Items() const;                                 // of a list
  void Set(std::string_view key, Node value, int line = 0);  // a known key keeps its place
  void Remove(std::string_view key);

  std::string Shown() const;  // for messages: 12, "felt", a list, ...

  // Where it stands; no file and line 0 when it was packed or made by code.
  std::string_view File() const { return _file ? *_file : std::string_view(); }
  int Line() const { return _line; }
  void SetPlace(const std::string* file, int line) { _file = file, _line = line; }
  void SetPlace(const Node& other) { SetPlace(other._file, other._line); }

  // A path that begins with "/" counts from the root of the file that it was written in: so many levels of children
  // above the scene object that holds it.
  int LevelsToRoot() const { return _levelsToRoot; }
  void SetLevelsToRoot(int levels) { _levelsToRoot = levels; }

  Bytes Pack() const;
  // Throws FormatError for anything that Pack did not write; takes no more memory than a small multiple of the data.
  static Node Unpack(ByteView data);
  static constexpr int MaxDepth = 100;

  friend bool operator==(const Node& a, const Node& b);  // places do not count

 private:
  std::variant<std::monostate, bool, int64_t, double, std::string, List, Map> _held;
  const std::string* _file = nullptr;  // lives as long as the program
  int _line = 0, _levelsToRoot = 0;
};

struct Node::Entry {
  std::string Key;
  Node Value;
  int Line = 0;  // of the key
  friend bool operator==(const Entry& a, const Entry& b) { return a.Key == b.Key && a.Value == b.Value; }
};
