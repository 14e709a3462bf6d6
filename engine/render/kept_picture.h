#pragma once
// The picture that all cameras without a target draw into. Where the processor draws, only those parts are drawn anew
// that have changed since the last frame; they go into a picture of their own first, with as much around them as soft
// edges and outlines look at, and are then copied. The result is the same, bit for bit.
#include <vector>

#include "render/frame/camera_render.h"
#include "render/processor/picture_changes.h"

class KeptPicture {
 public:
  // For tests: draws every so manieth picture that was drawn in parts a second time as a whole, and logs an error with
  // the place if they differ. 0: none.
  static int CheckedEvery;

  // Draws what these cameras see into the screen's image; what has changed there.
  PictureParts Draw(const std::vector<Ref<Camera>>& cameras);

 private:
  PictureParts DrawAnew(const std::vector<Ref<Camera>>& cameras);
  void DrawParts(std::span<CameraRender> renders, const PictureParts& first, const PictureParts& changed, int reach);
  static RenderTexture* Prepared(Handle<RenderTexture>& picture, int depthBits);  // in the screen's size
  void Check(std::vector<CameraRender>& renders);

  std::vector<PictureChanges> _views;  // one for each camera
  Ref<RenderTexture> _image;           // that they were drawn into
  uint32_t _version = 0;               // and what it held afterwards: others may draw there, too
  Handle<RenderTexture> _work;         // where parts are drawn: its pages cost a frame when they are new
  Handle<RenderTexture> _first;        // what the first camera has drawn, without what the others lay over it
  int _drawnInParts = 0;
};
