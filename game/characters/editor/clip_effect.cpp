/*
 * Hides the part of a set of renderers that lies above or below one world height, and draws a fade
 * material over them for the edge. SetRenderers gathers the materials to cut, Cut switches the
 * clipping in them, Set writes a number to them and to the fade material, and ShowFade adds or
 * removes that extra material. Height, direction and fade are also kept in fields, from which
 * OnEnabled applies them.
 */
#include "game/characters/editor/clip_effect.h"

#include <algorithm>

#include "authored/authoring.h"
#include "object/type.h"
#include "render/renderer.h"

TYPE(CharacterEditorClipEffect, "Vantor.VIX.CharacterEditor.CharacterEditorClipEffect") {
  type.Base<Component>();
  type.Field("Height", &CharacterEditorClipEffect::_height);
  type.Field("IsInverted", &CharacterEditorClipEffect::_isInverted);
  type.Field("Renderers", &CharacterEditorClipEffect::_renderers);
  type.Field("FadeMaterial", &CharacterEditorClipEffect::_fadeMaterial);
  type.Authoring(&CharacterEditorClipEffect::Author);
}

void CharacterEditorClipEffect::Author(Authoring& authoring) {
  authoring.Default(_renderers, GetAllBelow<Renderer>(Inactive::Include));
}

void CharacterEditorClipEffect::OnWake() {
  if (!_renderers.empty()) SetRenderers(_renderers);
}

void CharacterEditorClipEffect::OnEnabled() {
  Cut(true);
  ShowFade(true);
}

void CharacterEditorClipEffect::OnDisabled() {
  Cut(false);
  ShowFade(false);
}

void CharacterEditorClipEffect::Set(NameHash property, float value) const {
  for (const Handle<Material>& material : _materials) material->Set(property, value);
  if (_fadeMaterial) _fadeMaterial->Set(property, value);
}

// Off writes 0 as the height but leaves _height alone, so the next Cut(true) returns to the old
// place.
void CharacterEditorClipEffect::Cut(bool isOn) {
  for (const Handle<Material>& material : _materials) material->SetKeyword("_CLIPPING_ON", isOn);
  Set("_ClipHeight", isOn ? _height : 0);
  Set("_ClipReverse", _isInverted);
  Set("_Clipping", isOn);
}

void CharacterEditorClipEffect::ShowFade(bool isShown) {
  if (!_fadeMaterial) return;
  for (const Ref<Renderer>& renderer : _renderers) {
    if (!renderer) continue;
    std::vector<Handle<Material>> materials = renderer->Materials();
    // Goes first in either case, so showing the band twice still leaves one, at the end of the
    // list.
    std::erase(materials, _fadeMaterial);
    if (isShown) materials.push_back(_fadeMaterial);
    renderer->SetMaterials(std::move(materials));
  }
}

void CharacterEditorClipEffect::SetIsInverted(bool isInverted) {
  _isInverted = isInverted;
  Set("_ClipReverse", isInverted);
}

void CharacterEditorClipEffect::SetClipHeight(float height) {
  _height = height;
  Set("_ClipHeight", height);
}

void CharacterEditorClipEffect::SetFadeMaterial(Handle<Material> material) {
  // The old material must leave the renderers while _fadeMaterial still names it; afterwards
  // ShowFade could not find it.
  ShowFade(false);
  _fadeMaterial = std::move(material);
  Set("_ClipHeight", _height);
  Set("_ClipReverse", _isInverted);
  ShowFade(IsActiveAndEnabled());
}

void CharacterEditorClipEffect::SetRenderers(std::vector<Ref<Renderer>> renderers) {
  // Comes before OwnMaterials is read, or a renderer that stays in the list would have its band
  // gathered among the materials to cut.
  ShowFade(false);
  _renderers = std::move(renderers);
  _materials.clear();
  for (const Ref<Renderer>& renderer : _renderers)
    if (renderer)
      std::ranges::copy_if(renderer->OwnMaterials(), std::back_inserter(_materials),
                           [](auto& own) { return bool(own); });
  if (!IsActiveAndEnabled()) return;
  Cut(true);
  ShowFade(true);
}
