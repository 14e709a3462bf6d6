#pragma once
// AgeGateView: the screen that an AgeGateBuilder opens. It decides which kind of question is asked, and tells the
// caller how it ended.
#include <functional>
#include <optional>

#include "game/grownups/gate/age_gate_builder.h"
#include "game/grownups/gate/one_finger.h"
#include "game/ui/dialogs/vui_view.h"
#include "object/random.h"

class IAgeGateViewUi;

class AgeGateView : public VUIView {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OpenView(const FlowParameters& parameters) override;
  void CloseView(const FlowParameters& parameters) override;
  void OnViewClosed() override;

 protected:
  void OnWake() override;
  void OnUpdate() override { ReportResult(); }
  void OnDestroyed() override;

  // Where neither the configuration nor the caller says anything.
  virtual AgeGateChallengeType GetChallengeType() const { return AgeGateChallengeType::Default; }
  virtual int MaxAttempts() const { return 0; }            // 0: as many as the question takes
  virtual void OnResult(AgeGateChallengeResult result) {}  // an answer that ends it, or the close button
  Ref<AgeGate> GetAgeGate() const { return _ageGate; }

 private:
  void TakeOptions(const FlowParameters& parameters);
  AgeGateChallengeType DetermineAgeGateType(const FlowParameters& parameters) const;
  AgeGateChallengeType ConfiguredType(const FlowParameters& parameters, bool isForced) const;
  void OnAgeGateResultReceived(AgeGateChallengeResult result);
  void ReportResult();
  void OnCloseButtonReleased();
  void CountSuccess() const;
  void RestoreRandom();

  Ref<AgeGate> _ageGate;
  Ref<IAgeGateViewUi> _ui;
  std::function<void()> _opened;
  std::function<void(AgeGateChallengeResult)> _closed;
  AgeGateChallengeResult _result = AgeGateChallengeResult::Cancelled;
  bool _isResultDue = false;  // it was heard while another screen covered this one
  std::any _viewLoadedParameters;
  std::string _firingLocation, _location;
  std::optional<Random::State> _randomState;
  OneFinger _oneFinger;
};
