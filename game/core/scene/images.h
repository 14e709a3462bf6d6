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
// What the camera sees now, on a target of the device.
Handle<RenderTexture> Render(Camera& camera, int width, int height, const Capture& capture = {});
// The same as an ordinary texture. Without a camera it is the destination as it was.
Handle<Texture> RenderToTexture(Ref<Camera> cameraToRender, int textureWidth, int textureHeight,
                                const Capture& capture = {});
}  // namespace ImageManager

// What was drawn there, as an ordinary texture: with 4 channels, or its red one alone. Linear: what was drawn is
// amounts of light, which become the colours that pictures hold.
Handle<Texture> ToTexture2D(const RenderTexture& target, int channels = 4, bool mipChain = true, bool linear = false);
void Clear(RenderTexture& target, std::optional<Color> color = Color{0, 0, 0, 0}, std::optional<float> depth = 1.0f);
// The whole texture, held in its middle, a hundred pixels to the metre.
Handle<Sprite> ToSprite(Handle<Texture> texture);
