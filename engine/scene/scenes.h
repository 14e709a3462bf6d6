#pragma once
// Scenes own the objects of a room. Several can be open; new objects join the active one.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "loop/request.h"
#include "object/event.h"
#include "scene/scene_object.h"

// A small value that names a scene; empty once that is unloaded.
class Scene {
 public:
  Scene() = default;
  explicit operator bool() const;
  bool IsLoaded() const;  // all its objects stand
  std::string Name() const;
  int32_t Id() const { return _id; }  // never the same again, also not in another run of the program
  int BuildIndex() const;             // its place among the program's scenes; -1 if it was made by code
  std::vector<Ref<SceneObject>> Roots() const;
  bool operator==(const Scene&) const = default;

 private:
  friend struct SceneData;
  explicit Scene(int32_t id) : _id(id) {}
  int32_t _id = 0;
};

enum class SceneMode { Replace, Add };  // replacing closes all other scenes, but not what is kept across loads

namespace Scenes {
Scene Active();
void SetActive(Scene scene);
Scene Create(std::string name);
std::vector<Scene> All();  // in the order of loading
void MoveTo(Scene scene, SceneObject& root);
void KeepAcrossLoads(SceneObject& root);  // into a scene that is never unloaded

// Kept objects first, then scene by scene in the order of loading: the newest is last.
Ref<SceneObject> FindActive(std::string_view name);
std::vector<Ref<SceneObject>> Roots();
template <class T>
std::vector<Ref<T>> FindAll(Inactive inactive = Inactive::Skip) {
  std::vector<Ref<T>> found;
  for (const Ref<SceneObject>& root : Roots())
    if (inactive == Inactive::Include || root->IsActiveItself())
      for (Ref<T>& one : root->GetAllBelow<T>(inactive)) found.push_back(std::move(one));
  return found;
}

extern Event<Scene> Loaded, ActiveChanged;

// Authored scenes, by name or by their place in the build. All objects of one appear in the same frame, step 2. The
// one that replaces others becomes the active one.
void LoadNow(std::string_view name, SceneMode mode);  // reads inside the call; the objects stand in the next frame
void LoadNow(int buildIndex, SceneMode mode);
Request<Scene> Load(std::string_view name, SceneMode mode, int priority = 0);  // releasing it unloads the scene
Request<Scene> LoadByKey(std::string_view key, int priority = 0);              // as AssetRef does: added

// Its objects go in this frame's destruction step, and its load is released with it. One that is gone, or going, is a
// request that has nothing to wait for. By name: the oldest that bears it.
Request<> Unload(Scene scene);
Request<> Unload(std::string_view name);
}  // namespace Scenes
