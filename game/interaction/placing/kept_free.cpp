#include "game/interaction/placing/kept_free.h"

#include <algorithm>

#include "canvas/canvas.h"
#include "canvas/canvas_rect.h"
#include "loop/session.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(KeptFree, "Vantor.VIX.DragAndDrop.KeptFree") { type.Base<Component>(); }

namespace {
std::vector<Ref<KeptFree>> s_buttons;
const SessionReset s_buttonsReset([] { s_buttons.clear(); });
}  // namespace

void KeptFree::OnEnabled() { s_buttons.emplace_back(this); }
void KeptFree::OnDisabled() { std::erase(s_buttons, Ref<KeptFree>(this)); }

// Its own scale may be nothing by now: the rectangle around it tells where it is. What is on it may be larger.
bool KeptFree::Contains(Vec2 screen) const {
  const auto rect = GetComponent<CanvasRect>();
  const Ref<CanvasRect> around = rect ? rect->Above() : nullptr;
  const auto canvas = GetAbove<Canvas>();
  const auto place = around && canvas ? around->ToLocal(screen, canvas->EventCamera()) : std::nullopt;
  return place && std::ranges::any_of(OwnObject().Children(), [&](const Ref<SceneObject>& button) {
           const Vec2 middle = OwnObject().LocalPosition() + button->LocalPosition();
           return CanvasRect::Of(*button).Local().Contains(*place - middle);
         });
}

bool KeptFree::Covers(Vec2 screen) {
  return std::ranges::any_of(s_buttons, [&](const auto& button) { return button && button->Contains(screen); });
}
