/*
 * Gives the renderers below a root shared clipping materials, and keeps each one's picture, colour
 * and edges in its property block.
 */
#include "game/touch/widgets/clipping.h"

#include "render/renderer.h"
#include "text/world_text.h"

void Clipping::Apply(const SceneObject& root, ListAxis axis, float begin, float end) {
  // The first call settles the axis of the materials, so one instance must keep to one axis.
  if (!_pictures) {
    _pictures = Material::Make(axis.IsVertical ? "clip_vertical" : "clip_horizontal");
    _letters = Material::Make(axis.IsVertical ? "clip_text_vertical" : "clip_text_horizontal");
  }
  const float way = axis.IsVertical ? -1 : 1;
  for (const Ref<Renderer>& renderer : root.GetAllBelow<Renderer>(Inactive::Include)) {
    const Handle<Material>& clipped = renderer.As<WorldText>() ? _letters : _pictures;
    PropertyBlock block = renderer->Block().value_or(PropertyBlock());
    // From the second call on the first material is already the clipping one, and the block keeps
    // the values copied before.
    if (!renderer->Materials().empty() && renderer->Materials()[0] != clipped && renderer->Materials()[0])
      for (const char* property : {"_MainTex", "_Color"})
        if (const ShaderValue* value = renderer->Materials()[0]->Values().Find(property)) block.Set(property, *value);
    // A vertical axis grows downwards, so an edge at 3 becomes world y -3.
    block.Set("_PositionTop", begin * way);
    block.Set("_PositionBottom", end * way);
    renderer->SetMaterials({clipped});
    renderer->SetBlock(std::move(block));
  }
}
