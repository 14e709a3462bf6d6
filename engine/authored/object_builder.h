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
  std::unique_ptr<SceneObject> Build(const Node& object, std::string_view name);
  std::vector<std::unique_ptr<SceneObject>> BuildScene(const Node& scene);  // its "objects"

 protected:
  Object* FindObject(const Node& path, const ReferenceKind& wanted) override;
  Object* FindCalled(const Node& call, std::string_view path) override;

 private:
  struct Made;  // what was made from one node
  void MakeContent(Made& made);
  void AddComponents(const Node& components, Made& made);
  void Complete(Made& top);
  void Wire(const Node& call, const Made& made);

  // By its key; the object itself answers to "SceneObject".
  static Object* FindPart(const Made& made, std::string_view key);
  const Made* Walk(std::string_view path, int levelsToRoot) const;

  const Made* _current = nullptr;  // whose fields are being read
};
