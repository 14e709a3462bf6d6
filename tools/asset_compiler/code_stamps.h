#pragma once
// CodeStamps: the compiler's version, read from the program's sources, so that nobody has to remember to raise a
// number. Each result goes by those sources alone that had a part in it.
#include <map>
#include <string>
#include <string_view>

struct CodeStamps {
  using ByName = std::map<std::string, std::string, std::less<>>;

  std::string Packers;   // what makes the bytes of pictures, meshes and sounds
  std::string Language;  // what reads and checks all texts
  std::string Rooms;     // what spawns and saves the things of a room
  ByName Kinds;          // by path: each source of kinds, with the project's files that it includes
  ByName Types;          // by full name: the sources that describe a type and its bases
  ByName Hooks;          // the same, but only those of them that have authoring hooks

  static CodeStamps Of(const std::string& project);
  std::string OfKind(std::string_view path) const;  // as the compiler has named it; empty if it is none of these
  std::string OfType(std::string_view fullName) const;
};
