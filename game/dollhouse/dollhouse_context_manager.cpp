// DollhouseContextManager: the floor is loading until its stage has loaded; then it is played in, and its camera sees.
// It is switched on when the stage is the active one.
#include "game/core/services/core_services.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/scene/registry/registry_service.h"
#include "game/scene/theatre/theatre_service.h"
#include "object/log.h"
#include "object/type.h"
#include "render/camera.h"

class DollhouseContextManager : public Component {
 protected:
  void OnEnabled() override {
    if (const auto theatre = CoreServices::Get<ITheatreService>()) _stage = theatre->ActiveStage();
    if (_stage) _stage->Loaded.Add(this, &DollhouseContextManager::OnStageLoaded);
    if (const auto contexts = CoreServices::Get<IStageContextService>()) contexts->PushContext({"Loading"});
  }
  void OnDisabled() override {
    if (_stage) _stage->Loaded.Remove(this, &DollhouseContextManager::OnStageLoaded);
  }

 private:
  void OnStageLoaded() {
    _stage->Loaded.Remove(this, &DollhouseContextManager::OnStageLoaded);
    if (const auto contexts = CoreServices::Get<IStageContextService>()) {
      if (IsRoomLoading()) {
        contexts->PopContext();
      } else {
        Log::Error("Trying to pop Loading context while it is not active. Revisit flow.", this);
      }
      contexts->PushContext({"Dollhouse"});
    }
    if (const Ref<Camera> camera = RoomCamera()) camera->SetEnabled(true);
  }

  Ref<IStage> _stage;
};

TYPE(DollhouseContextManager, "Vantor.VIX.DollhouseContextManager") { type.Base<Component>(); }
