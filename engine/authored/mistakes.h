#pragma once
// Mistakes in authored files: all of them, each with its file and line.
//
//   props/mug.template.json:12: MeshRenderer.Mesh: expected a Mesh, "props/mug/mug" is a Texture
//
// Warnings are what the game can be played with, but not given to anybody.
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
  void Add(const Mistakes& others) {
    _all.insert(others._all.begin(), others._all.end());
    _warnings.insert(others._warnings.begin(), others._warnings.end());
  }
  void Warn(const Node& where, std::string text);
  void Warn(std::string_view what, std::string text);  // of something that stands in no file

  bool IsEmpty() const { return _all.empty(); }  // whatever the warnings
  bool Concern(const std::string& file) const {
    const auto first = _all.lower_bound({file, 0, {}});
    return first != _all.end() && std::get<0>(*first) == file;
  }
  // By file and line; one that was met twice stands once.
  std::vector<std::string> Lines() const { return Told(_all); }
  std::vector<std::string> Warnings() const { return Told(_warnings); }

 private:
  using Places = std::set<std::tuple<std::string, int, std::string>>;
  static std::vector<std::string> Told(const Places& places);
  Places _all, _warnings;
};
