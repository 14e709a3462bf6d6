#include "game/core/scene/images.h"

#include "data/files.h"
#include "object/log.h"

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

void ImageManager::SaveTextureToDisk(std::string_view directory, std::string_view filename, const Texture& texture) {
  Files::Write(Files::JoinInside(directory, filename), EncodePicture(texture.Pixels(), PictureFormat::Png));
}

Handle<Texture> ImageManager::LoadTextureFromDisk(std::string_view directory, std::string_view filename) {
  const std::string path = Files::JoinInside(directory, filename);
  const std::optional<Bytes> data = Files::Read(path);
  if (!data) return {};
  const std::optional<Picture> picture = DecodePicture(*data);
  if (!picture) {
    Log::Error(path + " is no picture, or damaged");
    return {};
  }
  Handle<Texture> texture = MakeAsset<Texture>(std::string(filename));
  texture->SetPicture(*picture);
  return texture;
}

void ImageManager::DeleteFileFromDisk(std::string_view directory, std::string_view filename) {
  Files::Delete(Files::JoinInside(directory, filename));
}

void ImageManager::RenameFileFromDisk(std::string_view oldDirectory, std::string_view oldFilename,
                                      std::string_view newDirectory, std::string_view newFilename) {
  const std::string from = Files::JoinInside(oldDirectory, oldFilename);
  const std::string to = Files::JoinInside(newDirectory, newFilename);
  if (!Files::Exists(from)) return;
  if (Files::Exists(to)) throw IoError(to + " is there already");
  Files::Copy(from, to);
  Files::Delete(from);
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
