#pragma once
// Stage contexts: what the child does in a room right now: "Loading", "Dollhouse", "CharacterEditor". Entering a
// context suspends the one before, which goes on when the new one ends.
//
//   contexts->PushContext({"CharacterEditor"});
//   if (contexts->IsActive({"Dollhouse"})) ...                 // false until PopContext
//
// Each room brings its own service, so nothing of this outlasts a room.
#include <optional>
#include <string>
#include <vector>

#include "game/core/services/disposable.h"
#include "object/event.h"
#include "scene/component.h"

struct StageContext {
  std::string ID;  // letter case does not matter
};

enum class ContextChangeType { None, Entered, Exited, Resumed, Suspended };

class IStageContextService {
 public:
  virtual ~IStageContextService() = default;
  Event<const StageContext&, ContextChangeType> ContextChanged;

  virtual const std::vector<StageContext>& Contexts() const = 0;  // the current one is the last
  virtual bool IsActive(const StageContext& context) const = 0;   // a suspended one is not
  virtual void PushContext(StageContext context) = 0;
  virtual std::optional<StageContext> PopContext() = 0;  // none if there was none
};

bool IsRoomLoading();  // until everything stands in its place: what moves before that, no child has moved

class StageContextService : public Object, public IStageContextService, public IDisposable {
 public:
  const std::vector<StageContext>& Contexts() const override { return _contexts; }
  bool IsActive(const StageContext& context) const override;
  void PushContext(StageContext context) override;
  std::optional<StageContext> PopContext() override;
  void Dispose() override;  // nobody hears of it

 private:
  std::vector<StageContext> _contexts;
};

// Tells its object of one context, or of all.
//
//   "StageContextHandler": { "ContextID": "Dollhouse" }
//   "wire": [{ "on": "StageContextHandler.ContextSuspended", "call": "Trays/SceneObject.SetActive", "with": false }]
//
// While switched on; a context that is current then counts as entered.
class StageContextHandler : public Component {
  DESCRIBED;

 public:
  Event<const StageContext&> ContextEntered, ContextExited, ContextResumed, ContextSuspended;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnContextChanged(const StageContext& context, ContextChangeType change);

  std::string _contextID;  // empty: all
  Ref<IStageContextService> _service;
};
