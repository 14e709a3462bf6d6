#include "game/core/scene/images.h"

#include "object/error.h"

namespace {
class ActiveTarget {
 public:
  explicit ActiveTarget(RenderTexture& target) { RenderTexture::SetActive(target); }
  ~ActiveTarget() { RenderTexture::SetActive(_former); }
  ActiveTarget(const ActiveTarget&) = delete;

 private:
  Ref<RenderTexture> _former = RenderTexture::Active();
};
}  // namespace

Handle<Texture> ImageManager::RenderToTexture(Ref<Camera> cameraToRender, int textureWidth, int textureHeight,
                                              const Capture& capture) {
  if (!cameraToRender) return capture.Destination;
  const Handle<RenderTexture> target =
      capture.Target
          ? capture.Target
          : RenderTexture::Temporary({.Width = textureWidth, .Height = textureHeight, .DepthBits = capture.DepthBits});
  if (capture.ClearColourBuffer) Clear(*target);
  if (capture.RespectAspect) cameraToRender->SetAspect(float(textureWidth) / float(textureHeight));
  const Handle<RenderTexture> former = cameraToRender->Target();
  cameraToRender->SetTarget(target);
  cameraToRender->Render();
  if (!capture.Target) cameraToRender->SetTarget(former);

  Handle<Texture> picture = capture.Destination ? capture.Destination : Texture::Make(textureWidth, textureHeight);
  const ActiveTarget active(*target);
  RenderTexture::ReadActive(*picture);
  return picture;
}

Handle<Texture> ToTexture2D(const RenderTexture& target, int channels, bool mipChain) {
  Picture picture = target.Pixels();
  if (channels == 1) {
    const size_t count = picture.Pixels.size() / 4;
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
