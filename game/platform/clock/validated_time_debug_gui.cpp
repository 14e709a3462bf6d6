#include <cmath>

#include "canvas/canvas.h"
#include "canvas/label.h"
#include "game/platform/clock/validated_time.h"
#include "object/type.h"
#include "render/screen.h"

// For developers: what the ValidatedTime says, over everything at the lower edge; green while it is trusted, else red.
class ValidatedTimeDebugGUI : public Component {
 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  Ref<Label> _label;
};

TYPE(ValidatedTimeDebugGUI, "Vantor.Ntp.ValidatedTimeDebugGUI") { type.Base<Component>(); }

namespace {
constexpr float LinesOnScreen = 50;
}  // namespace

void ValidatedTimeDebugGUI::OnWake() {
  SceneObject& screen = SceneObject::Create("ValidatedTimeDebugGUI");
  screen.AddComponent<Canvas>();
  const auto strip = [&](const char* name, float height) -> SceneObject& {
    SceneObject& object = SceneObject::Create(name, screen);
    CanvasRect& place = CanvasRect::Of(object);
    place.SetAnchorMin({0, 0});
    place.SetAnchorMax({1, height});
    place.SetSizeDelta({0, 0});
    return object;
  };
  Image& shade = strip("Shade", 1.4f / LinesOnScreen).AddComponent<Image>();  // green and red vanish on a bright floor
  shade.SetOwnColor({0, 0, 0, 0.75f});
  shade.RaycastTarget = false;
  _label = strip("Label", 1).AddComponent<Label>();
  _label->RaycastTarget = false;
}

void ValidatedTimeDebugGUI::OnUpdate() {
  _label->SetText(ValidatedTime::ToString());
  _label->SetStyle(
      {.Size = std::nearbyint(float(Screen::Size().y) / LinesOnScreen), .Bold = true, .Align = Alignment::LowerCenter});
  _label->SetOwnColor(ValidatedTime::IsTrusted() ? Color{0, 1, 0, 1} : Color{1, 0, 0, 1});
}

void ValidatedTimeDebugGUI::OnDestroyed() {
  if (_label) DestroyLater(_label->OwnObject().Parent());
}
