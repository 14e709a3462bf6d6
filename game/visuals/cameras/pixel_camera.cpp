// PixelCamera: the camera beside it sees the world as the screen counts it: a unit is a pixel, and the origin is the
// lower left corner. So places on its canvases can be compared with those of fingers.
#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"

class PixelCamera : public Component {
 protected:
  void OnEnabled() override {
    Screen::Resized.Add(this, &PixelCamera::Fit);
    Fit();
  }
  void OnDisabled() override { Screen::Resized.Remove(this, &PixelCamera::Fit); }

 private:
  void Fit() {
    const Ref<Camera> camera = GetComponent<Camera>();
    if (!camera) return;
    const Vec2 middle = Vec2(Screen::Size()) / 2.0f;
    camera->IsOrthographic = true;
    camera->OrthographicSize = middle.y;
    OwnObject().SetPosition({middle, OwnObject().Position().z});
  }
};

TYPE(PixelCamera, "Vantor.Cameras.PixelCamera") { type.Base<Component>(); }
