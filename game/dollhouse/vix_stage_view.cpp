#include "game/dollhouse/vix_stage_view.h"

#include <cmath>
#include <optional>

#include "game/scene/registry/registry_service.h"
#include "game/scene/spawning/stage_spawn_point.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/tagged_locator.h"
#include "game/scene/theatre/narrow_picture.h"
#include "game/scene/theatre/stage.h"
#include "loop/session.h"
#include "object/type.h"
#include "render/camera.h"

static Vec3 s_cachedProbePosition;
static const SessionReset s_vixStageViewReset([] { s_cachedProbePosition = {}; });

// A value that is no text clears it.
static void Take(const FlowParameters& parameters, std::string_view key, std::string& value) {
  if (!parameters.Find(key)) return;
  const std::string* text = parameters.Find<std::string>(key);
  value = text ? *text : "";
}

void VIXStageView::OnViewLoaded(const FlowParameters& parameters) {
  StageView::OnViewLoaded(parameters);
  const Ref<IStageProbe> probe = OwnStage() ? OwnStage()->Probe() : nullptr;
  if (parameters.Find("RELOAD_PROBE_POSITION")) {
    if (probe) probe->SetPosition(s_cachedProbePosition);
  } else if (const std::string* spawnId = parameters.Find<std::string>("SPAWN_POINT")) {
    SetSpawnPosition(*spawnId);
  }
  Take(parameters, "ELEVATOR_ATTACHED_CHARACTER_ID", _elevatorAttachedCharacterID);
  Take(parameters, "ELEVATOR_ATTACHED_CHARACTER_PROXIE_GUID", _elevatorAttachedCharacterProxieGUID);
  _isElevatorArriving = parameters.Find("IS_ELEVATOR_ARRIVING") != nullptr;
  const bool isNewHere = !_isElevatorArriving && !parameters.Find("RELOAD_PROBE_POSITION");
  if (isNewHere && OwnStage()) OwnStage()->Loaded.Add(this, &VIXStageView::BeginWithDoll);
  if (_playMode) _playMode->SetActive(true);
}

void VIXStageView::SetSpawnPosition(std::string_view spawnId) {
  const Ref<IStageProbe> probe = OwnStage() ? OwnStage()->Probe() : nullptr;
  if (!probe) return;
  for (const Ref<IStageSpawnPoint>& point : GetAllBelow<IStageSpawnPoint>())
    if (point->ID() == spawnId) probe->SetPosition(point->GetSettings().Position);
}

void VIXStageView::BeginWithDoll() {
  OwnStage()->Loaded.Remove(this, &VIXStageView::BeginWithDoll);
  static const TaggedSceneObjectLocator s_dolls;
  const Ref<Camera> eye = RoomCamera();
  if (!eye) return;
  std::optional<Vec3> nearest;
  bool isAnySeen = false;
  const auto way = [&](Vec3 place) { return std::abs(place.x - eye->OwnObject().Position().x); };
  s_dolls.ForEach(CharacterTags::Character, [&](const Ref<SceneObject>& doll) {
    const Vec3 place = doll->Position();
    isAnySeen = isAnySeen || IsDollInPicture(place);
    if (way(place) < (nearest ? way(*nearest) : HalfRoom)) nearest = place;
  });
  if (nearest && !isAnySeen) BringIntoPicture(*nearest);
}

void VIXStageView::CloseView(const FlowParameters& parameters) {
  if (const Ref<IStageProbe> probe = OwnStage() ? OwnStage()->Probe() : nullptr)
    s_cachedProbePosition = probe->Position();
  // The rest is seen by nobody.
  if (const Ref<Camera> camera = RoomCamera()) camera->SetEnabled(false);
  StageView::CloseView(parameters);
}

void VIXStageView::OnElevatorArrived() {
  _isElevatorArriving = false;
  _elevatorAttachedCharacterProxieGUID.clear();
}

TYPE(VIXStageView, "Vantor.VIX.VIXStageView") {
  type.Base<StageView>();
  type.Field("PlayMode", &VIXStageView::_playMode);
  type.Method("OnElevatorArrived", &VIXStageView::OnElevatorArrived);
}
