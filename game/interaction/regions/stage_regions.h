#pragma once
// StageRegions: which room of the floor, and which corner of it, the child looks at.
//
//   if (const auto regions = CoreServices::Get<StageRegions>()) room = regions->ActiveRoom();
//
// Each region has a hotspot; what it watches travels with the view. The region reached last is the active one. None has
// been reached when the floor opens: the tags are then without a name.
#include "game/scene/tags/tag.h"
#include "game/scene/triggers/hotspot.h"

TAG_SET(RegionTrackingTags, RegionTrackingObject, RegionTrackingRegion, RegionNone, SubRegionNone, RegionGloamery,
        RegionKitchen, RegionCorridor_MainFloor, SubRegionOven, SubRegionFridge, SubRegionSodaMachine,
        SubRegionDiningTable, SubRegionVendingMachine, SubRegionCozyTable, SubRegionSlushieMachine, SubRegionSofa,
        SubRegionBoombox, SubRegionStudy, SubRegionLockers, RegionHowlinaRoom, RegionVelvetineRoom, RegionBoltessaRoom,
        RegionCorridor_DormRoom, SubRegionCorridor_DormRoom, SubRegionVelvetine, SubRegionHangout, SubRegionDanceArea,
        SubRegionBoltessa, SubRegionHowlina, SubRegionCatwalk, SubRegionVanity);

// A hotspot with the tag of its region.
class RegionDefinition : public Component {
  DESCRIBED;

 public:
  Event<const Tag&> RegionStarted;
  const Tag& RegionID() const { return _regionID; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnHotspotStarted() { RegionStarted(_regionID); }
  Tag _regionID;
  Ref<Hotspot> _regionHotspot;
};

// Of some regions, the one that was reached last.
class RegionTracker : public Component {
  DESCRIBED;

 public:
  Event<const Tag&, const Tag&> RegionChanged;  // from, to
  const Tag& ActiveRegion() const { return _activeRegion; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnRegionStarted(const Tag& region);
  Tag _activeRegion;
  std::vector<Ref<RegionDefinition>> _regionDefinitions;
};

class StageRegions : public Component {
  DESCRIBED;

 public:
  Event<const Tag&, const Tag&> ActiveRoomChanged, ActiveSubregionChanged;  // from, to

  Tag ActiveRoom() const { return _roomTracker ? _roomTracker->ActiveRegion() : _fallbackRoom; }
  Tag ActiveSubregion() const { return _subregionTracker ? _subregionTracker->ActiveRegion() : _fallbackSubregion; }

 protected:
  void OnWake() override;

 private:
  void OnRoomChanged(const Tag& from, const Tag& to) { ActiveRoomChanged(from, to); }
  void OnSubregionChanged(const Tag& from, const Tag& to) { ActiveSubregionChanged(from, to); }

  Ref<RegionTracker> _roomTracker, _subregionTracker;
  Tag _fallbackRoom = RegionTrackingTags::RegionNone, _fallbackSubregion = RegionTrackingTags::SubRegionNone;
};
