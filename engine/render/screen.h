#pragma once
// The screen: what cameras and canvases have drawn. It is drawn into memory and then shown in the window, if there is
// one, so that both give the same bytes.
#include <string>

#include "data/picture.h"
#include "object/event.h"
#include "object/maths.h"
#include "render/texture.h"

// Where finished pictures are shown: device/window.h.
class IWindow {
 public:
  virtual Int2 DrawingSize() const = 0;  // pixels
  virtual void SetSize(Int2 pixels) = 0;
  virtual void Present() = 0;             // shows what was drawn
  virtual bool NeedsPicture() const = 0;  // it no longer shows what was drawn last

 protected:
  ~IWindow() = default;
};

namespace Screen {
extern IWindow* Window;  // none in headless runs
Int2 Size();
void SetSize(Int2 size);  // without a window; 1280 x 720 until then
extern Event<> Resized;
// Off: frames pass without being drawn, for headless runs that want no picture at present. The old one stays.
extern bool IsDrawn;
// While an overlay hides all that cameras show, these draw nothing, and frames pass as fast as they can: a window shows
// some of them.
extern bool IsCovered;
// While a loading screen comes, covers everything and goes: the time that frames take tells nothing about a room.
extern bool IsChangingRooms;

// The one picture that all cameras without a target draw into. It is never cleared by itself.
const Handle<RenderTexture>& Image();
Picture Read();      // the last finished frame, with overlays
float DrawnShare();  // of the picture: what the last frame drew anew

// The finished frame as a PNG in the persistent folder, a few frames later.
void Save(std::string file);
}  // namespace Screen
