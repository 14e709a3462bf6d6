#pragma once
// TextureSwap: shows another picture on a part of a thing, such as a screen.
//
//   "TextureSwap": { "Renderer": "Model/Screen", "Textures": ["props/television/fish_1"] }
#include <string>
#include <vector>

#include "game/visuals/swaps/loaded_swap.h"
#include "game/visuals/swaps/material_copies.h"
#include "render/texture.h"
#include "scene/component.h"

class TextureSwap : public Component {
  DESCRIBED;

 public:
  void SetTextureIndex(int32_t index);                // one that there is not changes nothing
  void SetTexture(const AssetRef<Texture>& texture);  // as soon as it is loaded
  void SetTexture(const Handle<Texture>& texture);    // now; the caller keeps it loaded
  void ResetTexture();                                // as authored

 protected:
  void OnDestroyed() override { _loaded.Release(); }

 private:
  void Show(const Handle<Texture>& texture);

  Event<Ref<TextureSwap>> _textureLoaded;
  Ref<Renderer> _renderer;
  std::string _texturePropertyID = "_MainTex";
  std::vector<AssetRef<Texture>> _textures;
  MaterialCopies _copies;
  LoadedSwap<Texture> _loaded;
};
