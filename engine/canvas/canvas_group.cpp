// Groups and masks: what stands beside a rectangle and counts for everything below it.
#include "canvas/canvas.h"
#include "object/guard.h"
#include "object/type.h"

TYPE(CanvasGroup, "Vantor.Engine.CanvasGroup") {
  type.Base<Component>();
  type.Field("Alpha", &CanvasGroup::Alpha, &CanvasGroup::SetAlpha);
  type.Field("Interactable", &CanvasGroup::Interactable, &CanvasGroup::SetInteractable);
  type.Field("BlocksRaycasts", &CanvasGroup::BlocksRaycasts, &CanvasGroup::SetBlocksRaycasts);
  type.Method("SetAlpha", &CanvasGroup::SetAlpha);
  type.Method("SetInteractable", &CanvasGroup::SetInteractable);
  type.Method("SetBlocksRaycasts", &CanvasGroup::SetBlocksRaycasts);
}
TYPE(RectMask, "Vantor.Engine.RectMask") { type.Base<Component>(); }
TYPE(ShapeMask, "Vantor.Engine.ShapeMask") {
  type.Base<Component>();
  type.Field("ShowGraphic", &ShapeMask::ShowGraphic, &ShapeMask::SetShowGraphic);
  type.Method("SetShowGraphic", &ShapeMask::SetShowGraphic);
}

void CanvasGroup::SetAlpha(float alpha) {
  if (_alpha == alpha) return;
  _alpha = alpha;
  if (IsActiveAndEnabled()) Canvas::TreeChanged(OwnObject());
}
void CanvasGroup::SetInteractable(bool interactable) {
  if (_interactable == interactable) return;
  _interactable = interactable;
  if (IsActiveAndEnabled()) TellBelow(OwnObject());
}
void CanvasGroup::SetBlocksRaycasts(bool blocks) {
  if (_blocksRaycasts == blocks) return;
  _blocksRaycasts = blocks;
  if (IsActiveAndEnabled()) Canvas::TreeChanged(OwnObject());
}

void CanvasGroup::TellBelow(const SceneObject& top) {
  for (const Ref<IGroupListener>& listener : top.GetAllBelow<IGroupListener>())
    if (listener) Guarded(listener.As<Component>(), [&] { listener->OnGroupChanged(); });
}

bool CanvasGroup::AllowsInteraction(const SceneObject& object) {
  for (Ref<const SceneObject> at = object; at; at = at->Parent()) {
    Ref<CanvasGroup> group = at->GetComponent<CanvasGroup>();
    if (group && group->IsEnabled() && !group->_interactable) return false;
  }
  return true;
}

void CanvasGroup::OnEnabled() {
  CanvasRect::Of(OwnObject())._group = this;
  Canvas::TreeChanged(OwnObject());
  if (!_interactable) TellBelow(OwnObject());
}
void CanvasGroup::OnDisabled() {
  if (Ref<CanvasRect> rect = GetComponent<CanvasRect>()) rect->_group = nullptr;
  Canvas::TreeChanged(OwnObject());
  if (!_interactable) TellBelow(OwnObject());
}

void RectMask::OnEnabled() {
  CanvasRect::Of(OwnObject())._rectMask = this;
  Canvas::TreeChanged(OwnObject());
}
void RectMask::OnDisabled() {
  if (Ref<CanvasRect> rect = GetComponent<CanvasRect>()) rect->_rectMask = nullptr;
  Canvas::TreeChanged(OwnObject());
}

void ShapeMask::SetShowGraphic(bool show) {
  _showGraphic = show;
  if (IsActiveAndEnabled()) Canvas::TreeChanged(OwnObject());
}
void ShapeMask::OnEnabled() {
  CanvasRect::Of(OwnObject())._shapeMask = this;
  Canvas::TreeChanged(OwnObject());
}
void ShapeMask::OnDisabled() {
  if (Ref<CanvasRect> rect = GetComponent<CanvasRect>()) rect->_shapeMask = nullptr;
  Canvas::TreeChanged(OwnObject());
}
