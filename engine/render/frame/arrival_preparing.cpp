// What a load brings is drawn once, out of sight, while the loading screen is still up: the first use of each
// combination of program and draw state takes as long as three frames.
#include <map>
#include <set>

#include "assets/arrival.h"
#include "loop/session.h"
#include "render/renderer.h"
#include "render/screen.h"
#include "scene/object_tree.h"

namespace {
// Those that no renderer wears yet: a lamp's other shade, the glow of a touched thing.
std::vector<Handle<Material>> SpareMaterials(const Arrival& arrival) {
  std::set<const Material*> worn;
  for (const Ref<SceneObject>& root : arrival.Roots)
    for (const Ref<Renderer>& renderer : root->GetAllBelow<Renderer>(Inactive::Include))
      for (const Handle<Material>& material : renderer->Materials()) worn.insert(material.Get());
  std::vector<Handle<Material>> spare;
  for (const Handle<Asset>& held : arrival.Held)
    if (Handle<Material> material = held.As<Material>(); material && !worn.count(material.Get()))
      spare.push_back(std::move(material));
  return spare;
}

void PrepareOnTriangle(std::vector<Handle<Material>> materials) {
  const Handle<Mesh> triangle = MakeAsset<Mesh>("Triangle");
  triangle->SetVertices({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
  triangle->SetIndices(0, {0, 1, 2});
  const std::unique_ptr<SceneObject> sample = ObjectTree::Make("Sample");
  MeshRenderer& renderer = sample->AddComponent<MeshRenderer>();
  renderer.SetMesh(triangle);
  renderer.SetMaterials(std::move(materials));
  Drawing::Prepare(*sample);
}

// Pictures come at any time, such as the dishes on a slate. The driver tells sizes like theirs from powers of two.
void PrepareSprite() {
  const std::unique_ptr<SceneObject> sample = ObjectTree::Make("Sample");
  sample->AddComponent<SpriteRenderer>().SetPicture(Sprite::Make(Texture::Make(5, 5, true)));
  Drawing::Prepare(*sample);
}

struct Preparer : Object {
  Preparer() { Arrival::Told.Add(this, &Preparer::OnArrived); }

  // A hundred apples are ready with the first one.
  bool BringsMaterials(SceneObject& root) {
    bool isAnyNew = false;
    for (const Ref<Renderer>& renderer : root.GetAllBelow<Renderer>(Inactive::Include))
      for (const Handle<Material>& material : renderer->Materials())
        if (material) isAnyNew |= _known.try_emplace(material->InstanceId(), *material).second;
    return isAnyNew;
  }

  void OnArrived(const Arrival& arrival) {
    if (!Screen::IsDrawn) return;
    std::erase_if(_known, [](const auto& one) { return !one.second; });
    bool isAnyNew = false;
    for (const Ref<SceneObject>& root : arrival.Roots)
      if (BringsMaterials(*root)) {
        Drawing::Prepare(*root);
        isAnyNew = true;
      }
    if (isAnyNew) PrepareSprite();
    if (auto spare = SpareMaterials(arrival); !spare.empty()) PrepareOnTriangle(std::move(spare));
  }

 private:
  std::map<int32_t, Ref<Material>> _known;  // those that are still loaded
};

std::unique_ptr<Preparer> s_preparer;
const EnginePart s_arrivalPreparingPart(
    PartOrder::Arrivals, [] { s_preparer = std::make_unique<Preparer>(); }, [] { s_preparer.reset(); });
}  // namespace
