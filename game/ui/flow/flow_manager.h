#pragma once
// FlowManager: the one way from screen to screen.
//
//   FlowManager::Instance().TriggerAction("GO_TO_MAIN_FLOOR", {{"SPAWN", "MainFloor_Kitchen"}});
//
// The action is looked up in the screen on top, then among those that count everywhere (flow_definitions.h). Views that
// must go close first; then the target's scene is loaded, placed and opened. Until it has opened, touches are off, and
// further requests are dropped, or kept if the action says so. Whatever fails on the way, a screen stands at the end
// and touches come back.
//
// Its observers are told after each change.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "assets/template.h"
#include "game/core/services/singleton.h"
#include "game/platform/system/back_button.h"
#include "game/ui/flow/flow_definitions.h"
#include "game/ui/flow/loading_screen.h"
#include "game/ui/flow/view.h"
#include "scene/scenes.h"

class CloudSyncListener;
enum class Orientation;

using OnViewDisplayed = std::function<void()>;

class IConfirmationDialog {
 public:
  virtual ~IConfirmationDialog() = default;
  virtual void Show() = 0;
};

class FlowManager : public SingletonComponent<FlowManager> {
  DESCRIBED;

 public:
  using SingletonComponent::Initialize;
  // Empty arguments keep what was there.
  void Initialize(const std::string& path, const std::string& overridesPath, const std::string& initialViewKey);
  void SetDefinitions(FlowDefinitions definitions);
  const FlowDefinitions& Definitions() const { return _definitions; }
  void Launch();  // opens the initial view
  void Launch(const std::string& path, const std::string& overridesPath, const std::string& initialViewKey);
  // Anew, with other definitions; the action follows when the initial view has opened.
  void LaunchWithAction(const std::string& path, const std::string& initialViewKey, bool clearsViews,
                        OnViewDisplayed displayed, const std::string& actionKey, const FlowParameters& parameters);
  // When the program began with another scene: that one gives way to the view that it belongs to, which opens first.
  // One that belongs to none stays as it is, without the flow.
  void LaunchFromScene(Scene scene);

  // True when a change has begun. `displayed` is called once the target has opened.
  bool TriggerAction(const std::string& actionKey, const FlowParameters& parameters = {},
                     OnViewDisplayed displayed = {}, SceneMode mode = SceneMode::Add);
  bool KnowsAction(std::string_view actionKey) const;  // here and now, and the view that it leads to
  bool IsBusy() const;
  static bool IsSettled();  // a screen stands, nothing covers or changes it, and fingers reach it
  // For whoever has taken the top view away by itself, and cannot lead on: it opens again.
  void ReopenLostView();

  Ref<View> CurrentView() const;
  std::shared_ptr<const ViewNode> CurrentViewNode() const;  // null if there is none, or it is not defined
  bool IsViewOnTheStack(std::string_view viewKey) const;
  const std::string& LastActiveViewKey() const { return _lastActiveViewKey; }
  const std::string& LastUsedActionKey() const { return _lastUsedActionKey; }

  // Handlers may name another view for an action. One that is not defined counts as none.
  Event<const ActionNode&, std::string&> RedirectAction;
  bool IsIgnoringTouches = true;  // during a change

  void SetOverlayTemplate(Handle<Template> overlay) { _overlayTemplate = std::move(overlay); }
  void SetLoadingScreenTemplate(Handle<Template> screen) { _loadingTemplate = std::move(screen); }
  Ref<LoadingScreen> GetLoadingScreen() const { return _loadingScreen; }  // none before it is needed
  void SetLoadingScreen(Ref<LoadingScreen> screen);                       // destroys the one before
  std::function<void()> OnLoadingScreenShown, OnLoadingScreenHidden;

  static void SetActiveScene(const View& view) { Scenes::SetActive(view.OwnObject().GetScene()); }
  static void ResetActiveScene();  // to that of the start
  void SetCloudSyncOnSceneChangeEnabled(bool isEnabled);

  Event<Orientation> OrientationChanged;
  void OnOrientationChange(const std::string& message);  // from the device: "PORTRAIT", or anything else

  // The device's back key, while touches are on. Whoever listens takes it; else the screen's definition says what it
  // does: ask whether to leave, or trigger an action.
  Event<> BackButtonReleased;
  void ClearBackButtonAction() { BackButtonReleased.Clear(); }
  Ref<IButton> GetBackButton() const { return _backButton; }
  void SetBackButton(Ref<IButton> button);
  void SetAppQuitConfirmationDialog(std::unique_ptr<IConfirmationDialog> dialog) { _quitDialog = std::move(dialog); }
  static bool IsTouchInputEnabled();

  // A sequence of the view has ended. Only views that are waited for count.
  void OnViewReported(View& view);
  // Touches come back when neither a change nor a loading screen needs them off. Both call it at their end.
  void ResumeTouches();

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDestroyed() override;

 private:
  struct OpenView {
    std::string Key;
    Ref<View> Screen;
    bool HasOverlay;
    Scene Home;
  };
  struct AwaitedView {
    std::string Key;
    Ref<View> Screen;
    float Since;
    bool IsNamed = false;  // in the log, for its silence
  };
  // What a view is told, and how it answers.
  struct Sequence {
    void (View::*Start)(const FlowParameters&);
    void (View::*Report)();
  };
  static constexpr Sequence Opening{&View::OpenView, &View::OnViewOpened},
      Closing{&View::CloseView, &View::OnViewClosed}, GainingFocus{&View::GainFocus, &View::OnFocusGain},
      LosingFocus{&View::LoseFocus, &View::OnFocusLost};
  struct Change {
    std::shared_ptr<const ActionNode> Action;
    FlowParameters Request;
    OnViewDisplayed Displayed;
    SceneMode Mode = SceneMode::Add;
  };
  struct QueuedAction {
    Change Asked;  // with the caller's own parameters
    std::shared_ptr<const ViewNode> Owner;
  };

  std::shared_ptr<const ActionNode> FindAction(std::string_view actionKey) const;
  std::vector<std::string> OpenKeys() const;
  bool Refuse();
  bool TriggerWhileBusy(const std::string& actionKey, const FlowParameters& parameters, OnViewDisplayed displayed,
                        SceneMode mode);
  void Await(std::vector<AwaitedView>& awaited, const std::vector<OpenView>& views, const Sequence& sequence,
             const FlowParameters& parameters);
  template <class Test>
  void StopAwaiting(std::vector<AwaitedView>& awaited, Test isMeant);
  void WatchAwaited(std::vector<AwaitedView>& awaited);
  static void NameIfSilent(AwaitedView& view);
  void EndChange(OnViewDisplayed displayed);  // a copy: it may begin the next change
  void CheckForQueuedActions(bool clears);

  // flow_launch.cpp
  void OpenFirst(const std::string& viewKey, OnViewDisplayed displayed = {});
  void HoldPicture(bool holds);
  void OnBackButtonReleased();

  // flow_display.cpp
  void StartDisplay();
  Routine Display(std::shared_ptr<const Change> change);
  Routine MakeRoom(std::shared_ptr<const Change> change, std::shared_ptr<const ViewNode> target);
  Routine LoadView(std::shared_ptr<const Change> change, std::shared_ptr<const ViewNode> target);
  Ref<View> FindLoaded(const ViewNode& target) const;
  std::shared_ptr<const ViewNode> TargetOf(const ActionNode& action) const;
  Routine WaitWhileLoading(Ref<View> view, std::shared_ptr<const Change> change);
  Routine HideLoadingScreen();
  void PopView(bool destroysNow);
  void DropDeadViews();
  void CloseLeftViews();
  static void CloseScene(const OpenView& view);
  void Place(const Change& change, const ViewNode& target, View& view);
  void RefreshOverlay();
  void ShowLoadingScreen(const FlowParameters& parameters);
  bool IsLoadingScreenBusy() const { return _loadingScreen && _loadingScreen->IsBusy(); }
  FlowParameters ParametersForTop(const FlowParameters& request) const;
  void StandAgain(const FlowParameters& request);

  FlowDefinitions _definitions;
  std::vector<OpenView> _viewStack;  // the lowest first
  std::vector<OpenView> _viewsToPop;
  std::vector<AwaitedView> _closing, _opening;
  std::vector<QueuedAction> _queuedActions;
  std::shared_ptr<const Change> _current;
  std::shared_ptr<const ViewNode> _viewNodeOnActionTriggered;
  std::string _initialViewKey, _lastActiveViewKey, _lastUsedActionKey;
  bool _isTriggeringAction = false, _isLoading = false;
  bool _isHidingLoadingScreen = false;
  bool _isReplayDue = false;  // a view has opened later than its display routine ended
  int _displays = 0;          // display routines that will look at the queue when they end
  int _recoveries = 0;        // since a screen stood
  Handle<Template> _overlayTemplate, _loadingTemplate;
  Ref<SceneObject> _overlay;
  Ref<LoadingScreen> _loadingScreen;
  Ref<IButton> _backButton;
  Ref<CloudSyncListener> _cloudSyncListener;
  std::unique_ptr<IConfirmationDialog> _quitDialog;
  bool _isPictureHeld = false;
};
