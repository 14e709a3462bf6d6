#pragma once
// A change of screens behind a loading screen. The screen that opens next takes it away.
//
//   LoadingScreenTransitionOperation::Execute("GO_TO_MAIN_MENU");
//
// Nobody has to keep an operation: it lives until its last step. Where a step has nothing to wait for, the next one
// follows; the loading screen goes again when the action cannot be done.
#include <memory>
#include <string>

#include "game/ui/flow/flow_parameters.h"
#include "object/object.h"

class LoadingScreenTransitionOperation : public Object {
 public:
  // An empty action only shows the screen; an empty screen id means the default one. False if nothing will happen.
  static bool Execute(std::string action, FlowParameters parameters = {}, const std::string& screenID = {});

 protected:
  static bool Run(std::unique_ptr<LoadingScreenTransitionOperation> operation, std::string action,
                  FlowParameters parameters, const std::string& screenID);
  virtual void OnLoadingScreenShown() { TriggerAction(); }
  void TriggerAction();  // as soon as no other change runs
  const std::string& Action() const { return _action; }
  FlowParameters _parameters;

 private:
  bool Begin(std::string action, FlowParameters parameters, const std::string& screenID);
  void OnShown();
  void End();
  std::string _action;
};
