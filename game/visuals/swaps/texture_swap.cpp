/*
 * Shows a texture through a private copy of the renderer's first material, either once its
 * reference is loaded or at once from a handle. Both ways end in Show().
 */
#include "game/visuals/swaps/texture_swap.h"

#include "object/type.h"

TYPE(TextureSwap, "Vantor.Game.Visuals.TextureSwap") {
  type.Base<Component>();
  type.Field("Renderer", &TextureSwap::_renderer);
  type.Field("TexturePropertyID", &TextureSwap::_texturePropertyID);
  type.Field("Textures", &TextureSwap::_textures);
  type.Event("TextureLoaded", &TextureSwap::_textureLoaded);
  type.Method("SetTexture", &TextureSwap::SetTextureIndex);
  type.Method("ResetTexture", &TextureSwap::ResetTexture);
}

void TextureSwap::SetTextureIndex(int32_t index) {
  if (index >= 0 && size_t(index) < _textures.size()) SetTexture(_textures[size_t(index)]);
}

void TextureSwap::SetTexture(const AssetRef<Texture>& texture) {
  _loaded.Load(*this, texture, [this](const Handle<Texture>& loaded) {
    Show(loaded);
    // Raised after the texture is shown, and only for one that came by reference.
    _textureLoaded(this);
  });
}

void TextureSwap::SetTexture(const Handle<Texture>& texture) {
  // Also drops a load still under way, so that it cannot replace this texture later.
  _loaded.Release();
  Show(texture);
}

void TextureSwap::Show(const Handle<Texture>& texture) {
  if (_renderer) _copies.GiveTo(*_renderer).Set(_texturePropertyID, texture);
}

void TextureSwap::ResetTexture() {
  if (_renderer) _copies.TakeFrom(*_renderer);
  _loaded.Release();
}
