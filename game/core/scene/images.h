#pragma once
// Pictures that the game takes and shows. Files of them: pictures.h.
//
//   Handle<Texture> icon = ImageManager::RenderToTexture(camera, 256, 256, {.ClearColourBuffer = true});
#include "render/camera.h"
#include "render/texture.h"

namespace ImageManager {
struct Capture {
  Handle<Texture> Destination;     // taken if there is one; it keeps its size
  Handle<RenderTexture> Target;    // where the camera draws, and goes on drawing; else a passing one
  int DepthBits = 24;              // of the passing one
  bool ClearColourBuffer = false;  // to clear black, whatever the camera clears
  bool RespectAspect = false;      // the camera keeps the picture's aspect afterwards
};
// One picture of what the camera sees now. Without a camera it is the destination as it was.
Handle<Texture> RenderToTexture(Ref<Camera> cameraToRender, int textureWidth, int textureHeight,
                                const Capture& capture = {});
}  // namespace ImageManager

// What was drawn there, as an ordinary texture: with 4 channels, or its red one alone.
Handle<Texture> ToTexture2D(const RenderTexture& target, int channels = 4, bool mipChain = true);
void Clear(RenderTexture& target, std::optional<Color> color = Color{0, 0, 0, 0}, std::optional<float> depth = 1.0f);
// The whole texture, held in its middle, a hundred pixels to the metre.
Handle<Sprite> ToSprite(Handle<Texture> texture);
