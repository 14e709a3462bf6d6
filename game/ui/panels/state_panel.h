#pragma once
// StatePanel: an element with any number of states, each entered by a transition of its own.
//
//   "StatePanel": { "ID": "Tray", "ShownTransitionOnStart": "Hidden", "Transitions": [
//       { "ID": "Shown", "Asset": "UI/SlideIn" }, { "ID": "Half", "Asset": "UI/SlideHalf" }, ... ] }
//
// "Shown" and "Hidden" are those of Show and Hide.
#include <string>
#include <string_view>
#include <vector>

#include "game/ui/elements/ui_element.h"

class StatePanel : public Component, public IUIElement {
  DESCRIBED;

 public:
  struct Transition {
    std::string ID;
    Handle<TransitionAsset> Asset, AssetInstance;  // as authored; its own copy
  };

  Event<Ref<StatePanel>, const std::string&> TransitionStarted, TransitionComplete;  // with the state

  const std::string& ID() const override { return _id; }
  const std::string& CurrentTransitionID() const { return _currentTransitionID; }
  void Show() override { TransitionTo("Shown"); }
  void Hide() override { TransitionTo("Hidden"); }
  void TransitionTo(std::string transitionID);  // what runs is completed first

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override { _transitions.clear(); }

 private:
  Handle<TransitionAsset> Find(std::string_view id) const;
  void OnTransitionCompleted();

  std::string _id, _shownTransitionOnStart, _currentTransitionID;
  std::vector<Transition> _transitions;
};
