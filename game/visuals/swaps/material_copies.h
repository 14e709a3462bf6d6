#pragma once
// MaterialCopies: for whoever changes how its renderers look. The materials that they share with others stay as they
// are: each is copied once, however many of these renderers have it.
//
//   _copies.GiveTo(*screen).Set("_MainTex", picture);
//   _copies.TakeFrom(*screen);                            // it looks as authored again
#include <vector>

#include "game/core/scene/instance_cache.h"
#include "render/material.h"
#include "render/renderer.h"

class MaterialCopies {
 public:
  Material& GiveTo(Renderer& renderer) {  // of its first material, which is all that most have
    const std::vector<Handle<Material>>& shown = renderer.Materials();
    if (shown.empty() || !shown[0]) throw InvalidOperationError(renderer.OwnObject().Name() + " has no material");
    const Handle<Material> own = CopyOf(shown[0]);
    if (shown[0] != own) {
      std::vector<Handle<Material>> materials = shown;
      materials[0] = own;
      renderer.SetMaterials(std::move(materials));
    }
    return *own;
  }
  // Of all that `takes` says yes to.
  template <class F>
  void GiveAllTo(Renderer& renderer, F takes) {
    std::vector<Handle<Material>> materials = renderer.Materials();
    for (Handle<Material>& material : materials)
      if (material && takes(*material)) material = CopyOf(material);
    renderer.SetMaterials(std::move(materials));
  }
  void TakeFrom(Renderer& renderer) const {
    std::vector<Handle<Material>> materials = renderer.Materials();
    for (Handle<Material>& material : materials)
      if (const Handle<Material> authored = material ? _copies.GetAsset(material) : nullptr) material = authored;
    renderer.SetMaterials(std::move(materials));
  }
  template <class F>
  void ForEach(F change) const {
    for (const Handle<Material>& own : _copies.Instances()) change(*own);
  }

 private:
  Handle<Material> CopyOf(const Handle<Material>& material) {
    return _copies.GetAsset(material) ? material : _copies.GetInstance(material);
  }
  InstanceCache<Material> _copies;
};
