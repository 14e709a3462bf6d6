#include "canvas/canvas.h"
#include "device/host.h"
#include "object/type.h"

// On small screens, where a child's finger would miss it, what stands beside it grows, and so does what is on that.
class FingerSize : public Component {
  DESCRIBED;

 public:
  void Apply();

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  float _millimetres = 10;  // its shorter side
  float _most = 1.5f;       // times its own size
  Vec2 _towards;            // 1, 1: its lower left corner stays where it is; 0, 0: its middle does
  Vec2 _size, _place;       // its own
};

TYPE(FingerSize, "Vantor.UI.Components.FingerSize") {
  type.Base<Component>();
  type.Field("Millimetres", &FingerSize::_millimetres);
  type.Field("Most", &FingerSize::_most);
  type.Field("Towards", &FingerSize::_towards);
}

void FingerSize::OnWake() {
  const CanvasRect& rect = CanvasRect::Of(OwnObject());
  _size = rect.SizeDelta(), _place = rect.AnchoredPosition();
}

void FingerSize::OnEnabled() {
  Host::Current().Device->DisplaysChanged.Add(this, &FingerSize::Apply);
  Apply();
}
void FingerSize::OnDisabled() { Host::Current().Device->DisplaysChanged.Remove(this, &FingerSize::Apply); }

void FingerSize::Apply() {
  const Ref<Canvas> canvas = Canvas::Above(OwnObject());
  if (!canvas) return;
  const float millimetres = std::min(_size.x, _size.y) * canvas->PixelsPerUnit() / Host::Current().Device->Dpi() * 25.4f;
  const float growth = std::clamp(_millimetres / std::max(millimetres, 0.1f), 1.0f, _most);
  CanvasRect& rect = CanvasRect::Of(OwnObject());
  rect.SetSizeDelta(_size * growth);
  rect.SetAnchoredPosition(_place + _size * (growth - 1) * (rect.Pivot() - 0.5f + _towards / 2.0f));
  for (const Ref<SceneObject>& part : OwnObject().Children()) part->SetLocalScale(Vec3(growth, growth, 1));
}
