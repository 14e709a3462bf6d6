#include "game/interaction/regions/stage_regions.h"

#include "game/core/services/core_services.h"
#include "object/type.h"

void RegionDefinition::OnEnabled() {
  if (_regionHotspot) _regionHotspot->Started.Add(this, &RegionDefinition::OnHotspotStarted);
}
void RegionDefinition::OnDisabled() {
  if (_regionHotspot) _regionHotspot->Started.Remove(this, &RegionDefinition::OnHotspotStarted);
}

void RegionTracker::OnEnabled() {
  for (const Ref<RegionDefinition>& region : _regionDefinitions)
    if (region) region->RegionStarted.Add(this, &RegionTracker::OnRegionStarted);
}
void RegionTracker::OnDisabled() {
  for (const Ref<RegionDefinition>& region : _regionDefinitions)
    if (region) region->RegionStarted.Remove(this, &RegionTracker::OnRegionStarted);
}

void RegionTracker::OnRegionStarted(const Tag& region) {
  if (region == _activeRegion) return;
  const Tag from = std::exchange(_activeRegion, region);
  RegionChanged(from, region);
}

void StageRegions::OnWake() {
  CoreServices::Set<StageRegions>(this);
  if (_roomTracker) _roomTracker->RegionChanged.Add(this, &StageRegions::OnRoomChanged);
  if (_subregionTracker) _subregionTracker->RegionChanged.Add(this, &StageRegions::OnSubregionChanged);
}

TYPE(RegionDefinition, "Vantor.VIX.RegionTracking.RegionDefinition") {
  type.Base<Component>();
  type.Field("RegionID", &RegionDefinition::_regionID);
  type.Field("RegionHotspot", &RegionDefinition::_regionHotspot);
}
TYPE(RegionTracker, "Vantor.VIX.RegionTracking.RegionTracker") {
  type.Base<Component>();
  type.Field("RegionDefinitions", &RegionTracker::_regionDefinitions);
}
TYPE(StageRegions, "Vantor.VIX.RegionTracking.StageRegions") {
  type.Base<Component>();
  type.Field("RoomTracker", &StageRegions::_roomTracker);
  type.Field("FallbackRoom", &StageRegions::_fallbackRoom);
  type.Field("SubregionTracker", &StageRegions::_subregionTracker);
  type.Field("FallbackSubregion", &StageRegions::_fallbackSubregion);
}
