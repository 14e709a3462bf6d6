#include "game/visuals/cameras/narrow_screen_view.h"

#include <algorithm>
#include <cmath>

#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"

TYPE(NarrowScreenView, "Vantor.Cameras.NarrowScreenView") {
  type.Base<Component>();
  type.Field("Narrowest", &NarrowScreenView::_narrowest);
  type.Field("Below", &NarrowScreenView::_below);
  type.Field("Rise", &NarrowScreenView::_rise);
}

void NarrowScreenView::OnWake() {
  _authored = GetComponent<Camera>()->FieldOfView;
  _authoredPlace = OwnObject().LocalPosition();
  Screen::Resized.Add(this, &NarrowScreenView::Fit);
  Fit();
}

void NarrowScreenView::OnDestroyed() { Screen::Resized.Remove(this, &NarrowScreenView::Fit); }

void NarrowScreenView::Fit() {
  Camera& camera = *GetComponent<Camera>();
  camera.FieldOfView = FieldOfView();
  if (_rise != 0) OwnObject().SetPosition(Place());
  if (_below == 0.5f) return;
  camera.SetProjection({});
  if (Growth() == 1) return;
  const Vec2 screen = Screen::Size();
  Mat4 projection = camera.Projection();
  projection[0][0] = projection[1][1] * screen.y / screen.x;  // the camera may hear later that the screen has changed
  projection[2][1] += (1 - 2 * _below) * (1 - 1 / Growth());
  camera.SetProjection(projection);
}

float NarrowScreenView::Growth() const {
  const Vec2 screen = Screen::Size();
  return std::max(1.0f, _narrowest.x / _narrowest.y * screen.y / screen.x);
}

Vec3 NarrowScreenView::Place() const {
  const Vec3 place = _authoredPlace + Vec3(0, _rise * (Growth() - 1), 0);
  const Ref<SceneObject> above = OwnObject().Parent();
  return above ? Vec3(above->ToWorld() * Vec4(place, 1)) : place;
}

float NarrowScreenView::FieldOfView() const {
  return glm::degrees(2 * std::atan(std::tan(glm::radians(_authored) / 2) * Growth()));
}
