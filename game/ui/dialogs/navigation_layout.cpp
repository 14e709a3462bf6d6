#include "game/ui/dialogs/navigation_layout.h"

#include <algorithm>

#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/view.h"
#include "input/event_system.h"
#include "input/input.h"

void NavigationLayout::Initialize(Ref<CanvasElementEvents> events) {
  _canvasElementEvents = events;
  UpdateNavigationLinks();
  if (!events) return;
  events->LayoutCompleted.Add(this, &NavigationLayout::OnLayout);
  events->Rebuilt.Add(this, &NavigationLayout::OnLayout);
}

void NavigationLayout::OnDestroyed() {
  if (!_canvasElementEvents) return;
  _canvasElementEvents->LayoutCompleted.Remove(this, &NavigationLayout::OnLayout);
  _canvasElementEvents->Rebuilt.Remove(this, &NavigationLayout::OnLayout);
}

bool NavigationLayout::IsInFront() const {
  const FlowManager& flow = FlowManager::Instance();
  const Ref<View> front = flow.CurrentView();
  return front && !flow.IsBusy() && OwnObject().IsBelow(front->OwnObject());
}

void NavigationLayout::OnLateUpdate() {
  constexpr Key Arrows[] = {Key::Left, Key::Right, Key::Up, Key::Down};
  const bool hasArrow = std::any_of(std::begin(Arrows), std::end(Arrows), &Input::WentDown);
  const bool hasFinger = !Input::Touches().empty() || Input::Mouse().Held;
  if (!hasArrow && !_framed) return;
  const Ref<EventSystem> input = EventSystem::Current();
  if (!input || hasFinger) return Frame({});
  if (!IsInFront()) {  // Enter must not press it below another screen
    if (_framed && input->Selected() == _framed) input->Select({});
    return Frame({});
  }
  if (!hasArrow) return;
  if (const Ref<Selectable> first = input->Selected() ? Ref<Selectable>() : First()) first->Select();
  Frame(input->Selected());
}

void NavigationLayout::Frame(Ref<SceneObject> chosen) {
  if (chosen == _framed) return;
  if (_shownFrame) DestroyNow(_shownFrame);
  _framed = chosen;
  if (!chosen) return;
  if (_frame) _shownFrame = Copy(_frame->Root(), {.Parent = chosen});
  if (const auto widget = chosen->GetComponent<Selectable>()) OnChosen(*widget);
}
