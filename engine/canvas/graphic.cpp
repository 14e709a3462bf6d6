#include "canvas/graphic.h"

#include <algorithm>

#include "canvas/canvas_painter.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/type.h"
#include "scene/moved_list.h"

TYPE(Graphic, "Vantor.Engine.Graphic") {
  type.Base<Component>();
  type.Field("OwnColor", &Graphic::OwnColor, &Graphic::SetOwnColor);
  type.Field("Material", &Graphic::_material);
  type.Field("RaycastTarget", &Graphic::RaycastTarget);
  type.Method("SetOwnColor", &Graphic::SetOwnColor);
  type.Method("SetTintAlpha", &Graphic::SetTintAlpha);
  type.Method("SetMaterial", &Graphic::SetMaterial);
  type.Method("CrossFade", &Graphic::CrossFade);
  type.Method("CrossFadeAlpha", &Graphic::CrossFadeAlpha);
}

namespace {
std::optional<MovedList> s_moved;
Handle<Material> s_shared;
const EnginePart s_graphicPart(
    PartOrder::Graphics, [] { s_moved.emplace(); },
    [] {
      s_shared = nullptr;
      s_moved.reset();
    });
}  // namespace

void Graphic::FollowMoves() {
  for (const Ref<SceneObject>& moved : s_moved->Take()) {
    Ref<CanvasRect> rect = moved ? moved->GetComponent<CanvasRect>() : nullptr;
    if (rect && rect->_graphic && rect->_graphic->_painter) rect->_graphic->_painter->TreeChanged();
  }
}

CanvasRect& Graphic::Rectangle() const { return CanvasRect::Of(OwnObject()); }

const Handle<Material>& Graphic::SharedMaterial() {
  if (!s_shared) s_shared = Material::Make("canvas");
  return s_shared;
}

Handle<Material> Graphic::GetMaterial() const { return _material ? _material : SharedMaterial(); }

void Graphic::SetMaterial(Handle<Material> material) {
  _material = std::move(material);
  LookChanged();
}

void Graphic::SetOwnColor(Color color) {
  if (_color == color) return;
  _color = color;
  MeshChanged();
}

void Graphic::SetTint(Color tint) {
  _fade.reset();
  if (_tint == tint) return;
  _tint = tint;
  LookChanged();
}

void Graphic::CrossFade(Color to, float seconds, bool unscaled, bool withAlpha) {
  if (!withAlpha) to.A = _tint.A;
  if (!(seconds > 0)) return SetTint(to);
  _fade = Fade{_tint, to, seconds, 0, unscaled};
  Canvas::Fading(this);
}

void Graphic::CrossFadeAlpha(float alpha, float seconds, bool unscaled) {
  CrossFade({_tint.R, _tint.G, _tint.B, alpha}, seconds, unscaled);
}

bool Graphic::StepFade() {
  if (!_fade) return false;
  _fade->Passed += _fade->Unscaled ? Time::RawDelta() : Time::Delta();
  float share = std::min(_fade->Passed / _fade->Seconds, 1.0f);
  _tint = Mix(_fade->From, _fade->To, share);
  LookChanged();
  if (share >= 1) _fade.reset();
  return _fade.has_value();
}

void Graphic::MeshChanged() {
  _isMeshOld = true;
  LookChanged();
}

void Graphic::PlaceChanged() {
  _isMeshOld = true;
  if (_painter) _painter->TreeChanged();
}

void Graphic::LookChanged() {
  if (_painter) _painter->LookChanged();
}

void Graphic::OnEnabled() {
  CanvasRect& rect = Rectangle();
  rect._graphic = this;
  s_moved->Watch(OwnObject());
  _isMeshOld = true;
  Canvas::TreeChanged(OwnObject());
  Layout::Changed(*this);
}

void Graphic::OnDisabled() {
  Ref<CanvasRect> rect = GetComponent<CanvasRect>();
  if (rect && rect->_graphic == this) rect->_graphic = nullptr;
  _painter = nullptr;
  Canvas::TreeChanged(OwnObject());
  Layout::Changed(*this);
}
