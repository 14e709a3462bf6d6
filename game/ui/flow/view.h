#pragma once
// View: one screen. It stands in a scene of its own, on an object that bears the scene's name.
//
//   class MainMenuView : public View {
//     void StartOpeningSequence() override { _entry->Completed.Add(this, &View::OnViewOpened); _entry->Play(); }
//   };
//
// The flow manager opens, covers, uncovers and closes views. Each started sequence ends in exactly one report
// (OnViewOpened, OnFocusGain, OnViewClosed, OnFocusLost), at once or later; until then no other screen can be asked
// for.
#include <optional>
#include <string>
#include <vector>

#include "game/core/services/observers.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/flow/flow_parameters.h"

class ViewComponent;

enum class ViewStateId { Loaded = 0, Opening = 1, Opened = 2, Closing = 3, Closed = 4, FocusLosing = 5, FocusLost = 6 };

// Its observers are told of each step, with the parameters.
class View : public SubjectObserver {
  DESCRIBED;

 public:
  std::string Key;                         // given by the flow
  std::string FromViewKey, FromActionKey;  // what led here

  ViewStateId State() const { return _state; }
  const FlowParameters& Parameters() const { return _parameters; }
  const std::vector<Ref<ViewComponent>>& ViewComponents() const { return _viewComponents; }

  // While it is loading the change waits: it is neither placed nor opened.
  bool IsLoading() const { return _isLoading; }
  void StartLoading() { _isLoading = true; }
  void StopLoading() { _isLoading = false; }

  virtual bool HandlesQueuedActions() const { return true; }
  virtual bool InitialLoadingState() const { return false; }

  // ---- What the flow manager says. Overrides call these. ----
  virtual void OnViewLoading(const FlowParameters& parameters);
  virtual void OnViewLoaded(const FlowParameters& parameters);
  virtual void OpenView(const FlowParameters& parameters);
  virtual void GainFocus(const FlowParameters& parameters);  // what covered it is gone
  virtual void CloseView(const FlowParameters& parameters);
  virtual void LoseFocus(const FlowParameters& parameters);
  virtual void HandleAction(const std::string& actionKey, const FlowParameters& parameters);     // it was open already
  virtual bool OnTriggerAction(const std::string& actionKey, const FlowParameters& parameters);  // false refuses

  // ---- Reports ----
  virtual void OnViewOpened();
  virtual void OnFocusGain();
  virtual void OnViewClosed();
  virtual void OnFocusLost();

 protected:
  virtual void StartOpeningSequence();
  virtual void StartFocusGainingSequence();
  virtual void StartClosingSequence();
  virtual void StartFocusLosingSequence();
  void InitViewComponents();
  void OnWake() override;

 private:
  void Enter(ViewStateId state, const FlowParameters& parameters);
  void Report(ViewStateId state);
  void StartTelemetry();
  void EndTelemetry();
  template <class Call>
  void ForEachComponent(Call call);

  ViewStateId _state = ViewStateId::Closed;
  bool _isLoading = false;
  FlowParameters _parameters;
  std::vector<Ref<ViewComponent>> _viewComponents;
  std::optional<TelemetryContext> _telemetryContext;
};

// A part of a screen that hears what its view hears; on the view's object or below.
class ViewComponent : public SubjectObserver {
  DESCRIBED;

 public:
  Ref<View> CurrentView;

  virtual bool OnTriggerAction(const std::string& actionKey, const FlowParameters& parameters) { return true; }
  virtual void CloseView(const FlowParameters& parameters) {}
  virtual void GainFocus(const FlowParameters& parameters) {}
  virtual void HandleAction(const std::string& actionKey, const FlowParameters& parameters) {}
  virtual void LoseFocus(const FlowParameters& parameters) {}
  virtual void OnFocusGain() {}
  virtual void OnFocusLost() {}
  virtual void OnViewClosed() {}
  virtual void OnViewLoaded(const FlowParameters& parameters) {}
  virtual void OnViewOpened() {}
  virtual void OpenView(const FlowParameters& parameters) {}
  virtual void OnViewLoading(const FlowParameters& parameters) {}
  virtual void StartClosingSequence() {}
  virtual void StartFocusGainingSequence() {}
  virtual void StartFocusLosingSequence() {}
  virtual void StartOpeningSequence() {}

 protected:
  void OnDestroyed() override;
};
