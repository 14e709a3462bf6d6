// TagSolver, RejectedAnchoringSolver: compatible with things of certain tags, and never put anything down there. The
// first one lets others react to the drop; the second one shows that the thing does not belong there, and keeps it from
// the solvers behind it.
#include "game/interaction/solvers/solver.h"
#include "game/interaction/solvers/solver_callback_receiver.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/type.h"

class TagSolver : public ISolver {
  DESCRIBED;

 public:
  void Initialize(SceneObject&, Ref<VisualHandler> visuals) override { Visuals = visuals; }
  bool IsCompatible(const SolverInput& input) override {
    const Ref<SceneObject> target = input.Hit ? input.Hit.Target() : nullptr;
    return target && _tagComparison.AreTagsMatching(*target);
  }
  bool ValidateInteraction(const SolverInput&) override { return true; }
  void StartPreview() override {
    if (_callbackReceiver) _callbackReceiver->StartPreview();
  }
  void EndPreview() override {
    if (_callbackReceiver) _callbackReceiver->EndPreview();
  }
  bool ConfirmInteraction() override {
    if (_callbackReceiver) _callbackReceiver->ConfirmInteraction(false);
    return false;
  }
  void ClearInformation() override {}

 protected:
  Ref<VisualHandler> Visuals;

 private:
  TagComparison _tagComparison;
  Ref<SolverCallbackReceiver> _callbackReceiver;
};

class RejectedAnchoringSolver : public TagSolver {
 public:
  bool ValidateInteraction(const SolverInput&) override {
    if (!Visuals) return true;
    Visuals->SetOutlineColor(InteractionColor::Invalid, true);
    Visuals->SetShadowStatus(true);
    return true;
  }
};

TYPE(TagSolver, "Vantor.VIX.InteractionSolvers.TagSolver") {
  type.Field("TagComparison", &TagSolver::_tagComparison);
  type.Field("CallbackReceiver", &TagSolver::_callbackReceiver);
}
TYPE(RejectedAnchoringSolver, "Vantor.VIX.Anchoring.RejectedAnchoringSolver") { type.Base<TagSolver>(); }
