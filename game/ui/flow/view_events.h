#pragma once
// ViewGameEvent: news of screens that open, close, gain or lose the focus, for code that knows nothing of the flow.
//
//   GameEventDispatcher::AddEventHandler<ViewGameEvent>(this, &Reminder::OnViewGameEvent);
//
// Screens send it that have a ViewEventsSender, as the base template of screens does.
#include "game/ui/flow/view.h"

enum class ViewEventType { ViewOpened = 1, ViewClosed = 2, FocusGained = 3, FocusLost = 4 };

struct ViewGameEvent {
  ViewEventType EventType;
  Ref<::View> View;
};

// The flow has counted the change when its listeners hear of it.
class ViewEventsSender : public ViewComponent {
 public:
  void OnViewOpened() override { Send(ViewEventType::ViewOpened); }
  void OnViewClosed() override { Send(ViewEventType::ViewClosed); }
  void OnFocusGain() override { Send(ViewEventType::FocusGained); }
  void OnFocusLost() override { Send(ViewEventType::FocusLost); }

 private:
  void Send(ViewEventType type);
};

// Events for wiring in data, when its object wakes and each time it is switched on.
class ViewInitializer : public Component {
  DESCRIBED;

 public:
  Event<> Awake, Enabled;

 protected:
  void OnWake() override { Awake(); }
  void OnEnabled() override { Enabled(); }
};
