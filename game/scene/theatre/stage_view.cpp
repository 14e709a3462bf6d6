#include "game/scene/theatre/stage_view.h"

#include "assets/assets.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/app_initializer.h"
#include "game/core/time/delay_call.h"
#include "game/scene/theatre/stage.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(StageView, "Vantor.Theatre.StageView") {
  type.Base<View>();
  type.Field("Stage", &StageView::_stage);
}

static void SwitchMainCamera(bool isActive) {
  if (CameraManager::IsInstanceNull()) return;
  if (const Ref<Camera> camera = CameraManager::Instance().MainCamera()) camera->OwnObject().SetActive(isActive);
}

void StageView::OnWake() {
  View::OnWake();
  if (!_stage) _stage = GetComponent<Stage>();
}

// Its scene may have been opened by itself, without any screens around. Where the game is still starting, its flow will
// open the scene once more.
void StageView::OnStart() {
  View::OnStart();
  if (FlowManager::IsInstanceNull() && Scenes::FindAll<AppInitializer>().empty()) OnViewLoaded({});
}

void StageView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  Scenes::SetActive(OwnObject().GetScene());
  if (const auto theatre = CoreServices::Get<ITheatreService>()) theatre->SetActiveStage(_stage);
  _hasLeft = false;
  if (_stage) {
    const std::string* place = parameters.Find<std::string>(InitialSpawnPointKey);
    if (place && !place->empty()) _stage->InitialSpawnPointID = *place;
    _stage->Loaded.Add(this, &StageView::OnStageLoaded);
    _stage->Load();
  }
  SwitchMainCamera(false);
}

void StageView::OnStageLoaded() {
  _stage->Loaded.Remove(this, &StageView::OnStageLoaded);
  // After its first picture, while the curtain is still down: only loading needed so much.
  DelayCall::ByOneFrame(this, [] { Assets::ReleaseUnused(Assets::FreedMemory::Returned); });
  if (const auto screens = CoreServices::Get<ILoadingScreensService>()) screens->HideScreen();
}

void StageView::OnViewClosed() {
  if (!_stage || _hasLeft) return View::OnViewClosed();
  _stage->Unloaded.Add(this, &StageView::OnStageUnloaded);
  _stage->Unload();
}

void StageView::OnStageUnloaded() {
  _stage->Unloaded.Remove(this, &StageView::OnStageUnloaded);
  _hasLeft = true;
  SwitchMainCamera(true);
  View::OnViewClosed();
}
