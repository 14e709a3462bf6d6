#pragma once
// ObjectBuilder makes scene objects from nodes that have everything inherited merged into them.
//
//   std::unique_ptr<SceneObject> mug = builder.Build(node, "mug");    // stands in no scene, nothing has woken
//
// All objects and components are made first, then fields are filled, then events wired, then AfterLoad called: in each
// of these steps in the order of the file.
//
// Paths lead from the object that holds them by the keys of children ("Steam", "../Lid"), to a component by its key
// ("../Lid/BoxCollider:lid"), from the root of the file with a leading "/". "." is the object itself. A path to an
// object finds the first component there that is of the wanted type.
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "authored/field_reader.h"
#include "scene/scene_object.h"

class ObjectBuilder : public FieldReader {
 public:
  using FieldReader::FieldReader;

  std::unique_ptr<SceneObject> Build(const Node& object, std::string_view name) { return Build(object, name, false); }
  std::vector<std::unique_ptr<SceneObject>> BuildScene(const Node& scene) { return BuildScene(scene, false); }

  // The asset compiler's way: also runs the authoring hooks, and writes into the node what they have changed.
  std::unique_ptr<SceneObject> BuildAuthored(Node& object, std::string_view name) { return Build(object, name, true); }
  std::vector<std::unique_ptr<SceneObject>> BuildSceneAuthored(Node& scene) { return BuildScene(scene, true); }

 protected:
  Object* FindObject(const Node& path, const ReferenceKind& wanted) override;
  Object* FindCalled(const Node& call, std::string_view path) override;

 private:
  // What was made from one node.
  struct Made {
    struct Part {
      const Node::Entry* Source;
      Component* Object;
    };
    std::string_view Key;
    const Node* Source = nullptr;
    const Made* Parent = nullptr;
    SceneObject* Object = nullptr;  // null: all roots of a scene
    std::vector<Part> Parts;
    std::vector<std::unique_ptr<Made>> Children;

    template <class F>
    void ForEach(F&& visit) const {
      visit(*this);
      for (const auto& child : Children) child->ForEach(visit);
    }
    int Depth() const { return Parent ? Parent->Depth() + 1 : 0; }
    std::string Path() const { return Parent ? Parent->Path() + "/" + std::string(Key) : ""; }
  };
  using Roots = std::vector<std::unique_ptr<SceneObject>>;
  std::unique_ptr<SceneObject> Build(const Node& object, std::string_view name, bool isAuthored);
  Roots BuildScene(const Node& scene, bool isAuthored);
  void MakeContent(Made& made);
  void AddComponents(const Node& components, Made& made);
  void Complete(const Made& top, bool isAuthored);
  void Wire(const Node& call, const Made& made);
  void Author(const Made& top);

  // By its key; the object itself answers to "SceneObject".
  static Object* FindPart(const Made& made, std::string_view key);
  const Made* Walk(std::string_view path, int levelsToRoot) const;

  const Made* _current = nullptr;  // whose fields are being read
};
