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
  static CameraRender* Current();  // while an image effect works

  // For command lists that are replayed meanwhile.
  Camera& Owner() { return _camera; }
  RenderTexture& Image() { return *_image; }
  const ViewPoint& View() const { return _view; }
  const ViewLight& Light() const { return _light; }
  Rect Pixels() const { return _pixels; }  // as drawn
  void BindImage();

 private:
  explicit CameraRender(Camera& camera);
  void Draw();
  void ClearImage();
  void Replay(CameraMoment moment);
  void ApplyEffects();

  Camera& _camera;
  Handle<RenderTexture> _image;
  Rect _pixels;
  ViewPoint _view;
  ViewLight _light;
};
