#include "game/visuals/outlines/outline_effect.h"

#include <algorithm>

#include "authored/authoring.h"
#include "game/core/services/game_event_dispatcher.h"
#include "object/type.h"
#include "render/particles/particles.h"

TYPE(OutlineEffect, "Vantor.Game.Outlines.Behaviours.OutlineEffect") {
  type.Base<Component>();
  type.Field("Renderers", &OutlineEffect::_renderers);
  type.Authoring(&OutlineEffect::Author);
}

void OutlineEffect::Author(Authoring& authoring) {
  std::vector<Ref<Renderer>> solid = GetAllBelow<Renderer>();
  std::erase_if(solid, [](const Ref<Renderer>& renderer) { return bool(renderer.As<ParticleSystem>()); });
  authoring.Default(_renderers, std::move(solid));
}

void OutlineEffect::OnEnabled() { GameEventDispatcher::DispatchEvent(OutlineGameEvent{OutlineGameEvent::Added, this}); }
void OutlineEffect::OnDisabled() {
  GameEventDispatcher::DispatchEvent(OutlineGameEvent{OutlineGameEvent::Removed, this});
}

// Whoever draws the rim drops the old list and takes the new one.
template <class F>
void OutlineEffect::Change(F change) {
  const bool isShown = IsActiveAndEnabled();
  if (isShown) OutlineEffect::OnDisabled();
  change();
  if (isShown) OutlineEffect::OnEnabled();
}

void OutlineEffect::AddRenderers(const std::vector<Ref<Renderer>>& renderers) {
  Change([&] { std::ranges::copy_if(renderers, std::back_inserter(_renderers), &Ref<Renderer>::operator bool); });
}

void OutlineEffect::RemoveRenderers(const std::vector<Ref<Renderer>>& renderers) {
  Change([&] {
    std::erase_if(_renderers,
                  [&](const auto& known) { return std::ranges::find(renderers, known) != renderers.end(); });
  });
}

void OutlineEffect::Add(Renderer& renderer, const Handle<Material>& material) {
  if (!material) throw NullArgumentError("material");
  std::vector<Handle<Material>> materials = renderer.Materials();
  materials.push_back(material);
  renderer.SetMaterials(std::move(materials));
}

void OutlineEffect::Add(const std::vector<Ref<Renderer>>& renderers, const Handle<Material>& material) {
  for (const Ref<Renderer>& renderer : renderers)
    if (renderer) Add(*renderer, material);
}

void OutlineEffect::Remove(Renderer& renderer, const Handle<Material>& material) {
  if (!material) throw NullArgumentError("material");
  std::vector<Handle<Material>> materials = renderer.Materials();
  const auto found = std::ranges::find(materials, material);
  if (found == materials.end()) return;
  materials.erase(found);
  renderer.SetMaterials(std::move(materials));
}

void OutlineEffect::Remove(const std::vector<Ref<Renderer>>& renderers, const Handle<Material>& material) {
  for (const Ref<Renderer>& renderer : renderers)
    if (renderer) Remove(*renderer, material);
}
