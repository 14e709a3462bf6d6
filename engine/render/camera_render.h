#pragma once
// One render of one camera, from its notices to the finished picture.
#include <memory>

#include "render/camera.h"
#include "render/command_list.h"
#include "render/painter.h"
#include "render/world.h"

class CameraRender {
 public:
  static void Run(Camera& camera);
  static CameraRender* Current();  // while an image effect works, or OnAfterRender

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
  explicit CameraRender(Camera& camera);
  void Draw();
  void Replay(CameraMoment moment);
  void ApplyEffects();

  Camera& _camera;
  Handle<RenderTexture> _image;
  Rect _pixels;
  Vec2 _scale{1};
  ViewPoint _view;
  ViewLight _light;
};
