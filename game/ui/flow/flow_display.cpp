// The second half of a change of screens: what is open makes room, the target is loaded, placed and opened.
#include "assets/assets.h"
#include "game/core/services/core_services.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/flow_rules.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/visuals/cameras/camera_manager.h"
#include "loop/time.h"
#include "object/guard.h"

namespace {
// Also a view that stays on top may have: it made way for a target that was redirected, or could not open.
bool HasLeft(const Ref<View>& view) {
  return view && (view->State() == ViewStateId::FocusLost || view->State() == ViewStateId::Closed);
}

// Dead, or closed and switched off by somebody who is about to unload it.
bool IsLost(const Ref<View>& view) {
  return !view || (!view->OwnObject().IsActive() &&
                   (view->State() == ViewStateId::Closing || view->State() == ViewStateId::Closed));
}
}  // namespace

void FlowManager::StartDisplay() { StartRoutine(Display(_current)); }

// RedirectAction may name another view through key. If it names none, or one that is not defined,
// the action's own view counts; null means that the action has no target to open.
std::shared_ptr<const ViewNode> FlowManager::TargetOf(const ActionNode& action) const {
  std::string key;
  Guarded({}, [&] { RedirectAction(action, key); });
  const std::shared_ptr<const ViewNode> redirected = _definitions.FindView(key);
  return redirected ? redirected : _definitions.FindView(action.View);
}

// Runs one change from start to end over several frames: loading screen, room on the stack,
// loading, then focus or failure. The shared pointer keeps the change alive while the routine
// waits, even if _current is replaced meanwhile.
Routine FlowManager::Display(std::shared_ptr<const Change> change) {
  // Two of these at once would both alter the stack, so a second one ends at once.
  if (_isLoading) co_return;
  _isLoading = true;
  ++_displays;
  const ActionNode& action = *change->Action;
  const std::shared_ptr<const ViewNode> target = TargetOf(action);
  // Taken before MakeRoom, which may remove this view from the stack.
  const std::shared_ptr<const ViewNode> previous = CurrentViewNode();
  if (previous) _lastActiveViewKey = previous->Key;
  if (action.Loading) {
    ShowLoadingScreen(change->Request);
    while (IsLoadingScreenBusy()) co_await NextFrame();
  }

  const size_t before = _viewStack.size();
  co_await MakeRoom(change, target);
  // Tells whether a lower view came to the top. With A and B open, closing B takes the stack from
  // 2 to 1, and A has to get the focus back.
  const bool isUncovered = _viewStack.size() < before;
  bool isLoaded = false;
  // A target that is still on top after MakeRoom is not loaded again; it just receives the action
  // further down.
  if (target && (_viewStack.empty() || _viewStack.back().Key != target->Key)) {
    co_await LoadView(change, target);
    // LoadView reports failure by leaving the stack without the target, so the top key tells how
    // it went.
    isLoaded = !_viewStack.empty() && _viewStack.back().Key == target->Key;
  }
  HoldPicture(false);
  // Kept until now so that the old screens cover the loading. Without a target the popped view
  // stays in _viewsToPop for the time being.
  if (target) CloseLeftViews();
  RefreshOverlay();
  if (!action.Loading) Assets::ReleaseUnused();
  _isTriggeringAction = _isLoading = false;

  // With a target, that very view must be on top. A closing action succeeds if any view is left.
  const bool stands = !_viewStack.empty() && (!target || _viewStack.back().Key == target->Key);
  if (action.Loading && !stands) co_await HideLoadingScreen();
  if (!stands) {
    StandAgain(change->Request);
    // Counted down on this path as well as at the end, or _displays would stay too high after a
    // failed change.
    --_displays;
    // StandAgain may have begun another change; queued actions then have to wait for it.
    if (!IsBusy()) CheckForQueuedActions(true);
    co_return;
  }

  _recoveries = 0;
  // A copy, because the stack may change while the routine waits for the loading screen to hide.
  const OpenView top = _viewStack.back();
  if (!CameraManager::IsInstanceNull())
    if (const Handle<SceneCameraSetup> cameras = CameraManager::Instance().CameraSetup())
      cameras->RefreshCamerasForScene(top.Key);
  const FlowParameters parameters = ParametersForTop(change->Request);
  // Comes before the loading screen goes, so the view can fill itself in while still covered.
  if (isLoaded && top.Screen) Guarded(top.Screen, [&] { top.Screen->OnViewLoaded(parameters); });
  if (action.Loading) co_await HideLoadingScreen();
  // A new view opens, an uncovered one gains the focus, and one that gave the focus away gets it
  // back. A view that kept it needs no transition and handles the action directly.
  if (isLoaded || isUncovered || HasLeft(top.Screen)) {
    Await(_opening, {top}, isLoaded ? Opening : GainingFocus, parameters);
  } else {
    if (top.Screen) Guarded(top.Screen, [&] { top.Screen->HandleAction(action.Key, parameters); });
    EndChange(change->Displayed);
  }
  Guarded(this, [&] { NotifyObservers(parameters); });
  --_displays;
  CheckForQueuedActions(true);
}

Routine FlowManager::MakeRoom(std::shared_ptr<const Change> change, std::shared_ptr<const ViewNode> target) {
  const ActionNode& action = *change->Action;
  // Without a target the action closes the top view and nothing else, apart from dead views found
  // below it.
  if (!target) {
    PopView(false);
    DropDeadViews();
    co_return;
  }
  if (_viewStack.empty()) co_return;
  const size_t staying = size_t(FlowRules::HowManyStay(OpenKeys(), action, target->Key));
  while (_viewStack.size() > staying) PopView(action.Loading);
  DropDeadViews();
  if (!action.Loading) co_return;
  RefreshOverlay();
  // Memory is freed before the next scene loads, while the loading screen hides the pause. Without
  // one the old views are still in use, and Display releases later.
  const Request<> release = Assets::ReleaseUnused();
  co_await release;
}

// Those that are not unloaded at once stay visible until the next screen stands, also one that is asked for while they
// close: between a gate and what it guards nobody sees the screen behind both.
void FlowManager::PopView(bool destroysNow) {
  if (_viewStack.empty()) return;
  // Copied, since pop_back destroys the entry.
  const OpenView view = _viewStack.back();
  _viewStack.pop_back();
  if (destroysNow) {
    CloseScene(view);
  } else {
    _viewsToPop.push_back(view);
  }
}

void FlowManager::CloseLeftViews() {
  // exchange empties the list before the first scene is closed, so a view that is added meanwhile
  // is neither lost nor disturbs the loop.
  for (const OpenView& view : std::exchange(_viewsToPop, {})) CloseScene(view);
}

void FlowManager::CloseScene(const OpenView& view) {
  if (view.Screen) view.Screen->OwnObject().SetActive(false);
  if (view.Home) Scenes::Unload(view.Home);
}

// Nobody can use a screen whose view has died. The one that it was opens again.
void FlowManager::DropDeadViews() {
  // Looks at the top alone: a dead view under a living one stays until it is uncovered.
  while (!_viewStack.empty() && IsLost(_viewStack.back().Screen)) {
    // StandAgain opens this key again if no view is left. If several are dropped, it is the lowest
    // of them.
    _lastActiveViewKey = _viewStack.back().Key;
    PopView(true);
  }
}

Routine FlowManager::LoadView(std::shared_ptr<const Change> change, std::shared_ptr<const ViewNode> target) {
  // Remembered so that a failure unloads just the scenes that came with this attempt.
  const std::vector<Scene> before = Scenes::All();
  std::exception_ptr error;
  // With something on the screen the scene loads over several frames; with nothing there it loads
  // in one go.
  if (!_viewStack.empty() || change->Action->Loading) {
    const Request<Scene> load = Scenes::Load(target->Name, change->Mode);
    co_await load;
    error = load.Error();
  } else {
    try {
      Scenes::LoadNow(target->Name, change->Mode);
    } catch (...) {
      error = std::current_exception();
    }
    co_await NextFrame();
  }
  const Ref<View> view = FindLoaded(*target);
  if (view) {
    // Set before the wait, because WaitWhileLoading names the view by its key.
    view->Key = target->Key;
    co_await WaitWhileLoading(view, change);
  }
  // Asked again, since the view may have died while it was loading. It then counts as not opened,
  // like one that was not found.
  if (view) {
    Place(*change, *target, *view);
    co_return;
  }
  Log::Error("The view " + target->Key +
             " cannot open: " + (error ? ErrorText(error) : "there is no view object \"" + target->Name + "\""));
  for (const Scene& scene : Scenes::All())
    if (scene.Name() == target->Name && std::find(before.begin(), before.end(), scene) == before.end())
      Scenes::Unload(scene);
}

Routine FlowManager::WaitWhileLoading(Ref<View> view, std::shared_ptr<const Change> change) {
  AwaitedView awaited{view->Key, view, Time::Now()};
  // If the view fails here there is nothing to wait for. LoadView still places it as long as it
  // lives.
  if (!Guarded(view, [&] { view->OnViewLoading(change->Request); })) co_return;
  while (view && view->IsLoading()) {
    NameIfSilent(awaited);
    co_await NextFrame();
  }
}

// The newest scene is the last.
Ref<View> FlowManager::FindLoaded(const ViewNode& target) const {
  Ref<View> found;
  for (const Ref<View>& view : Scenes::FindAll<View>()) {
    const bool isOpen =
        std::any_of(_viewStack.begin(), _viewStack.end(), [&](auto& open) { return open.Screen == view; });
    const bool isLeaving =
        std::any_of(_viewsToPop.begin(), _viewsToPop.end(), [&](auto& leaving) { return leaving.Screen == view; });
    // Open and leaving views are passed over because a reloaded screen has the same name as the
    // old one, which may still be there. Of several matches the last is kept.
    if (!isOpen && !isLeaving && view->OwnObject().Name() == target.Name) found = view;
  }
  return found;
}

void FlowManager::Place(const Change& change, const ViewNode& target, View& view) {
  const ActionNode& action = *change.Action;
  if (action.Reposition) {
    // The stack is counted before this view joins it, so a popup over a single screen is number 1.
    // Anything but a popup goes to depth 0.
    const float depth = action.Popup ? FlowRules::PopupDepth(_definitions.Depths, int(_viewStack.size())) : 0;
    view.OwnObject().SetLocalPosition({0, 0, depth});
  }
  // The scene is stored with the view, so CloseScene can unload it even when the view itself has
  // died.
  _viewStack.push_back({target.Key, view, action.Popup && action.Overlay, view.OwnObject().GetScene()});
}

// What led here first, then what was asked with, then the view's own.
FlowParameters FlowManager::ParametersForTop(const FlowParameters& request) const {
  FlowParameters parameters = {{ActionNode::FromParam, _lastActiveViewKey}};
  parameters.Add(request);
  if (const auto node = CurrentViewNode()) parameters.Add(node->Parameters);
  return parameters;
}

// Nothing was opened. Whoever lost the focus for it gets it back; without any screen the previous one opens again, or
// else the first. Nobody else would take a loading screen away.
void FlowManager::StandAgain(const FlowParameters& request) {
  if (IsLoadingScreenActive()) CoreServices::Get<ILoadingScreensService>()->HideScreen();
  if (!_viewStack.empty()) {
    const OpenView top = _viewStack.back();
    if (HasLeft(top.Screen)) {
      _current = std::make_shared<Change>();
      Await(_opening, {top}, GainingFocus, ParametersForTop(request));
    }
  } else if (_recoveries < 2) {
    ++_recoveries;
    const bool returns = _recoveries == 1 && _definitions.FindView(_lastActiveViewKey);
    const std::string& key = returns ? _lastActiveViewKey : _initialViewKey;
    if (_definitions.FindView(key)) OpenFirst(key);
  }
  ResumeTouches();
}

void FlowManager::ReopenLostView() {
  // During a change Display and MakeRoom deal with dead views themselves.
  if (IsBusy() || _viewStack.empty() || !IsLost(_viewStack.back().Screen)) return;
  DropDeadViews();
  RefreshOverlay();
  StandAgain({});
}

// Behind the top view, and only for popups that are open: over a screen that stands alone it would take all touches.
void FlowManager::RefreshOverlay() {
  const bool isShown = std::any_of(_viewStack.begin(), _viewStack.end(), [](auto& view) { return view.HasOverlay; });
  // Copied when a popup first needs it, then kept and just switched on and off.
  if (isShown && !_overlay && _overlayTemplate) _overlay = Copy(_overlayTemplate->Root(), {.Parent = OwnObject()});
  if (!_overlay) return;
  if (const Ref<View> top = CurrentView()) {
    const float topDepth = top->OwnObject().LocalPosition().z;
    _overlay->SetLocalPosition({0, 0, FlowRules::OverlayDepth(_definitions.Depths, CurrentViewNode().get(), topDepth)});
  }
  _overlay->SetActive(isShown);
}

void FlowManager::ShowLoadingScreen(const FlowParameters& parameters) {
  if (!_loadingScreen && _loadingTemplate)
    _loadingScreen = Copy(_loadingTemplate->Root(), {.Parent = OwnObject()}).GetBelow<LoadingScreen>(Inactive::Include);
  if (!_loadingScreen) return;
  _loadingScreen->OwnObject().SetParent(OwnObject(), Keep::Local);
  _loadingScreen->OwnObject().SetLocalPosition({0, 0, _definitions.Depths.Loading});
  const bool isShown = Guarded(_loadingScreen, [&] { _loadingScreen->Show(OnLoadingScreenShown, parameters); });
  if (!isShown) SetLoadingScreen({});  // it would be busy for ever
}

void FlowManager::SetLoadingScreen(Ref<LoadingScreen> screen) {
  // The comparison keeps a screen from being destroyed when it is set again. An empty reference
  // removes the current one.
  if (_loadingScreen && _loadingScreen != screen) DestroyLater(Ref<SceneObject>(_loadingScreen->OwnObject()));
  _loadingScreen = screen;
}

Routine FlowManager::HideLoadingScreen() {
  if (!_loadingScreen) co_return;
  // Read in advance, because the screen may be gone once it has hidden.
  const bool isDestroyed = _loadingScreen->DestroyOnHidden;
  _isHidingLoadingScreen = true;
  if (!Guarded(_loadingScreen, [&] { _loadingScreen->Hide(OnLoadingScreenHidden); })) SetLoadingScreen({});
  while (IsLoadingScreenBusy()) co_await NextFrame();
  if (isDestroyed) {
    // Lets go of the reference, so the next ShowLoadingScreen makes a fresh copy from the
    // template.
    _loadingScreen = nullptr;
    const Request<> release = Assets::ReleaseUnused();
    co_await release;
  }
  // Stays set until the memory is released too, not just until the screen is out of sight.
  _isHidingLoadingScreen = false;
}
