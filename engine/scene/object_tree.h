#pragma once
// How loaders and copies make objects: whole trees are built and filled in no scene, where nothing wakes, then planted.
//
//   std::unique_ptr<SceneObject> root = ObjectTree::Make("Mug");
//   SceneObject& steam = SceneObject::Create("Steam", root);          // children and components as everywhere
//   Component& collider = root->AddComponent(ComponentClass::Of(type));
//   ... fill the fields ...
//   ObjectTree::Plant(scene, std::move(root));                        // wakes, if it is switched on
#include <memory>
#include <string>
#include <vector>

#include "scene/component.h"
#include "scene/copy.h"
#include "scene/scenes.h"

struct ObjectTree {
  static std::unique_ptr<SceneObject> Make(std::string name);
  static SceneObject& Plant(std::unique_ptr<SceneObject> root, const Placement& placement = {});
  static void Plant(Scene scene, std::vector<std::unique_ptr<SceneObject>> roots);  // all stand before the first wakes

  // Scenes that are loaded from data.
  static Scene Open(std::string name, int buildIndex);  // not loaded yet
  static void Finish(Scene scene);                      // now it is: Scenes::Loaded
  static void Close(Scene scene);                       // destroys its objects at once; meant for a destruction step

  // The components of one object, in authored order.
  template <class F>
  static void ForEachComponent(const SceneObject& object, F&& visit) {
    for (Component* component = object._components.get(); component; component = component->_next.get())
      visit(*component);
  }
  static bool IsInScene(const SceneObject& object);

 private:
  friend class SceneObject;
  friend struct ObjectLife;
  friend void Scenes::MoveTo(Scene scene, SceneObject& root);
  friend SceneObject& Copy(const SceneObject& source, const Placement& placement);
  struct Twins;
  static std::unique_ptr<SceneObject> MakeTwin(const SceneObject& source, Twins& twins);
  static std::vector<std::unique_ptr<SceneObject>>* Siblings(const SceneObject& object);  // itself too; null: loose
  static std::unique_ptr<SceneObject> Take(SceneObject& object);
  static void Join(std::unique_ptr<SceneObject> object, SceneObject* parent, SceneData* scene);
};
