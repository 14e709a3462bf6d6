#pragma once
// For tests: an object as data writes it.
//
//   SceneObject& lamp = PutObject("Lamp", R"({ "components": { "StateToggle": {} }, "children": { "Bulb": {} } })");
//   EXPECT_THAT(MistakesIn("Lamp", "{ ... }"), ElementsAre(HasSubstr("there is none to toggle")));
//
// It stands in the open scene, and has woken. References to assets are empty.
#include "authored/node_text.h"
#include "authored/object_builder.h"
#include "scene/object_tree.h"

class TestObjectBuilder : public ObjectBuilder {
 public:
  std::vector<std::string> Found;  // mistakes, those of authoring hooks included
  std::unique_ptr<SceneObject> Make(std::string_view name, std::string_view text) {
    Mistakes mistakes;
    std::optional<Node> node = ParseAuthored(text, name, mistakes);
    Found = mistakes.Lines();
    return node ? BuildAuthored(*node, name) : nullptr;
  }

 protected:
  void Mistake(const Node&, std::string text) override { Found.push_back(std::move(text)); }
  Object* FindAsset(const Node&, const ReferenceKind&) override { return nullptr; }
  std::string AssetKey(const Node& path, const AssetReferenceKind&) override { return std::string(path.Text()); }
};

inline std::vector<std::string> MistakesIn(std::string_view name, std::string_view text) {
  TestObjectBuilder builder;
  builder.Make(name, text);
  return builder.Found;
}

inline SceneObject& PutObject(std::string_view name, std::string_view text, const Placement& placement = {}) {
  TestObjectBuilder builder;
  std::unique_ptr<SceneObject> object = builder.Make(name, text);
  if (!builder.Found.empty()) throw FormatError(builder.Found[0]);
  return ObjectTree::Plant(std::move(object), placement);
}
