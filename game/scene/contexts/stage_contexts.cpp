/*
 * Keeps a stack of named contexts of which only the top one is active, and tells listeners of each
 * push and pop. A handler component subscribes while it is enabled and sorts these changes into
 * its own events, for one ID or for all. IDs are compared without regard to case.
 */
#include "game/scene/contexts/stage_contexts.h"

#include "data/text.h"
#include "game/core/services/core_services.h"
#include "object/type.h"

static bool IsSame(const std::string& id, const std::string& otherID) {
  return Compare(id, otherID, TextOrder::IgnoreCase) == 0;
}

bool StageContextService::IsActive(const StageContext& context) const {
  return !_contexts.empty() && IsSame(_contexts.back().ID, context.ID);
}

void StageContextService::PushContext(StageContext context) {
  // A copy is passed, because a listener that pushes or pops would change the vector under a
  // reference.
  if (!_contexts.empty()) ContextChanged(StageContext(_contexts.back()), ContextChangeType::Suspended);
  // On the stack before it is announced, so that IsActive already holds for it when listeners ask.
  _contexts.push_back(context);
  ContextChanged(context, ContextChangeType::Entered);
}

std::optional<StageContext> StageContextService::PopContext() {
  if (_contexts.empty()) return std::nullopt;
  // Taken off before the exit is told, so that listeners no longer find it on the stack.
  const StageContext exited = std::move(_contexts.back());
  _contexts.pop_back();
  ContextChanged(exited, ContextChangeType::Exited);
  if (!_contexts.empty()) ContextChanged(StageContext(_contexts.back()), ContextChangeType::Resumed);
  return exited;
}

void StageContextService::Dispose() {
  // Contexts that are still open are dropped without an exit being told.
  ContextChanged.Clear();
  _contexts.clear();
}

bool IsRoomLoading() {
  // Without the service no room counts as loading.
  const auto contexts = CoreServices::Get<IStageContextService>();
  return contexts && contexts->IsActive({"Loading"});
}

void StageContextHandler::OnEnabled() {
  _service = CoreServices::Get<IStageContextService>();
  if (!_service) return;
  _service->ContextChanged.Add(this, &StageContextHandler::OnContextChanged);
  // The current context may have been pushed long before, and it is passed on as Entered even if
  // it was last resumed.
  if (!_service->Contexts().empty())
    OnContextChanged(StageContext(_service->Contexts().back()), ContextChangeType::Entered);
}

void StageContextHandler::OnDisabled() {
  if (_service) _service->ContextChanged.Remove(this, &StageContextHandler::OnContextChanged);
}

void StageContextHandler::OnContextChanged(const StageContext& context, ContextChangeType change) {
  if (!_contextID.empty() && !IsSame(_contextID, context.ID)) return;
  switch (change) {
    case ContextChangeType::None: return;
    case ContextChangeType::Entered: return ContextEntered(context);
    case ContextChangeType::Exited: return ContextExited(context);
    case ContextChangeType::Resumed: return ContextResumed(context);
    case ContextChangeType::Suspended: return ContextSuspended(context);
  }
}

TYPE(StageContext, "Vantor.Game.StageContexts.StageContext") { type.Field("ID", &StageContext::ID); }

TYPE(StageContextHandler, "Vantor.Game.StageContexts.StageContextHandler") {
  type.Base<Component>();
  type.Field("ContextID", &StageContextHandler::_contextID);
  type.Event("ContextEntered", &StageContextHandler::ContextEntered);
  type.Event("ContextExited", &StageContextHandler::ContextExited);
  type.Event("ContextResumed", &StageContextHandler::ContextResumed);
  type.Event("ContextSuspended", &StageContextHandler::ContextSuspended);
}
