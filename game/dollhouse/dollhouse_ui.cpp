#include "game/dollhouse/dollhouse_ui.h"

#include <algorithm>

#include "canvas/canvas.h"
#include "object/type.h"

TYPE(DollhouseUI, "Vantor.VIX.DollhouseUI") {
  type.Base<Component>();
  type.Field("CanvasGroups", &DollhouseUI::_canvasGroups);
  type.Field("TouchBlocker", &DollhouseUI::_touchBlocker);
  type.Event("ShowStarted", &DollhouseUI::ShowStarted);
  type.Event("HideStarted", &DollhouseUI::HideStarted);
  type.Method("Show", &DollhouseUI::Show);
  type.Method("Hide", &DollhouseUI::Hide);
}

void DollhouseUI::SetShown(bool isShown) {
  for (const Ref<CanvasGroup>& group : _canvasGroups)
    if (group) group->SetAlpha(isShown ? 1 : 0);
  if (_touchBlocker) _touchBlocker->SetActive(!isShown);
}

void DollhouseUI::Show() {
  SetShown(true);
  ShowStarted();
}

void DollhouseUI::Hide() {
  SetShown(false);
  HideStarted();
}

void DollhouseUI::SetVisible(bool isVisible) {
  for (const Ref<CanvasGroup>& group : _canvasGroups) {
    if (!group) continue;
    group->SetAlpha(isVisible ? 1 : 0);
    group->SetBlocksRaycasts(isVisible);
  }
}

bool DollhouseUI::IsVisible() const {
  return std::ranges::none_of(_canvasGroups,
                              [](const Ref<CanvasGroup>& group) { return group && group->Alpha() == 0; });
}
