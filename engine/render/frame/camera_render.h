#pragma once
// One render of one camera, from its notices to the finished picture: first what it will show is gathered, then that is
// drawn, once or again.
#include <memory>
#include <vector>

#include "render/camera.h"
#include "render/command_list.h"
#include "render/frame/world.h"
#include "render/painter.h"

class CameraRender {
 public:
  static void Run(Camera& camera);
  static void Announce(Camera& camera);  // to all who want to know before a render
  static CameraRender* Current();        // while an image effect works, or OnAfterRender

  explicit CameraRender(Camera& camera);
  void Plan();
  void ReadShadowAs(const CameraRender& later) { _light.ReadShadowAs(later._light); }  // planned since, not yet drawn
  void Draw();  // into the camera's target, or the screen's image
  // Only some parts of the screen's picture, into another one of its size. None: all of it.
  void DrawInto(const Handle<RenderTexture>& image, std::span<const PixelBox> parts);

  // On the screen: whether all that it does is known well enough for parts of its picture to be drawn alone.
  static bool IsPredictable(const Camera& camera);
  int Reach() const;  // how many pixels around a change change with it
  void DescribeLists(Fingerprint& into) const;
  std::vector<DrawItem> DrawnByHand() const;  // by lists

  // In the order of drawing.
  std::span<DrawItem> Solid() { return std::span(_items).first(_solid); }
  std::span<DrawItem> Transparent() { return std::span(_items).subspan(_solid); }
  std::span<DrawItem> Items() { return _items; }

  // For command lists that are replayed meanwhile.
  Camera& Owner() { return _camera; }
  RenderTexture& Image() { return *_image; }
  const ViewPoint& View() const { return _view; }
  const ViewLight& Light() const { return _light; }
  Rect Pixels() const { return _pixels; }  // as drawn
  Vec2 Scale() const { return _scale; }
  void BindImage();
  void Clear(const Color* color, const float* depth);  // its own part of the image

 private:
  void DrawPlanned();
  void Replay(CameraMoment moment);
  void ApplyEffects();

  Camera& _camera;
  Handle<RenderTexture> _image;
  Rect _pixels;
  Vec2 _scale{1};
  ViewPoint _view;
  ViewLight _light;
  std::vector<DrawItem> _items;   // solid ones first
  size_t _solid = 0, _large = 0;  // how many of them; those that are large on the screen come first
};
