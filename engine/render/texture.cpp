#include "render/texture.h"

#include <cmath>

#include "object/log.h"
#include "render/gl.h"
#include "render/mips.h"
#include "render/models/texture_store.h"
#include "render/processor/fingerprint.h"
#include "render/quality.h"

namespace {
Picture White(int width, int height) { return {width, height, 4, Bytes(size_t(width) * height * 4, 255)}; }

void TellTooLarge(const Picture& picture, const Texture& texture) {
  Log::Warning("A picture of " + std::to_string(picture.Width) + " x " + std::to_string(picture.Height) +
                   " is too large for the device: half the size is shown",
               texture);
}
}  // namespace

bool IsTooLarge(int width, int height) {
  constexpr int guaranteed = 2048;
  return std::max(width, height) > guaranteed && std::max(width, height) > Gl::MaxTextureSize();
}

GLuint PlainTexture(const Vec4& color) {
  static std::vector<std::pair<Vec4, GLuint>> s_made;
  for (const auto& [known, name] : s_made)
    if (known == color) return name;
  GLuint name;
  glGenTextures(1, &name);
  Gl::BindTextureForChange(name);
  uint8_t pixel[4];
  for (int i = 0; i < 4; ++i) pixel[i] = uint8_t(std::lround(color[i] * 255));
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
  s_made.emplace_back(color, name);
  return name;
}

TextureStore::~TextureStore() {
  if (!Name) return;
  --Gl::Held.Textures;
  Gl::Held.TextureBytes -= Bytes();
  glDeleteTextures(1, &Name);
  Gl::Deleted(Name, 0);
}

void Sampling::Set(GLuint texture, Wrap wrap, Filter filter, int mips, int skippedMips) {
  // The largest mips can be left out, but never all.
  int first = std::clamp(skippedMips, 0, mips - 1);
  if (filter == Filter::Trilinear && Quality::SparesPixels()) filter = Filter::Bilinear;  // one size, not two
  if (wrap == _wrap && filter == _filter && mips == _mips && first == _first) return;
  _wrap = wrap, _filter = filter, _mips = mips, _first = first;
  Gl::BindTextureForChange(texture);
  GLint way = wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, way);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, way);
  bool isPoint = filter == Filter::Point;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, isPoint ? GL_NEAREST : GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                  mips == 1                    ? (isPoint ? GL_NEAREST : GL_LINEAR)
                  : isPoint                    ? GL_NEAREST_MIPMAP_NEAREST
                  : filter == Filter::Bilinear ? GL_LINEAR_MIPMAP_NEAREST
                                               : GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, first);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, mips - 1);
}

static uint64_t s_picturesSet = 0;
uint64_t Texture::PicturesSet() { return s_picturesSet; }

Texture::Texture() = default;
Texture::~Texture() = default;

void Texture::Describe(Fingerprint& into) const { into << InstanceId() << _version << WrapMode << FilterMode; }

Handle<Texture> Texture::Make(int width, int height, bool mips, bool mask) {
  Handle<Texture> made = MakeAsset<Texture>();
  made->_hasMips = mips;
  made->_isMask = mask;
  made->SetPicture(White(std::max(width, 0), std::max(height, 0)));
  return made;
}

void Texture::Resized(int width, int height, int mips) {
  _width = width;
  _height = height;
  _mipCount = mips;
}

void Texture::SetPicture(const Picture& picture) {
  if (picture.Channels != 1 && picture.Channels != 4)
    throw ArgumentError("picture", "A texture takes 1 or 4 channels, not " + std::to_string(picture.Channels));
  if (picture.Width < 0 || picture.Height < 0 ||
      picture.Pixels.size() < size_t(picture.Width) * picture.Height * picture.Channels)
    throw ArgumentError("picture", "Fewer pixels than its size says");
  _mips.resize(1);
  _mips[0] = picture;
  _isReadable = true;
  while (IsTooLarge(_mips[0].Width, _mips[0].Height)) {
    TellTooLarge(_mips[0], *this);
    _mips[0] = HalfSize(_mips[0]);
  }
  if (_hasMips && !_mips[0].Pixels.empty()) _mips = MipChain(std::move(_mips[0]));
  Resized(_mips[0].Width, _mips[0].Height, int(_mips.size()));
  _channels = _mips[0].Channels;
  _isChanged = true;
  ContentsChanged();
  ++s_picturesSet;
}

void Texture::SetPart(Int2 corner, const Picture& part) {
  if (!_isReadable || _mips.size() != 1 || part.Channels != _channels) throw ArgumentError("part");
  Picture& whole = _mips[0];
  if (corner.x < 0 || corner.y < 0 || corner.x + part.Width > whole.Width || corner.y + part.Height > whole.Height)
    throw RangeError("corner");
  size_t row = size_t(part.Width) * size_t(_channels);
  for (int y = 0; y < part.Height; ++y)
    std::copy_n(part.Pixels.begin() + ptrdiff_t(row * size_t(y)), row,
                whole.Pixels.begin() + (ptrdiff_t(corner.y + y) * whole.Width + corner.x) * _channels);
  ContentsChanged();
  ++s_picturesSet;
  if (_isChanged) return;
  Int2& rows = _changedRows;
  rows = rows.x == rows.y ? Int2(corner.y, corner.y + part.Height)
                          : Int2(std::min(rows.x, corner.y), std::max(rows.y, corner.y + part.Height));
}

void Texture::UploadRows() const {
  const Picture& picture = _mips[0];
  int from = _changedRows.x, count = _changedRows.y - from;
  size_t row = size_t(picture.Width) * size_t(picture.Channels);
  _changedRows = {0, 0};
  ++Gl::Held.Uploads;
  Gl::BindTextureForChange(_store->Name);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, picture.Width, count, picture.Channels == 1 ? GL_RED : GL_RGBA,
                  GL_UNSIGNED_BYTE, picture.Pixels.data() + row * size_t(from));
}

void Texture::SetPictures(std::vector<Picture> mips, bool readable) {
  if (mips.empty()) throw ArgumentError("mips");
  _hasMips = mips.size() > 1;
  while (IsTooLarge(mips[0].Width, mips[0].Height)) {
    TellTooLarge(mips[0], *this);
    if (mips.size() == 1) mips.push_back(HalfSize(mips[0]));
    mips.erase(mips.begin());
  }
  _mips = std::move(mips);
  _isReadable = readable;
  Resized(_mips[0].Width, _mips[0].Height, int(_mips.size()));
  _channels = _mips[0].Channels;
  _isChanged = true;
  ContentsChanged();
  ++s_picturesSet;
}

Picture Texture::Pixels(int mip) const {
  if (!IsReadable()) throw ArgumentError("self", "The pixels of texture \"" + Name() + "\" are not kept");
  if (mip < 0 || mip >= MipCount()) throw RangeError("mip");
  return mip < int(_mips.size()) ? _mips[mip] : Picture{};
}

Color Texture::Sample(Vec2 uv) const {
  if (!IsReadable()) throw ArgumentError("self", "The pixels of texture \"" + Name() + "\" are not kept");
  if (_mips.empty() || _mips[0].Pixels.empty()) return {};
  const Picture& picture = _mips[0];
  auto texel = [&](int x, int y) {
    auto inside = [&](int at, int size) {
      return WrapMode == Wrap::Clamp ? std::clamp(at, 0, size - 1) : ((at % size) + size) % size;
    };
    const uint8_t* p =
        &picture
             .Pixels[(size_t(inside(y, picture.Height)) * picture.Width + inside(x, picture.Width)) * picture.Channels];
    if (picture.Channels == 4) return Color{p[0] / 255.0f, p[1] / 255.0f, p[2] / 255.0f, p[3] / 255.0f};
    float value = p[0] / 255.0f;
    return _isMask ? Color{1, 1, 1, value} : Color{value, value, value, 1};
  };
  float x = uv.x * picture.Width - 0.5f, y = uv.y * picture.Height - 0.5f;
  int left = int(std::floor(x)), low = int(std::floor(y));
  return Mix(Mix(texel(left, low), texel(left + 1, low), x - left),
             Mix(texel(left, low + 1), texel(left + 1, low + 1), x - left), y - low);
}

void Texture::Upload() const {
  _isChanged = false;
  _changedRows = {0, 0};
  if (_mips.empty() || _mips[0].Pixels.empty()) {
    _store.reset();
    return;
  }
  // What is only drawn leaves its largest sizes out of the device's memory.
  const size_t skipped = _isReadable ? 0 : size_t(std::clamp(Quality::SkippedMips, 0, int(_mips.size()) - 1));
  const Picture& first = _mips[skipped];
  const int kept = int(_mips.size() - skipped);
  if (!_store || !_store->Fits(first.Width, first.Height, first.Channels, kept, _isMask)) {
    _store = std::make_unique<TextureStore>();
    _store->Make(first.Width, first.Height, first.Channels, kept, _isMask);
  }
  _store->Skipped = int(skipped);
  ++Gl::Held.Uploads;
  Gl::BindTextureForChange(_store->Name);
  for (size_t level = skipped; level < _mips.size(); ++level) {
    const Picture& mip = _mips[level];
    glTexSubImage2D(GL_TEXTURE_2D, int(level - skipped), 0, 0, mip.Width, mip.Height,
                    mip.Channels == 1 ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, mip.Pixels.data());
  }
  if (!_isReadable) _mips.clear();
}

void TextureStore::Make(int width, int height, int channels, int mips, bool isMask) {
  Gl::Need();
  _width = width, _height = height, _channels = channels, _levels = mips, _isMask = isMask;
  ++Gl::Held.Textures;
  Gl::Held.TextureBytes += Bytes();
  glGenTextures(1, &Name);
  Gl::BindTextureForChange(Name);
  glTexStorage2D(GL_TEXTURE_2D, mips, channels == 1 ? GL_R8 : GL_RGBA8, width, height);
  if (channels != 1) return;
  GLint color = isMask ? GL_ONE : GL_RED;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, color);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, color);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, color);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, isMask ? GL_RED : GL_ONE);
}

unsigned Texture::DeviceTexture() const {
  Gl::Need();
  if (_isChanged) Upload();
  if (_changedRows.x != _changedRows.y && _store) UploadRows();
  if (!_store) return PlainTexture(Vec4(1));
  const int skipped = _store->Skipped;
  _store->Reading.Set(_store->Name, WrapMode, FilterMode, _mipCount - skipped, Quality::SkippedMips - skipped);
  return _store->Name;
}

size_t Texture::DeviceBytes() const { return _store ? _store->Bytes() : 0; }
