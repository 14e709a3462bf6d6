/*
 * Carries a change of screens from the request to the standing view. TriggerAction checks the
 * request, stores it in _current and has the leaving views put into _closing; when their reports
 * have emptied that list, the display starts, and when _opening empties, EndChange finishes.
 * Reports arrive through OnViewReported, possibly while the views are still being started, so
 * lists and _current must be filled before any view is called. Requests made while IsBusy holds go
 * to the queue or are dropped, and OnUpdate replays the queue once the flow is free.
 */
#include "game/ui/flow/flow_manager.h"

#include <algorithm>

#include "game/core/services/zezozeda.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/flow_rules.h"
#include "game/ui/flow/loading_screens_service.h"
#include "loop/time.h"
#include "object/guard.h"

TYPE(FlowManager, "Vantor.Flow.FlowManager") {
  type.Base<SubjectObserver>();
  type.Method("OnOrientationChange", &FlowManager::OnOrientationChange);
}

namespace {
// Not a limit to the waiting: a view that exceeds it is named in the log and still waited for.
constexpr float LongestSilence = 10;  // seconds
}  // namespace

void FlowManager::Initialize(const std::string& path, const std::string& overridesPath,
                             const std::string& initialViewKey) {
  // SetDefinitions replaces everything, overrides included, so the overrides must be laid on
  // afterwards. Without a path they go onto the definitions in use.
  if (!path.empty()) SetDefinitions(FlowDefinitions::Load(path));
  if (!overridesPath.empty()) _definitions.LoadOverrides(overridesPath);
  if (!initialViewKey.empty()) _initialViewKey = initialViewKey;
}

void FlowManager::SetDefinitions(FlowDefinitions definitions) {
  _definitions = std::move(definitions);
  _isTriggeringAction = _isLoading = false;
}

void FlowManager::OnDestroyed() {
  SingletonComponent::OnDestroyed();
  StopRoutines();
}

bool FlowManager::IsBusy() const {
  return _isTriggeringAction || _isLoading || _isHidingLoadingScreen || !_closing.empty() || !_opening.empty();
}

bool FlowManager::IsSettled() {
  if (IsInstanceNull() || Instance().IsBusy() || !Instance().CurrentView()) return false;
  return IsTouchInputEnabled() && !IsLoadingScreenActive();
}

Ref<View> FlowManager::CurrentView() const { return _viewStack.empty() ? Ref<View>() : _viewStack.back().Screen; }

std::shared_ptr<const ViewNode> FlowManager::CurrentViewNode() const {
  return _viewStack.empty() ? nullptr : _definitions.FindView(_viewStack.back().Key);
}

std::vector<std::string> FlowManager::OpenKeys() const {
  std::vector<std::string> keys;
  for (const OpenView& view : _viewStack) keys.push_back(view.Key);
  return keys;
}

bool FlowManager::IsViewOnTheStack(std::string_view viewKey) const {
  return std::any_of(_viewStack.begin(), _viewStack.end(), [&](const OpenView& view) { return view.Key == viewKey; });
}

// The assignment is also the result. Once TriggerAction has set the flag, each early return has to
// pass through here, or IsBusy would hold for good.
bool FlowManager::Refuse() { return _isTriggeringAction = false; }

std::shared_ptr<const ActionNode> FlowManager::FindAction(std::string_view actionKey) const {
  const std::shared_ptr<const ViewNode> current = CurrentViewNode();
  const std::shared_ptr<const ActionNode> own = current ? current->GetAction(actionKey) : nullptr;
  return own ? own : _definitions.FindAction(actionKey);
}

bool FlowManager::KnowsAction(std::string_view actionKey) const {
  const std::shared_ptr<const ActionNode> action = FindAction(actionKey);
  return action && (action->View.empty() || _definitions.FindView(action->View));
}

bool FlowManager::TriggerAction(const std::string& actionKey, const FlowParameters& parameters,
                                OnViewDisplayed displayed, SceneMode mode) {
  if (IsBusy()) return TriggerWhileBusy(actionKey, parameters, std::move(displayed), mode);
  // Set before the view is asked below: a request made from inside its OnTriggerAction then takes
  // the busy way instead of starting a second change.
  _isTriggeringAction = true;
  const std::shared_ptr<const ViewNode> current = CurrentViewNode();
  if (!current) return Refuse();
  const std::shared_ptr<const ActionNode> action = FindAction(actionKey);
  if (!action) {
    Log::Warning("No definition has the action " + actionKey + "; " + current->Key + " stays");
    return Refuse();
  }
  // Noted before the last checks, so an action that is refused below still counts as the last one
  // used.
  _lastUsedActionKey = action->Key;
  if (!action->View.empty() && !_definitions.FindView(action->View)) return Refuse();

  FlowParameters request = parameters;
  // Added second, so the caller's values win. If the caller gives SPAWN and the action defines
  // SPAWN too, the view gets the caller's.
  request.Add(action->Parameters);
  Zezozeda::Attributes breadcrumb;
  for (const auto& [key, value] : request) breadcrumb[key] = TextOf(value);
  Zezozeda::LogBacktraceBreadcrumb("Vantor:Flow:Action: " + action->Key, LogKind::Message, breadcrumb);

  bool isAccepted = true;
  // Only an answer of false refuses. A view that throws leaves isAccepted true, and the change
  // goes on.
  if (const Ref<View> top = CurrentView()) Guarded(top, [&] { isAccepted = top->OnTriggerAction(actionKey, request); });
  if (!isAccepted) return Refuse();

  if (IsIgnoringTouches) TouchManager::Instance().SetHandlingTouches(false);
  _viewNodeOnActionTriggered = current;
  _current = std::make_shared<Change>(Change{action, request, std::move(displayed), mode});
  const FlowRules::Leaving leaving = FlowRules::WhoLeaves(OpenKeys(), *action);
  if (leaving.Closing.empty() && !leaving.LosesFocus) {
    StartDisplay();
  } else {
    std::vector<OpenView> views;
    for (const int index : leaving.Closing) views.push_back(_viewStack[size_t(index)]);
    if (leaving.LosesFocus) views.push_back(_viewStack.back());
    // One sequence serves all of them, since WhoLeaves reports a loss of focus only when nothing
    // closes.
    Await(_closing, views, leaving.LosesFocus ? LosingFocus : Closing, request);
  }
  // The request is over, but the change may not be: views still in _closing keep IsBusy true.
  _isTriggeringAction = false;
  return true;
}

bool FlowManager::TriggerWhileBusy(const std::string& actionKey, const FlowParameters& parameters,
                                   OnViewDisplayed displayed, SceneMode mode) {
  // The screen on which the running change began is searched first, and only its own actions get
  // an owner, which ties their replay to that screen. Actions of the present top view or of the
  // common definitions have none and may run on whichever screen comes next. The result is false
  // even when the action is queued.
  std::shared_ptr<const ViewNode> owner = _viewNodeOnActionTriggered;
  std::shared_ptr<const ActionNode> action = owner ? owner->GetAction(actionKey) : nullptr;
  if (!action) {
    owner = nullptr;
    const std::shared_ptr<const ViewNode> current = CurrentViewNode();
    if (current && current != _viewNodeOnActionTriggered) action = current->GetAction(actionKey);
    if (!action) action = _definitions.FindAction(actionKey);
  }
  if (action && action->Queue) _queuedActions.push_back({{action, parameters, std::move(displayed), mode}, owner});
  return false;
}

// The last report may begin the next screen inside its call. A view that is gone counts as having reported. For one
// that throws the report is made here, so that it also does what follows from it, such as taking touches again.
void FlowManager::Await(std::vector<AwaitedView>& awaited, const std::vector<OpenView>& views, const Sequence& sequence,
                        const FlowParameters& parameters) {
  // All are listed before the first is started. If A and B close and A reports inside its own
  // Start, B is still in the list and the display waits; listing them one at a time would start it
  // too early.
  for (const OpenView& view : views) awaited.push_back({view.Key, view.Screen, Time::Now()});
  for (const OpenView& view : views) {
    if (view.Screen && Guarded(view.Screen, [&] { (*view.Screen.*sequence.Start)(parameters); })) continue;
    const auto isMeant = [&](const AwaitedView& known) { return known.Key == view.Key; };
    // The view may have reported before it threw, and must not do so twice. If the report has
    // already removed it, the StopAwaiting below finds nothing and has no effect.
    if (view.Screen && std::any_of(awaited.begin(), awaited.end(), isMeant))
      Guarded(view.Screen, [&] { (*view.Screen.*sequence.Report)(); });
    StopAwaiting(awaited, isMeant);
  }
}

template <class Test>
void FlowManager::StopAwaiting(std::vector<AwaitedView>& awaited, Test isMeant) {
  // Only the call that removes the last entry goes on. A stray report, or the check made on every
  // update with an empty list, removes nothing and must not start the next step again.
  if (std::erase_if(awaited, isMeant) == 0 || !awaited.empty()) return;
  if (&awaited == &_closing) {
    StartDisplay();
  } else {
    EndChange(_current->Displayed);
  }
}

void FlowManager::OnViewReported(View& view) {
  // The state picks the list, so a view has to change its state before it reports.
  const bool hasLeft = view.State() == ViewStateId::Closed || view.State() == ViewStateId::FocusLost;
  StopAwaiting(hasLeft ? _closing : _opening, [&](const AwaitedView& known) { return known.Screen.Get() == &view; });
}

void FlowManager::OnUpdate() {
  WatchAwaited(_closing);
  WatchAwaited(_opening);
  // The flag is taken down even when no replay can follow: display routines look at the queue at
  // their end, and EndChange raises the flag again after a running change.
  if (std::exchange(_isReplayDue, false) && _displays == 0 && !IsBusy()) CheckForQueuedActions(false);
}

void FlowManager::OnLateUpdate() {
  if (!IsBusy()) CloseLeftViews();  // nothing has followed them
}

void FlowManager::WatchAwaited(std::vector<AwaitedView>& awaited) {
  for (AwaitedView& view : awaited) NameIfSilent(view);
  // Frees the flow from a view destroyed in the middle of its sequence, which can no longer
  // report.
  StopAwaiting(awaited, [](const AwaitedView& view) { return !view.Screen; });
}

void FlowManager::NameIfSilent(AwaitedView& view) {
  // A view awaited since second 12 is named at the first update from second 22 on, and only once.
  if (view.IsNamed || !view.Screen || Time::Now() - view.Since < LongestSilence) return;
  view.IsNamed = true;
  Log::Warning("The view " + view.Key + " has not reported the end of its sequence; no other screen can open",
               view.Screen);
}

// The queue is not replayed inside a view's report: its components have yet to hear that it has opened.
void FlowManager::EndChange(OnViewDisplayed displayed) {
  // Called before touches return: if it begins another change, ResumeTouches finds the flow busy
  // and leaves them off.
  if (displayed) Guarded(this, displayed);
  ResumeTouches();
  _isReplayDue = !_queuedActions.empty();
}

void FlowManager::ResumeTouches() {
  if (IsBusy() || IsLoadingScreenActive()) return;
  if (IsIgnoringTouches) TouchManager::Instance().SetHandlingTouches(true);
}

// A pass visits the queue as it stood. What is asked for again, because the new screen is still opening, stays for the
// pass that follows its opening.
void FlowManager::CheckForQueuedActions(bool clears) {
  const Ref<View> top = CurrentView();
  const std::shared_ptr<const ViewNode> current = CurrentViewNode();
  _viewNodeOnActionTriggered = nullptr;
  _isReplayDue = false;
  // Taken out whole, because TriggerAction may append to _queuedActions during the loop.
  std::vector<QueuedAction> queue = std::exchange(_queuedActions, {}), kept;
  for (QueuedAction& queued : queue) {
    const bool isForNow = !queued.Owner || queued.Owner == current;
    if (top && top->HandlesQueuedActions() && isForNow) {
      TriggerAction(queued.Asked.Action->Key, queued.Asked.Request, queued.Asked.Displayed, queued.Asked.Mode);
    } else {
      kept.push_back(std::move(queued));
    }
  }
  if (clears && (_definitions.ClearActionQueue || (current && current->ClearActionQueue))) kept.clear();
  // What was kept is older and goes in front. From A, B, C, where B belongs to another screen and
  // A starts a change, C is queued again if its definition allows, and the queue becomes B, C.
  _queuedActions.insert(_queuedActions.begin(), kept.begin(), kept.end());
}
