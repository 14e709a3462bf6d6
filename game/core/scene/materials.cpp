/*
 * Changes materials throughout an object's tree, and edits the list of shared materials on a
 * single renderer. The four tree functions hand a test and a change to one recursive walk, which
 * gives a renderer its own materials before changing them. The two list functions work on a copy
 * of the list and set it as a whole.
 */
#include "game/core/scene/materials.h"

#include <algorithm>

namespace {
// Children first.
template <class Test, class Change>
void ChangeMaterials(SceneObject& object, const Test& test, const Change& change) {
  for (int i = 0; i < object.ChildCount(); ++i) ChangeMaterials(object.Child(i), test, change);
  const Ref<Renderer> renderer = object.GetComponent<Renderer>();
  const auto isMeant = [&](const Handle<Material>& material) { return material && test(*material); };
  // Asked of the shared materials first, since OwnMaterials makes copies: a renderer with nothing
  // to change goes on sharing.
  if (!renderer || std::ranges::none_of(renderer->Materials(), isMeant)) return;
  // The own list also holds materials that failed the test, so each is tested again.
  for (const Handle<Material>& material : renderer->OwnMaterials())
    if (isMeant(material)) change(*material);
}
bool HasColor(const Material& material) { return material.Has("_Color"); }
}  // namespace

void ChangeShaderMainColor(SceneObject& object, const Color& color) {
  ChangeMaterials(object, &HasColor, [&](Material& material) { material.Set("_Color", color); });
}
void ChangeShaderMainColorAlpha(SceneObject& object, float alpha) {
  ChangeMaterials(object, &HasColor, [&](Material& material) {
    // Read first, so that red, green and blue survive the change of alpha.
    Color color = material.Get<Color>("_Color");
    color.A = alpha;
    material.Set("_Color", color);
  });
}
void ChangeShaderTextureAt(SceneObject& object, NameHash propertyName, const Handle<Texture>& texture) {
  ChangeMaterials(
      object, [](const Material&) { return true; }, [&](Material& material) { material.Set(propertyName, texture); });
}
void ReplaceShader(SceneObject& object, const Handle<Shader>& oldShader, const Handle<Shader>& newShader) {
  ChangeMaterials(
      object, [&](const Material& material) { return material.GetShader() == oldShader; },
      [&](Material& material) { material.SetShader(newShader); });
}

void AddSharedMaterials(Renderer& renderer, std::span<const Handle<Material>> materials) {
  std::vector<Handle<Material>> all = renderer.Materials();
  if (all.empty()) return;
  // The search covers what was just added: A with B, A, B added becomes A, B.
  for (const Handle<Material>& material : materials)
    if (std::ranges::find(all, material) == all.end()) all.push_back(material);
  renderer.SetMaterials(std::move(all));
}
void RemoveSharedMaterials(Renderer& renderer, std::span<const Handle<Material>> materials) {
  std::vector<Handle<Material>> all = renderer.Materials();
  // Each entry takes away one match: A, B, A without A leaves B, A, and naming A twice would
  // remove both.
  for (const Handle<Material>& material : materials)
    if (const auto found = std::ranges::find(all, material); found != all.end()) all.erase(found);
  // The loop can only shorten the list, so an equal size means that nothing was found and the
  // renderer is left alone.
  if (all.size() != renderer.Materials().size()) renderer.SetMaterials(std::move(all));
}
