#pragma once
// Files that build on others: `extends` and merging.
//
//   Extending files(load, mistakes);
//   const Node* mug = files.Find("props/mug/mug.template.json");      // with everything that it inherits
//
// What is inherited comes first, and the own entries merge into it: maps key by key, all else is replaced. null removes
// an inherited entry; for a field it means none. "Solvers+" appends to an inherited list; what has the "name" of an
// inherited item merges into that instead, as a layer of a controller. Wired calls add up; for one event
// { "on": "Anchor.AttachmentAdded", "call": null } drops the inherited ones. Name and id are not inherited.
//
// "parts": ["floors/parts/Trays", ...] cuts a large object apart: the text of each floors/parts/Trays.part.json counts
// as if it stood here, after what is inherited and before the own entries. In it, too, "/" is the root of this file.
//
// Among inherited children a new one says what it is, by "extends" or "components", and bears a name of its own: a
// misspelt one would stand there as an empty object, and change nothing.
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "authored/mistakes.h"
#include "authored/node.h"

class Extending {
 public:
  // Gives the parsed file of that path. None if there is none, or if it cannot be read; then it has told why.
  using Load = std::function<std::optional<Node>(std::string_view path)>;
  Extending(Load load, Mistakes& mistakes) : _load(std::move(load)), _mistakes(mistakes) {}

  // Files ending in .template.json or .scene.json hold scene objects, all others the fields of an asset.
  const Node* Find(std::string_view path);
  // All files that went into it, itself included.
  const std::set<std::string>& SourcesOf(std::string_view path) { return _files.at(std::string(path)).Sources; }

 private:
  struct File {
    bool IsMerging = true;
    std::optional<Node> Whole;
    std::set<std::string> Sources;
  };
  // What `own` extends: without what is not inherited, null if it extends nothing.
  std::optional<Node> Inherited(const Node& own, const std::string& path);
  Node MergeObject(Node merged, const Node& own, const std::string& path);
  Node MergeParts(Node merged, const Node& parts, const std::string& path);
  void CheckNewChild(const Node::Entry& child, const Node& inherited);
  Node MergeWire(const Node* inherited, const Node& own);
  Node MergeFields(const Node* inherited, const Node& own, bool isComponent);
  Node AppendTo(Node::List items, const Node::List& own);
  Node MergeValue(const Node* inherited, const Node& own);

  Load _load;
  Mistakes& _mistakes;
  std::map<std::string, File> _files;
};
