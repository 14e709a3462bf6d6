#include "canvas/canvas.h"
#include "canvas/layout.h"
#include "device/host.h"
#include "game/ui/layout/flow_layout_group.h"
#include "object/type.h"

// On small screens, where a child's finger would miss it, what stands beside it grows, and so does what is on that. In
// a row or a column it leaves room for the others.
class FingerSize : public Component {
  DESCRIBED;

 public:
  void Apply();

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  float RoomInRow() const;  // times its own size
  float _millimetres = 10;  // its shorter side
  float _most = 1.5f;       // times its own size
  Vec2 _towards;            // 1, 1: its lower left corner stays where it is; 0, 0: its middle does
  Vec2 _size, _place;       // its own
  float _growth = 1;
  int _beside = 0;      // how many stand in its row
  bool _isDue = false;  // the screen is another one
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
  Host::Current().Device->DisplaysChanged.Add(this, [this] { _isDue = true; });
  Apply();
}
void FingerSize::OnDisabled() { Host::Current().Device->DisplaysChanged.RemoveAll(this); }

// Tabs come one after another; and the canvas hears of another screen after this does.
void FingerSize::OnLateUpdate() {
  const Ref<SceneObject> row = OwnObject().Parent();
  const int beside = row ? row->ChildCount() : 0;
  const bool isCrowdNew = std::exchange(_beside, beside) != beside;
  if (std::exchange(_isDue, false) || isCrowdNew) Apply();
}

float FingerSize::RoomInRow() const {
  const Ref<SceneObject> above = OwnObject().Parent();
  if (!above) return Unlimited;
  const Vec2 room = CanvasRect::Of(*above).Size();
  const float count = float(above->ChildCount());
  if (above->GetComponent<FlowLayoutGroup>()) {
    const float rows = std::ceil(count * _size.x / std::max(room.x, _size.x));
    return room.x / (_size.x * std::ceil(count / rows));
  }
  const Ref<LinearLayout> row = above->GetComponent<LinearLayout>();
  if (!row) return Unlimited;
  const int axis = row->IsColumn() ? 1 : 0;
  return (room[axis] - row->Spacing() * (count - 1)) / (_size[axis] * count);
}

void FingerSize::Apply() {
  const Ref<Canvas> canvas = Canvas::Above(OwnObject());
  if (!canvas) return;
  const float millimetres =
      std::min(_size.x, _size.y) * canvas->PixelsPerUnit() / Host::Current().Device->Dpi() * 25.4f;
  const float most = std::max(std::min(_most, RoomInRow()), 1.0f);
  const float growth = std::clamp(_millimetres / std::max(millimetres, 0.1f), 1.0f, most);
  if (std::exchange(_growth, growth) == growth) return;  // a row has given it its place
  CanvasRect& rect = CanvasRect::Of(OwnObject());
  rect.SetSizeDelta(_size * growth);
  if (const Ref<LayoutElement> wish = GetComponent<LayoutElement>()) wish->SetPreferred(_size * growth);
  rect.SetAnchoredPosition(_place + _size * (growth - 1) * (rect.Pivot() - 0.5f + _towards / 2.0f));
  for (const Ref<SceneObject>& part : OwnObject().Children()) part->SetLocalScale(Vec3(growth, growth, 1));
}
