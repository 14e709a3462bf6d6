#include <algorithm>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"
#include "render/gl.h"
#include "render/models/texture_store.h"
#include "render/screen.h"
#include "render/texture.h"

namespace {
Ref<RenderTexture> s_active;
uint64_t s_storagesMade = 0;

GLenum FormatOf(PixelFormat format) {
  switch (format) {
    case PixelFormat::R8: return GL_R8;
    case PixelFormat::HalfRgba: return GL_RGBA16F;
    default: return GL_RGBA8;
  }
}
GLenum DepthOf(const TargetInfo& info) { return info.DepthBits > 16 ? GL_DEPTH24_STENCIL8 : GL_DEPTH_COMPONENT16; }
GLenum DepthSlot(const TargetInfo& info) {
  return info.DepthBits > 16 ? GL_DEPTH_STENCIL_ATTACHMENT : GL_DEPTH_ATTACHMENT;
}

GLuint MakeBuffer(GLenum format, int samples, int width, int height) {
  GLuint name;
  glGenRenderbuffers(1, &name);
  glBindRenderbuffer(GL_RENDERBUFFER, name);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, width, height);
  return name;
}

GLuint MakeDepths(GLenum format, int width, int height) {
  GLuint name;
  glGenTextures(1, &name);
  Gl::BindTextureForChange(name);
  glTexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
  for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
  return name;
}

// The bound one, with all that belongs to it.
void CheckTarget(const TargetInfo& info, int depthBits, int samples) {
  Gl::CheckTarget({info.Width, info.Height}, std::string(Types::NameOf(info.Format)) + ", depth " +
                                                 std::to_string(depthBits) + ", samples " + std::to_string(samples));
}
}  // namespace

// The colours that are read are always a plain texture. With several samples, drawing goes to buffers of their own,
// which are resolved into it.
struct RenderTexture::Storage {
  GLuint Colors = 0, Plain = 0;                    // the texture, and its framebuffer
  GLuint SampledColors = 0, Sampled = 0;           // with several samples
  GLuint Depth = 0, Depths = 0;                    // a buffer with several samples, else a texture
  GLuint Borrowing = 0, BorrowedColors = 0;        // with the depth of another
  uint64_t Number = ++s_storagesMade, Lender = 0;  // the device gives its names out again
  int BorrowedSamples = 1;
  Sampling Reading;
  int Width = 0, Height = 0, Samples = 1;
  bool IsDrawn = false, NeedsMips = false, ReadsBorrowed = false;

  size_t Bytes = 0;

  void AttachDepth(GLenum slot) const {  // to the bound framebuffer
    if (Depths) glFramebufferTexture2D(GL_FRAMEBUFFER, slot, GL_TEXTURE_2D, Depths, 0);
    if (Depth) glFramebufferRenderbuffer(GL_FRAMEBUFFER, slot, GL_RENDERBUFFER, Depth);
  }
  void Count(size_t bytes) {
    Gl::Held.TargetBytes += bytes - Bytes;
    Bytes = bytes;
  }
  ~Storage() {
    Count(0);
    --Gl::Held.Targets;
    for (GLuint framebuffer : {Plain, Sampled, Borrowing}) {
      if (!framebuffer) continue;
      glDeleteFramebuffers(1, &framebuffer);
      Gl::Deleted(0, framebuffer);
    }
    for (GLuint buffer : {SampledColors, Depth, BorrowedColors})
      if (buffer) glDeleteRenderbuffers(1, &buffer);
    for (GLuint texture : {Colors, Depths}) {
      if (!texture) continue;
      glDeleteTextures(1, &texture);
      Gl::Deleted(texture, 0);
    }
  }
};

RenderTexture::RenderTexture() { WrapMode = Wrap::Clamp, FilterMode = Filter::Bilinear; }
RenderTexture::~RenderTexture() = default;

Handle<RenderTexture> RenderTexture::Make(const TargetInfo& info) {
  Handle<RenderTexture> made = MakeAsset<RenderTexture>();
  made->_info = info;
  made->Resize(info.Width, info.Height);
  if (info.DepthBits < 0) throw RangeError("depth");
  if (info.Mips) made->FilterMode = Filter::Trilinear;
  made->_info.DepthBits = info.DepthBits == 0 ? 0 : info.DepthBits <= 16 ? 16 : 24;
  if (!Supports(info.Format)) made->_info.Format = PixelFormat::Rgba8;
  return made;
}

bool RenderTexture::Supports(PixelFormat format) {
  return format != PixelFormat::HalfRgba || Gl::Has("GL_EXT_color_buffer_half_float") ||
         Gl::Has("GL_EXT_color_buffer_float");
}

void RenderTexture::Resize(int width, int height) {
  if (width < 0) throw RangeError("width");
  if (height < 0) throw RangeError("height");
  while (IsTooLarge(width, height)) {
    Log::Warning("A target of " + std::to_string(width) + " x " + std::to_string(height) +
                     " is too large for the device: half the size is used",
                 this);
    width = std::max(1, width / 2), height = std::max(1, height / 2);
  }
  if (_storage && _storage->Width == width && _storage->Height == height) return;
  _info.Width = width;
  _info.Height = height;
  int mips = 1;
  if (_info.Mips)
    for (int size = std::max(width, height); size > 1; size /= 2) ++mips;
  Resized(width, height, mips);
  _storage.reset();
}

void RenderTexture::Allocate() const {
  if (_storage) return;
  Gl::Need();
  Gl::KeptTarget kept;
  _storage = std::make_unique<Storage>();
  Storage& made = *_storage;
  made.Width = std::max(1, _info.Width);
  made.Height = std::max(1, _info.Height);
  made.Samples = std::clamp(_info.Samples, 1, std::min(4, Gl::MaxSamples()));
  ++Gl::Held.Targets;
  made.Count(DeviceBytes());

  glGenTextures(1, &made.Colors);
  Gl::BindTextureForChange(made.Colors);
  glTexStorage2D(GL_TEXTURE_2D, MipCount(), FormatOf(_info.Format), made.Width, made.Height);
  if (_info.Format == PixelFormat::R8) {  // reads as grey
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, GL_RED);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_RED);
  }

  if (_info.DepthBits && made.Samples > 1)
    made.Depth = MakeBuffer(DepthOf(_info), made.Samples, made.Width, made.Height);
  else if (_info.DepthBits)
    made.Depths = MakeDepths(DepthOf(_info), made.Width, made.Height);
  glGenFramebuffers(1, &made.Plain);
  Gl::BindTarget(made.Plain);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, made.Colors, 0);
  if (made.Samples > 1) {
    made.SampledColors = MakeBuffer(FormatOf(_info.Format), made.Samples, made.Width, made.Height);
    glGenFramebuffers(1, &made.Sampled);
    Gl::BindTarget(made.Sampled);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, made.SampledColors);
  }
  made.AttachDepth(DepthSlot(_info));
  CheckTarget(_info, _info.DepthBits, made.Samples);
}

bool RenderTexture::IsBeingDrawn() const {
  GLuint bound = Gl::BoundTarget();
  return _storage && bound && (bound == _storage->Plain || bound == _storage->Sampled || bound == _storage->Borrowing);
}

unsigned RenderTexture::DeviceTarget() {
  Allocate();
  ContentsChanged();
  if (_storage->ReadsBorrowed) Resolve();
  _storage->IsDrawn = true;
  _storage->ReadsBorrowed = false;
  _storage->NeedsMips = MipCount() > 1;
  return _storage->Samples > 1 ? _storage->Sampled : _storage->Plain;
}

unsigned RenderTexture::DeviceTargetWithDepthOf(RenderTexture& other) {
  Allocate();
  other.Allocate();
  ContentsChanged();
  Storage& own = *_storage;
  const Storage& lender = *other._storage;
  if (other._info.DepthBits == 0 || lender.Width != own.Width || lender.Height != own.Height) return DeviceTarget();
  if (own.Lender != lender.Number) {
    if (own.Borrowing) {
      glDeleteFramebuffers(1, &own.Borrowing);
      Gl::Deleted(0, own.Borrowing);
      if (own.BorrowedColors) glDeleteRenderbuffers(1, &own.BorrowedColors);
      own.BorrowedColors = 0;
    }
    glGenFramebuffers(1, &own.Borrowing);
    Gl::BindTarget(own.Borrowing);
    if (lender.Samples > 1) {
      own.BorrowedColors = MakeBuffer(FormatOf(_info.Format), lender.Samples, own.Width, own.Height);
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, own.BorrowedColors);
    } else {
      glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, own.Colors, 0);
    }
    lender.AttachDepth(DepthSlot(other._info));
    CheckTarget(_info, other._info.DepthBits, lender.Samples);
    own.Lender = lender.Number;
    own.BorrowedSamples = lender.Samples;
    own.Count(DeviceBytes());
  }
  own.IsDrawn = own.BorrowedSamples > 1;
  own.ReadsBorrowed = true;
  own.NeedsMips = MipCount() > 1;
  return own.Borrowing;
}

void RenderTexture::Resolve() const {
  Allocate();
  Storage& own = *_storage;
  GLuint from = own.ReadsBorrowed ? own.Borrowing : own.Sampled;
  if (own.IsDrawn && (own.ReadsBorrowed || own.Samples > 1)) Gl::Copy(from, own.Plain, {0, 0}, {own.Width, own.Height});
  own.IsDrawn = false;
  if (!own.NeedsMips) return;
  own.NeedsMips = false;
  Gl::BindTextureForChange(own.Colors);
  glGenerateMipmap(GL_TEXTURE_2D);
}

unsigned RenderTexture::DeviceTexture() const {
  Resolve();
  _storage->Reading.Set(_storage->Colors, WrapMode, FilterMode, MipCount(), 0);
  return _storage->Colors;
}

unsigned RenderTexture::DeviceSource() const {
  Resolve();
  return _storage->Plain;
}

void RenderTexture::CopyInto(RenderTexture& into, Int2 corner) const {
  Allocate();
  GLuint target = into.DeviceTarget();
  const Storage& own = *_storage;
  int width = std::min(into.Width(), own.Width - corner.x), height = std::min(into.Height(), own.Height - corner.y);
  if (width <= 0 || height <= 0) return;
  // Samples can only be resolved into the same place of the same format.
  bool isResolvedHere =
      own.IsDrawn && own.Samples > 1 && !own.ReadsBorrowed && corner == Int2(0) && into._info.Format == _info.Format;
  Gl::Copy(isResolvedHere ? own.Sampled : DeviceSource(), target, corner, {width, height});
}

void RenderTexture::CopyInPlace(RenderTexture& into, std::span<const PixelBox> parts) const {
  const GLuint from = DeviceSource(), to = into.DeviceTarget();
  for (const PixelBox& part : parts) Gl::CopyInPlace(from, to, part);
}

size_t RenderTexture::DeviceBytes() const {
  if (!_storage) return 0;
  size_t pixels = size_t(_storage->Width) * _storage->Height;
  size_t color = _info.Format == PixelFormat::R8 ? 1 : _info.Format == PixelFormat::HalfRgba ? 8 : 4;
  size_t depth = _info.DepthBits == 0 ? 0 : _info.DepthBits == 16 ? 2 : 4;
  int samples = _storage->Samples;
  size_t sampled = (samples > 1 ? samples : 0) + (_storage->BorrowedColors ? _storage->BorrowedSamples : 0);
  return pixels * color * (_info.Mips ? 4 : 3) / 3 + pixels * (color * sampled + depth * samples);
}

Picture RenderTexture::Pixels(int mip) const {
  if (mip != 0) throw RangeError("mip");
  Resolve();
  Picture picture{Width(), Height(), 4, Bytes(size_t(Width()) * Height() * 4)};
  if (picture.Pixels.empty()) return picture;
  Gl::KeptTarget kept;
  Gl::BindTarget(_storage->Plain);
  if (_info.Format == PixelFormat::HalfRgba) {
    std::vector<float> values(picture.Pixels.size());
    glReadPixels(0, 0, Width(), Height(), GL_RGBA, GL_FLOAT, values.data());
    std::transform(values.begin(), values.end(), picture.Pixels.begin(),
                   [](float value) { return uint8_t(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); });
  } else {
    glReadPixels(0, 0, Width(), Height(), GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
  }
  if (_info.Format == PixelFormat::R8)
    for (size_t red = 0; red < picture.Pixels.size(); red += 4)
      picture.Pixels[red + 1] = picture.Pixels[red + 2] = picture.Pixels[red];
  return picture;
}

Ref<RenderTexture> RenderTexture::Active() { return s_active; }
void RenderTexture::SetActive(Ref<RenderTexture> target) { s_active = target; }

void RenderTexture::Clear(std::optional<Color> color, std::optional<float> depth) {
  Handle<RenderTexture> target = s_active ? Handle<RenderTexture>(s_active) : Screen::Image();
  Gl::BindTarget(target->DeviceTarget());
  Gl::Clear(color ? &*color : nullptr, depth ? &*depth : nullptr);
}

void RenderTexture::ReadActive(Texture& into) {
  Handle<RenderTexture> target = s_active ? Handle<RenderTexture>(s_active) : Screen::Image();
  Picture all = target->Pixels();
  int channels = into.Channels();
  Picture part{into.Width(), into.Height(), channels, Bytes(size_t(into.Width()) * into.Height() * channels)};
  int width = std::min(part.Width, all.Width), height = std::min(part.Height, all.Height);
  for (int y = 0; y < height; ++y) {
    const uint8_t* from = &all.Pixels[size_t(y) * all.Width * 4];
    uint8_t* to = &part.Pixels[size_t(y) * part.Width * channels];
    if (channels == 4) {
      std::copy_n(from, width * 4, to);
    } else {
      for (int x = 0; x < width; ++x) to[x] = from[x * 4];
    }
  }
  into.SetPicture(part);
}

// Textures that nobody but the pool holds are free to be given out again.
namespace {
struct Pooled {
  Handle<RenderTexture> Texture;
  TargetInfo Asked;
  int Unused = 0;
};
std::vector<Pooled> s_pool;

void AgePool() {
  constexpr int framesKept = 30;
  std::erase_if(s_pool, [](Pooled& one) {
    one.Unused = AssetLife::HolderCount(*one.Texture) > 1 ? 0 : one.Unused + 1;
    return one.Unused > framesKept;
  });
}
struct TargetPool {};
const EngineEntry s_age(typeid(Phases::EndOfFrame), EngineOrder::AgeRenderTargets, typeid(TargetPool), &AgePool);
const EnginePart s_renderTexturePart(
    PartOrder::RenderTargets, [] {}, [] { s_pool.clear(), s_active = {}; });
}  // namespace

Handle<RenderTexture> RenderTexture::Temporary(const TargetInfo& info) {
  for (Pooled& one : s_pool) {
    if (one.Asked != info || AssetLife::HolderCount(*one.Texture) > 1) continue;
    one.Unused = 0;
    one.Texture->WrapMode = Wrap::Clamp;
    one.Texture->FilterMode = info.Mips ? Filter::Trilinear : Filter::Bilinear;
    return one.Texture;
  }
  Handle<RenderTexture> made = Make(info);
  s_pool.push_back({made, info});
  return made;
}
