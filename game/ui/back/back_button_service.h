#pragma once
// Who gets the device's back key. The handler with the highest priority does, and nobody else; without any handler the
// flow does what the screen's definition says.
//
//   "ViewFocusBackButtonHandler": { "ViewKey": "DRESS_UP" }
//   "wire": [{ "on": "ViewFocusBackButtonHandler.BackButtonPressed", "call": "Panel.Hide" }]
#include <vector>

#include "game/core/startup/initializer.h"
#include "game/touch/components/button_component.h"
#include "game/ui/flow/view_events.h"

class VUIButton;

class IBackButtonHandler {
 public:
  virtual ~IBackButtonHandler() = default;
  virtual int Priority() const = 0;
  virtual void OnBackButtonPressed() = 0;
};

class BackButtonService : public Object {
 public:
  void AddBackButtonHandler(Ref<IBackButtonHandler> handler);  // once
  void RemoveBackButtonHandler(Ref<IBackButtonHandler> handler);

 private:
  void OnBackButtonReleased();
  std::vector<Ref<IBackButtonHandler>> _handlers;  // the highest priority last
};

// Takes the key while its view is the one in front.
class ViewFocusBackButtonHandler : public Component, public IBackButtonHandler {
  DESCRIBED;

 public:
  Event<> BackButtonPressed;

  int Priority() const override { return _priority; }
  void SetPriority(int priority) { _priority = priority; }  // counts from the next time the view is in front
  void OnBackButtonPressed() override { BackButtonPressed(); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnViewGameEvent(const ViewGameEvent& event);
  void Register(bool isInFocus);
  std::string _viewKey;
  int _priority = 0;
};

// Presses a button of the screen.
class UIBackButtonHandler : public ViewFocusBackButtonHandler {
  DESCRIBED;

 public:
  void OnBackButtonPressed() override;

 private:
  Ref<VUIButton> _vuiButton;
  Ref<Vantor::TouchInput::IButton> _uiButton;  // one that stands in the room, if there is no other
};

class BackButtonServiceInitializer : public ScriptableInitializer {
 public:
  void Initialize() override;
};
