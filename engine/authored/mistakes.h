#pragma once
// Mistakes in authored files: all of them, each with its file and line.
//
//   props/mug.template.json:12: MeshRenderer.Mesh: expected a Mesh, "props/mug/mug" is a Texture
#include <set>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

class Node;

class Mistakes {
 public:
  void Add(std::string_view file, int line, std::string text) { _all.emplace(file, line, std::move(text)); }
  void Add(const Node& where, std::string text);
  void Add(const Mistakes& others) { _all.insert(others._all.begin(), others._all.end()); }

  bool IsEmpty() const { return _all.empty(); }
  bool Concern(const std::string& file) const {
    const auto first = _all.lower_bound({file, 0, {}});
    return first != _all.end() && std::get<0>(*first) == file;
  }
  std::vector<std::string> Lines() const;  // by file and line; one that was met twice stands once

 private:
  std::set<std::tuple<std::string, int, std::string>> _all;
};
