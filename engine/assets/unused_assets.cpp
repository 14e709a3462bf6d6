/*
 * Finds loaded assets that are held only by Packaged or by each other. It takes each asset's
 * holder count, subtracts the handles that catalogue assets hold among themselves, and treats what
 * still has a holder as used, along with all that can be reached from there. Handles are found
 * through type descriptions, down into the parts of a field and, for templates, through the whole
 * object tree.
 */
#include "assets/unused_assets.h"

#include <unordered_map>
#include <vector>

#include "assets/catalogue.h"
#include "assets/template.h"
#include "object/type_info.h"
#include "scene/object_tree.h"

namespace {
using Visit = std::function<void(Asset& held)>;

// Goes down through nested parts until it meets a reference; empty ones and those to other objects
// than assets are passed over.
void VisitHeld(void* value, const FieldKind& kind, const Visit& visit) {
  if (const auto* reference = kind.As<ReferenceKind>()) {
    if (Object* target = reference->IsAsset ? reference->Get(value) : nullptr) visit(dynamic_cast<Asset&>(*target));
    return;
  }
  kind.ForEachPart(value, [&](void* part, const FieldKind& inner) { VisitHeld(part, inner, visit); });
}

void VisitFields(const Object& object, const Visit& visit) {
  // The cast yields the start of the complete object, which fits the fields of its dynamic type.
  for (const FieldInfo& field : Types::Of(object).Fields())
    field.Look(dynamic_cast<const void*>(&object),
               [&](const void* value) { VisitHeld(const_cast<void*>(value), *field.Kind, visit); });
}

void VisitTree(const SceneObject& object, const Visit& visit) {
  ObjectTree::ForEachComponent(object, [&](const Component& component) { VisitFields(component, visit); });
  for (int i = 0; i < object.ChildCount(); ++i) VisitTree(object.Child(i), visit);
}

void ForEachHeld(const Asset& asset, const Visit& visit) {
  VisitFields(asset, visit);
  if (const auto* made = dynamic_cast<const Template*>(&asset)) VisitTree(made->Root(), visit);
}

void DropHandles(void* value, const FieldKind& kind) {
  if (const auto* reference = kind.As<ReferenceKind>()) {
    if (reference->IsAsset) reference->Set(value, nullptr);
    return;
  }
  kind.ForEachPart(value, &DropHandles);
}
}  // namespace

std::vector<Handle<Asset>> UnusedAssets::Find(const std::unordered_set<const Asset*>& kept) {
  const Catalogue* catalogue = Catalogue::Get();
  if (!catalogue) return {};
  std::unordered_map<Asset*, int> others;  // holders that are neither Packaged nor assets of the catalogue
  for (const StoredAsset* stored : catalogue->FindAll("", WantedAsset::Of<Asset>()))
    if (Asset* asset = stored->Loaded.Get()) others[asset] = AssetLife::HolderCount(*asset) - int(kept.count(asset));
  // Say a scene and B hold A, and A alone holds B: A has 2 - 1 = 1 left, B has 1 - 1 = 0. A is
  // used, and the walk below then rescues B.
  for (const auto& [asset, count] : others)
    ForEachHeld(*asset, [&](Asset& held) {
      if (const auto known = others.find(&held); known != others.end()) --known->second;
    });

  std::vector<Asset*> used;
  for (const auto& [asset, count] : others)
    if (count > 0) used.push_back(asset);
  // The list grows during the walk, hence the index. Setting the count to 1 marks an asset as
  // reached, so it is appended once even within a circle.
  for (size_t i = 0; i < used.size(); ++i)
    ForEachHeld(*used[i], [&](Asset& held) {
      const auto known = others.find(&held);
      if (known == others.end() || known->second > 0) return;
      known->second = 1;
      used.push_back(&held);
    });

  std::vector<Handle<Asset>> unused;
  for (const auto& [asset, count] : others)
    if (count <= 0) unused.emplace_back(asset);
  return unused;
}

void UnusedAssets::Free(const std::vector<Handle<Asset>>& unused) {
  for (const Handle<Asset>& asset : unused) {
    if (!asset) continue;  // another one's farewell has freed it
    Asset& going = *asset;
    AssetLife::Unload(going);
    // Emptying its handles breaks circles, whose members would otherwise hold each other forever.
    for (const FieldInfo& field : Types::Of(going).Fields())
      field.Edit(dynamic_cast<void*>(&going), [&](void* value) { DropHandles(value, *field.Kind); });
  }
}
