/*
 * Switches layout components off once the canvas reports that the layout is complete. OnWake makes
 * sure that there is a CanvasElementEvents to listen to, and OnEnabled and OnDisabled join and
 * leave its event. FinalizeLayout then goes through four kinds of component, and SwitchOff drops
 * those that the mask or the two include flags leave out.
 */
#include "game/ui/layout/layout_finalizer.h"

#include "canvas/fitters.h"
#include "object/type.h"

TYPE(LayoutComponentMask, "Vantor.UI.Components.LayoutComponentMask") {
  type.Flags();
  type.Member("AspectRatioFitter", LayoutComponentMask::AspectRatioFitter);
  type.Member("CanvasScalar", LayoutComponentMask::CanvasScalar);
  type.Member("ContentSizeFitter", LayoutComponentMask::ContentSizeFitter);
  type.Member("LayoutElement", LayoutComponentMask::LayoutElement);
  type.Member("LayoutGroup", LayoutComponentMask::LayoutGroup);
  type.Member("Default", LayoutComponentMask::Default);
}
TYPE(LayoutFinalizer, "Vantor.UI.Components.LayoutFinalizer") {
  type.Base<Component>();
  type.Field("ComponentsMask", &LayoutFinalizer::_componentsMask);
  type.Field("IncludeChildren", &LayoutFinalizer::_includeChildren);
  type.Field("IncludeSelf", &LayoutFinalizer::_includeSelf);
}

void LayoutFinalizer::OnWake() {
  _canvasElementEvents = GetComponent<CanvasElementEvents>();
  // OnEnabled uses it without a check, so it has to exist from here on.
  if (!_canvasElementEvents) _canvasElementEvents = OwnObject().AddComponent<CanvasElementEvents>();
}

void LayoutFinalizer::OnEnabled() { _canvasElementEvents->LayoutCompleted.Add(this, &LayoutFinalizer::FinalizeLayout); }

void LayoutFinalizer::OnDisabled() {
  if (_canvasElementEvents) _canvasElementEvents->LayoutCompleted.Remove(this, &LayoutFinalizer::FinalizeLayout);
}

template <class T>
void LayoutFinalizer::SwitchOff(LayoutComponentMask kind) {
  // Each kind is one bit: a mask of 24 lets 8 and 16 through and stops 1 and 4. The default has
  // all of these bits set.
  if ((int32_t(_componentsMask) & int32_t(kind)) == 0) return;
  const auto all = _includeChildren ? GetAllBelow<T>(Inactive::Include) : OwnObject().GetComponents<T>();
  for (const Ref<T>& one : all)
    if (_includeSelf || &one->OwnObject() != &OwnObject()) one->SetEnabled(false);
}

void LayoutFinalizer::FinalizeLayout() {
  SwitchOff<AspectFitter>(LayoutComponentMask::AspectRatioFitter);
  SwitchOff<SizeFitter>(LayoutComponentMask::ContentSizeFitter);
  SwitchOff<LayoutElement>(LayoutComponentMask::LayoutElement);
  SwitchOff<LayoutGroup>(LayoutComponentMask::LayoutGroup);
}
