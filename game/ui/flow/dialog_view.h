#pragma once
// DialogView: a question whose words come with the action that opens it, on letters that stand in its scene.
//
//   TriggerAction("ASK", {{"MESSAGE", "REALLY"}, {"YES_BUTTON", "YES"}, {"IS_LOCALIZED", true}})
//
// TITLE and MESSAGE have places of their own; one of them alone stands in a third. Both lines of "a\nb" are shown.
#include "game/ui/flow/view.h"

class WorldText;

class DialogView : public View {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;

 protected:
  void OnWake() override;
  virtual std::string GetText(const FlowParameters& parameters, std::string_view key) const;  // "" if absent
  virtual void SetText(Ref<WorldText> letters, const std::string& text);  // an empty one leaves what was there

 private:
  Ref<WorldText> _title, _message, _singleMessage, _yesButton, _noButton;
};
