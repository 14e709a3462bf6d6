#include "game/platform/network/validated_time_debug_gui.h"

#include <cmath>

#include "canvas/canvas.h"
#include "game/platform/network/validated_time.h"
#include "object/type.h"
#include "render/screen.h"

TYPE(ValidatedTimeDebugGUI, "Vantor.Ntp.ValidatedTimeDebugGUI") { type.Base<Component>(); }

void ValidatedTimeDebugGUI::OnWake() {
  SceneObject& screen = SceneObject::Create("ValidatedTimeDebugGUI");
  screen.AddComponent<Canvas>();
  SceneObject& line = SceneObject::Create("Label", screen);
  CanvasRect& place = CanvasRect::Of(line);
  place.SetAnchorMin({0, 0});
  place.SetAnchorMax({1, 1});
  place.SetSizeDelta({0, 0});
  _label = line.AddComponent<Label>();
  _label->RaycastTarget = false;
}

void ValidatedTimeDebugGUI::OnUpdate() {
  _label->SetText(ValidatedTime::ToString());
  _label->SetStyle(
      {.Size = std::nearbyint(float(Screen::Size().y) / 50), .Bold = true, .Align = Alignment::LowerCenter});
  _label->SetOwnColor(ValidatedTime::IsTrusted() ? Color{0, 1, 0, 1} : Color{1, 0, 0, 1});
}

void ValidatedTimeDebugGUI::OnDestroyed() {
  if (_label) DestroyLater(_label->OwnObject().Parent());
}
