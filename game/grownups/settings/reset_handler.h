#pragma once
// ResetHandler: lets grown-ups begin the game anew, after a question.
//
//   SettingsConfiguration::ResetHandler = std::make_unique<ResetHandler>(Handler<>{this, &House::Empty});
#include "object/event.h"

class ResetHandler : public Object {
 public:
  explicit ResetHandler(const Handler<>& action) { Actions.Add(action); }
  Event<> Actions;
  void ShowConfirmationPrompt();

 private:
  void OnConfirmed();
};
