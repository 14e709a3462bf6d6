#pragma once
// What covers a change of screens whose action asks for it. The flow manager waits while it is busy.
#include <functional>
#include <vector>

#include "game/ui/flow/flow_parameters.h"
#include "scene/component.h"

class LoadingScreen : public Component {
  DESCRIBED;

 public:
  bool DestroyOnHidden = false, DeactivateAfterLoading = true;

  virtual bool IsBusy() const { return _isBusy; }
  virtual void Show(std::function<void()> shown, const FlowParameters& parameters);
  virtual void Hide(std::function<void()> hidden);

 protected:
  const FlowParameters& Parameters() const { return _parameters; }  // of the last Show
  virtual void StartShowSequence() { OnShown(); }                   // ends in OnShown
  virtual void StartHideSequence() { OnHidden(); }                  // ends in OnHidden
  virtual void OnShown();
  virtual void OnHidden();
  void OnDestroyed() override;

 private:
  std::vector<std::function<void()>> _shown, _hidden;
  FlowParameters _parameters;
  bool _isBusy = false;
};
