/*
 * Turns picture files into textures and textures into files, with the slow work in the background.
 * A load decodes and builds mips on a worker, then posts the result back, where the texture is
 * made and the promise fulfilled. Failure travels as an empty list of mips, which MakeTexture logs
 * and answers with an empty handle. Encoding runs in the background as well, but WriteFile does
 * everything within the call.
 */
#include "game/core/scene/pictures.h"

#include <algorithm>

#include "data/files.h"
#include "loop/tasks.h"
#include "object/everybody.h"
#include "object/log.h"
#include "render/mips.h"

namespace {
std::vector<Picture> Decode(ByteView file) {
  std::optional<Picture> picture = DecodePicture(file);
  // The longer side decides: 4096 still passes, 4097 does not.
  if (!picture || std::max(picture->Width, picture->Height) > Pictures::Largest) return {};
  return MipChain(std::move(*picture));
}

Handle<Texture> MakeTexture(std::vector<Picture> mips, const std::string& name, bool isMask) {
  if (mips.empty()) {
    Log::Error(name + " is damaged, too large, or no picture");
    return {};
  }
  Handle<Texture> texture = MakeAsset<Texture>(name);
  texture->WrapMode = Wrap::Clamp;
  texture->SetMask(isMask);
  texture->SetPictures(std::move(mips), false);
  return texture;
}

// What a load carries from thread to thread. It is copied into each step, and the copies fulfil
// the same promise.
struct Loading {
  std::string Name;
  bool IsMask;
  Promise<Handle<Texture>> Done;

  Loading(std::string name, bool isMask) : Name(std::move(name)), IsMask(isMask) {
    Done.WhenWaited([] { throw InvalidOperationError("A picture cannot be waited for inside a call"); });
  }
  void Begin(Bytes file) const {
    // Captures a copy of itself, because the caller's Loading is gone by the time the worker runs.
    RunInBackground([loading = *this, file = std::move(file)] {
      // Decode stands in the capture list, so it runs here on the worker; inside the posted body
      // it would hold up whoever runs that.
      Post([loading, mips = Decode(file)]() mutable {
        loading.Done.Succeed(MakeTexture(std::move(mips), loading.Name, loading.IsMask));
      });
    });
  }
};
}  // namespace

Request<Handle<Texture>> Pictures::Load(Bytes file, const std::string& name, bool isMask) {
  const Loading loading(name, isMask);
  const Request<Handle<Texture>> load = loading.Done.Get();
  loading.Begin(std::move(file));
  return load;
}

Request<Handle<Texture>> Pictures::Load(const Request<std::optional<Bytes>>& file, const std::string& name,
                                        bool isMask) {
  const Loading loading(name, isMask);
  file.Completed().Add(&Everybody(), [loading](const Request<>& read) {
    const std::optional<Bytes>& data = read.As<std::optional<Bytes>>().Result();
    // A failed read goes on with empty bytes, so it ends as a damaged picture does, with a log
    // entry. No data and no error means no file, which gives an empty texture quietly.
    if (data || read.Error()) return loading.Begin(data.value_or(Bytes()));
    loading.Done.Succeed({});
  });
  return loading.Done.Get();
}

// The pixels are taken before the background work starts, so later changes to the texture do not
// reach the file.
Request<Bytes> Pictures::Encode(const Texture& texture) { return Encode(texture.Pixels()); }

Request<Bytes> Pictures::Encode(Picture picture) {
  return RunInBackground([picture = std::move(picture)] { return EncodePicture(picture, PictureFormat::Png); });
}

void Pictures::WriteFile(const Texture& texture, const std::string& path,
                         const std::function<std::optional<Bytes>(const Texture&)>& encoder) {
  if (!encoder) throw NullArgumentError("encoder");
  // When the encoder gives nothing, a file already at the path stays as it was.
  if (const std::optional<Bytes> file = encoder(texture)) Files::Write(path, *file);
}
