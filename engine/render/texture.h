#pragma once
// Textures: pictures that materials and canvases show, and those that are drawn into.
//
//   Handle<Texture> icon = MakeAsset<Texture>("Icon");
//   icon->SetPicture(*DecodePicture(bytes));                       // takes its size and channels
//
//   Handle<RenderTexture> target = RenderTexture::Temporary({.Width = 256, .Height = 256, .DepthBits = 24});
//   camera->SetTarget(target);
//   camera->Render();
//   RenderTexture::SetActive(target);
//   RenderTexture::ReadActive(*icon);                              // the target goes back with its last handle
//
// Pictures hold sRGB-encoded colours, bottom row first; blending and read-backs take them as they are.
// Nothing needs a graphics device until something is drawn.
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "assets/asset.h"
#include "data/picture.h"
#include "object/described.h"
#include "object/maths.h"
#include "render/processor/picture_parts.h"

class Fingerprint;
struct TextureStore;  // what the device keeps

enum class PixelFormat { Rgba8, HalfRgba, R8 };
enum class Wrap { Repeat, Clamp };
enum class Filter { Point, Bilinear, Trilinear };

class Texture : public Asset {
 public:
  Texture();
  ~Texture() override;
  // A white, readable one. A one-channel picture shows as grey, in a mask as white with that alpha.
  static Handle<Texture> Make(int width, int height, bool mips = false, bool mask = false);

  int Width() const { return _width; }
  int Height() const { return _height; }
  int MipCount() const { return _mipCount; }
  int Channels() const { return _channels; }       // 1 or 4
  bool IsReadable() const { return _isReadable; }  // those from files only where their import settings say so
  bool IsMask() const { return _isMask; }
  void SetMask(bool isMask) { _isMask = isMask; }  // before its picture is set

  // Size and channels become the picture's; the same again reuses the storage. An empty picture shows white.
  void SetPicture(const Picture& picture);
  // Replaces a part; only these rows go to the device. For readable textures without mips.
  void SetPart(Int2 corner, const Picture& part);
  // With ready-made mips, largest first.
  void SetPictures(std::vector<Picture> mips, bool readable);
  virtual Picture Pixels(int mip = 0) const;
  Color Sample(Vec2 uv) const;  // bilinear, on the CPU

  Wrap WrapMode = Wrap::Repeat;
  Filter FilterMode = Filter::Trilinear;

  // For what draws: the device's name of it, ready to be read.
  virtual unsigned DeviceTexture() const;
  virtual size_t DeviceBytes() const;
  virtual bool IsBeingDrawn() const { return false; }  // then it cannot be read
  uint32_t Version() const { return _version; }        // another one after every change of its contents
  void Describe(Fingerprint& into) const;              // all that a look at it depends on
  static uint64_t PicturesSet();                       // of all textures, by anybody

 protected:
  void ContentsChanged() const { ++_version; }
  void Resized(int width, int height, int mips);

 private:
  void Upload() const;
  void UploadRows() const;

  int _width = 0, _height = 0, _mipCount = 1, _channels = 4;
  bool _hasMips = false, _isMask = false, _isReadable = true;
  mutable uint32_t _version = 0;
  mutable bool _isChanged = false;
  mutable Int2 _changedRows{0, 0};  // from, to: of an otherwise uploaded picture
  mutable std::vector<Picture> _mips;
  mutable std::unique_ptr<TextureStore> _store;
};

struct TargetInfo {
  int Width = 0, Height = 0;
  int DepthBits = 0;                        // rounded up to 16 or 24; 24 brings a stencil
  PixelFormat Format = PixelFormat::Rgba8;  // HalfRgba becomes Rgba8 where the device cannot draw into it
  int Samples = 1;
  bool FollowsScale = false;  // shrinks with Quality::SetRenderScale
  bool Mips = false;          // rebuilt when first read after drawing
  bool operator==(const TargetInfo&) const = default;
};

// A texture to draw into. Its contents are undefined until it is cleared.
class RenderTexture : public Texture {
 public:
  RenderTexture();
  ~RenderTexture() override;
  static Handle<RenderTexture> Make(const TargetInfo& info);
  static Handle<RenderTexture> Temporary(const TargetInfo& info);  // its last handle gives it back
  static bool Supports(PixelFormat format);

  const TargetInfo& Info() const { return _info; }
  Picture Pixels(int mip = 0) const override;

  // One target is active, process-wide; callers save and restore it. Empty: the screen.
  static Ref<RenderTexture> Active();
  static void SetActive(Ref<RenderTexture> target);
  static void Clear(std::optional<Color> color, std::optional<float> depth);  // the active one, now
  // As many pixels as `into` has, from the lower left corner.
  static void ReadActive(Texture& into);

  // For what draws.
  unsigned DeviceTexture() const override;  // resolved, with fresh mips
  unsigned DeviceSource() const;            // the same as a framebuffer to copy from
  size_t DeviceBytes() const override;
  bool IsBeingDrawn() const override;
  unsigned DeviceTarget();  // the framebuffer; what it holds counts as changed
  // A framebuffer with this one's colours and the depth of another of its size, at that one's number of samples.
  // Beside several samples it must be cleared anew.
  unsigned DeviceTargetWithDepthOf(RenderTexture& other);
  void Resize(int width, int height);
  // As much as `into` holds, from this corner on; without scaling. `into` has one sample.
  void CopyInto(RenderTexture& into, Int2 corner = {0, 0}) const;
  // Only these, into the same places of another one of its size. Both have one sample.
  void CopyInPlace(RenderTexture& into, std::span<const PixelBox> parts) const;

 private:
  struct Storage;
  void Allocate() const;
  void Resolve() const;

  TargetInfo _info;
  mutable std::unique_ptr<Storage> _storage;
};

// A picture as a flat thing in the room, or in a canvas.
class Sprite : public Asset {
 public:
  static Handle<Sprite> Make(Handle<Texture> texture, Vec2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100);
  static Handle<Sprite> Make(Handle<Texture> texture, const Rect& part, Vec2 pivot, float pixelsPerUnit);

  const Handle<Texture>& GetTexture() const { return _texture; }
  Rect Part() const;  // in pixels, from the lower left
  Vec2 Pivot() const { return _pivot; }
  float PixelsPerUnit() const { return _pixelsPerUnit; }
  Vec2 Size() const;                       // in metres
  Vec4 Border() const { return _border; }  // left, bottom, right, top in pixels: what stays when it is stretched

 private:
  DESCRIBED;
  Handle<Texture> _texture;
  std::optional<Rect> _part;
  Vec2 _pivot{0.5f, 0.5f};
  float _pixelsPerUnit = 100;
  Vec4 _border{0};
};
