#pragma once
// What initializers do again and again.
#include <string_view>
#include <vector>

#include "assets/assets.h"
#include "assets/template.h"

namespace InitializerUtility {
// A copy of one's own of a packaged asset; empty if there is none of that type there.
template <class T>
Handle<T> CreateResourceInstance(std::string_view path) {
  const Handle<T> resource = path.empty() ? Handle<T>() : Packaged::Find<T>(path);
  return resource ? CopyAsset(*resource) : Handle<T>();
}

std::vector<Ref<SceneObject>> Instantiate(const std::vector<Handle<Template>>& targets);  // leaves out empty ones
void KeepAcrossSceneLoads(const std::vector<Ref<SceneObject>>& targets);
}  // namespace InitializerUtility
