#include "scene/scenes.h"

#include <algorithm>
#include <random>

#include "loop/session.h"
#include "object/type.h"
#include "scene/object_life.h"
#include "scene/object_tree.h"
#include "scene/scene_data.h"

TYPE(SceneMode, "Vantor.Engine.SceneMode") {
  type.Member("Replace", SceneMode::Replace);
  type.Member("Add", SceneMode::Add);
}

namespace {
std::vector<std::unique_ptr<SceneData>> s_scenes;  // the first holds what is kept across loads
SceneData* s_active = nullptr;

// Saved ids of earlier runs must never be met again, so a run begins anywhere and never at the same place.
int32_t NewId() {
  static uint32_t s_last = std::random_device()();
  do s_last = (s_last + 1) & 0x7fffffff;
  while (s_last == 0);
  return int32_t(s_last);
}

SceneData& Add(std::string name, int buildIndex, bool isLoaded) {
  return *s_scenes.emplace_back(new SceneData{std::move(name), NewId(), buildIndex, isLoaded, {}});
}
SceneData& Kept() { return *s_scenes.front(); }

void Begin() {
  Add("Kept", -1, true);
  s_active = &Add("", -1, true);
}

void End() {
  Scenes::Loaded.Clear();
  Scenes::ActiveChanged.Clear();
  s_active = nullptr;
  for (const auto& scene : s_scenes)
    for (const auto& root : scene->Roots) ObjectLife::Retire(*root);  // destructors find nobody alive
  const auto gone = std::exchange(s_scenes, {});                      // whoever asks meanwhile finds no scene
}
const EnginePart s_scenesPart(PartOrder::Scenes, &Begin, &End);
}  // namespace

SceneData* SceneData::Find(Scene scene) {
  const auto found = std::find_if(s_scenes.begin(), s_scenes.end(), [&](auto& one) { return one->Id == scene.Id(); });
  return found == s_scenes.end() ? nullptr : found->get();
}

SceneData& SceneData::Active() {
  if (!s_active) throw InvalidOperationError("Objects need a session");
  return *s_active;
}

Scene::operator bool() const { return SceneData::Find(*this); }

bool Scene::IsLoaded() const {
  const SceneData* data = SceneData::Find(*this);
  return data && data->IsLoaded;
}

std::string Scene::Name() const {
  const SceneData* data = SceneData::Find(*this);
  return data ? data->Name : "";
}

int Scene::BuildIndex() const {
  const SceneData* data = SceneData::Find(*this);
  return data ? data->BuildIndex : -1;
}

std::vector<Ref<SceneObject>> Scene::Roots() const {
  const SceneData* data = SceneData::Find(*this);
  if (!data) return {};
  return {data->Roots.begin(), data->Roots.end()};
}

namespace Scenes {
Event<Scene> Loaded;
Event<Scene> ActiveChanged;

Scene Active() { return SceneData::Active().Value(); }

void SetActive(Scene scene) {
  SceneData* data = SceneData::Find(scene);
  if (!data || data == &Kept()) throw ArgumentError("scene", "It cannot be the active one");
  if (data == s_active) return;
  s_active = data;
  ActiveChanged(scene);
}

Scene Create(std::string name) { return Add(std::move(name), -1, true).Value(); }

std::vector<Scene> All() {
  std::vector<Scene> all;
  for (size_t i = 1; i < s_scenes.size(); ++i) all.push_back(s_scenes[i]->Value());
  return all;
}

void MoveTo(Scene scene, SceneObject& root) {
  SceneData* data = SceneData::Find(scene);
  if (!data) throw ArgumentError("scene", "It is not open");
  if (root.Parent() || !root.GetScene()) throw ArgumentError("root", root.Name() + " is no root of a scene");
  if (root.GetScene() == scene) return;
  ObjectTree::Join(ObjectTree::Take(root), nullptr, data);
}

void KeepAcrossLoads(SceneObject& root) { MoveTo(Kept().Value(), root); }

std::vector<Ref<SceneObject>> Roots() {
  std::vector<Ref<SceneObject>> roots;
  for (const auto& scene : s_scenes) roots.insert(roots.end(), scene->Roots.begin(), scene->Roots.end());
  return roots;
}

namespace {
Ref<SceneObject> FindActiveBelow(SceneObject& object, std::string_view name) {
  if (!object.IsActive()) return {};
  if (object.Name() == name) return object;
  for (int i = 0; i < object.ChildCount(); ++i)
    if (auto found = FindActiveBelow(object.Child(i), name)) return found;
  return {};
}
}  // namespace

Ref<SceneObject> FindActive(std::string_view name) {
  for (const Ref<SceneObject>& root : Roots())
    if (auto found = FindActiveBelow(*root, name)) return found;
  return {};
}
}  // namespace Scenes

Scene ObjectTree::Open(std::string name, int buildIndex) { return Add(std::move(name), buildIndex, false).Value(); }

void ObjectTree::Finish(Scene scene) {
  SceneData* data = SceneData::Find(scene);
  if (!data) return;
  data->IsLoaded = true;
  Scenes::Loaded(scene);
}

void ObjectTree::Close(Scene scene) {
  SceneData* closed = SceneData::Find(scene);
  if (!closed || closed == &Kept()) return;
  for (int round = 0; round < 3 && !closed->Roots.empty(); ++round) {  // some make others when they are destroyed
    std::vector<SceneObject*> roots;
    for (const auto& root : closed->Roots) roots.push_back(root.get());
    ObjectLife::Destroy(roots);
  }
  std::erase_if(s_scenes, [&](auto& one) { return one.get() == closed; });
  if (closed != s_active) return;
  s_active = s_scenes.size() > 1 ? s_scenes.back().get() : &Add("", -1, true);
  Scenes::ActiveChanged(Scenes::Active());
}
