/*
 * Draws cameras into render targets and turns what was drawn into ordinary textures and sprites.
 * Reading and clearing work on the one active target, which is global state, so a guard sets it
 * and puts the former one back. RenderToTexture builds on Render and then reads the target;
 * ToTexture2D takes a target's pixels directly.
 */
#include "game/core/scene/images.h"

#include <cmath>
#include <glm/gtc/color_space.hpp>

#include "object/error.h"

namespace {
// Member initialisers run before the constructor's body, so the former target is noted before the
// new one takes its place. The destructor restores it on exceptions too. A copy would restore it a
// second time, at the wrong moment.
class ActiveTarget {
 public:
  explicit ActiveTarget(RenderTexture& target) { RenderTexture::SetActive(target); }
  ~ActiveTarget() { RenderTexture::SetActive(_former); }
  ActiveTarget(const ActiveTarget&) = delete;

 private:
  Ref<RenderTexture> _former = RenderTexture::Active();
};

// From linear light to sRGB, both 0 to 255: 55 becomes 128, while 0 and 255 stay.
uint8_t EncodedLight(uint8_t amount) {
  return uint8_t(std::lround(glm::convertLinearToSRGB(Vec3(float(amount) / 255)).x * 255));
}
}  // namespace

Handle<RenderTexture> ImageManager::Render(Camera& camera, int width, int height, const Capture& capture) {
  const Handle<RenderTexture> target =
      capture.Target ? capture.Target
                     : RenderTexture::Temporary({.Width = width, .Height = height, .DepthBits = capture.DepthBits});
  if (capture.ClearColourBuffer) Clear(*target);
  // The casts matter: whole numbers would make 16 by 9 an aspect of 1.
  if (capture.RespectAspect) camera.SetAspect(float(width) / float(height));
  const Handle<RenderTexture> former = camera.Target();
  camera.SetTarget(target);
  camera.Render();
  // A passing target must not stay on the camera, while a given one does.
  if (!capture.Target) camera.SetTarget(former);
  return target;
}

Handle<Texture> ImageManager::RenderToTexture(Ref<Camera> cameraToRender, int textureWidth, int textureHeight,
                                              const Capture& capture) {
  if (!cameraToRender) return capture.Destination;
  const Handle<RenderTexture> target = Render(*cameraToRender, textureWidth, textureHeight, capture);
  Handle<Texture> picture = capture.Destination ? capture.Destination : Texture::Make(textureWidth, textureHeight);
  const ActiveTarget active(*target);
  RenderTexture::ReadActive(*picture);
  return picture;
}

Handle<Texture> ToTexture2D(const RenderTexture& target, int channels, bool mipChain, bool linear) {
  Picture picture = target.Pixels();
  if (linear) {
    // Each fourth byte is alpha, which is no light and stays linear. This must come before the
    // reduction to one channel, as it counts on four bytes a pixel.
    for (size_t i = 0; i < picture.Pixels.size(); ++i)
      if (i % 4 != 3) picture.Pixels[i] = EncodedLight(picture.Pixels[i]);
  }
  if (channels == 1) {
    const size_t count = picture.Pixels.size() / 4;
    // Works in place because reading is never behind writing: byte 1 takes byte 4, byte 2 takes
    // byte 8.
    for (size_t i = 0; i < count; ++i) picture.Pixels[i] = picture.Pixels[i * 4];
    picture.Pixels.resize(count);
    picture.Channels = 1;
  }
  Handle<Texture> texture = Texture::Make(target.Width(), target.Height(), mipChain);
  texture->SetName(target.Name());
  texture->SetPicture(picture);
  return texture;
}

void Clear(RenderTexture& target, std::optional<Color> color, std::optional<float> depth) {
  const ActiveTarget active(target);
  RenderTexture::Clear(color, depth);
}

Handle<Sprite> ToSprite(Handle<Texture> texture) {
  if (!texture) throw NullArgumentError("self");
  return Sprite::Make(std::move(texture));
}
