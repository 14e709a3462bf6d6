#include "game/interaction/solvers/solver_callback_receiver.h"

#include "game/scene/attachments/attachment_graph.h"
#include "object/type.h"

TYPE(SolverCallbackReceiver, "Vantor.VIX.InteractionSolvers.SolverCallbackReceiver") {
  type.Base<Component>();
  type.Event("ConfirmedInteraction", &SolverCallbackReceiver::ConfirmedInteraction);
  type.Event("StartedPreview", &SolverCallbackReceiver::StartedPreview);
  type.Event("EndedPreview", &SolverCallbackReceiver::EndedPreview);
  type.Event("ManuallyTriggered", &SolverCallbackReceiver::ManuallyTriggered);
}
TYPE(AnchoringSolverCallbackReceiver, "Vantor.VIX.Anchoring.AnchoringSolverCallbackReceiver") {
  type.Base<SolverCallbackReceiver>();
  type.Event("AnchorChanged", &AnchoringSolverCallbackReceiver::AnchorChanged);
}
