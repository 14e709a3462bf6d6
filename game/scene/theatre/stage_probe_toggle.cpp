#include "game/scene/theatre/stage_probe_toggle.h"

#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/scene/theatre/theatre_service.h"
#include "loop/time.h"

StageProbeToggle::StageProbeToggle(const std::vector<std::string>& layers) {
  const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
  for (const std::string& id : layers) {
    const Ref<IStageLayer> layer = theatre ? theatre->TryGetLayerByID(id) : nullptr;
    if (!layer) continue;
    for (const Ref<IProxyProbe>& probe : layer->Probes())
      if (probe) _probes.push_back({probe, probe->ActiveDistance(), probe->LoadedDistance()});
  }
}

void StageProbeToggle::DeactivateProbes() {
  for (const ProbeDistanceData& data : _probes) {
    if (!data.Probe) continue;
    data.Probe->SetActiveDistance(0);
    data.Probe->SetLoadedDistance(0);
  }
}

void StageProbeToggle::ActivateProbes() {
  for (const ProbeDistanceData& data : _probes) {
    if (!data.Probe) continue;
    data.Probe->SetLoadedDistance(data.LoadedDistance);
    data.Probe->SetActiveDistance(data.ActiveDistance);
  }
  _enabledFrame = Time::Frame();
}

bool StageProbeToggle::ProbesActivated() const {
  return Time::Frame() > _enabledFrame && std::all_of(_probes.begin(), _probes.end(), [](const auto& data) {
           return !data.Probe || data.Probe->Status().IsLoaded();
         });
}
