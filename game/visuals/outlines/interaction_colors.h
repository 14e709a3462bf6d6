#pragma once
// What the colour of an outline says: what would happen if the child let go now.
//
//   if (const auto visuals = CoreServices::Get<InteractionVisualsService>())
//     const ColorPair colors = visuals->Controls()->GetColor(InteractionColor::Mergeable);
#include "assets/asset.h"
#include "object/maths.h"
#include "scene/component.h"

enum class InteractionColor {
  Valid = 0,
  Invalid = 1,
  Anchorable = 2,
  Mergeable = 3,
  Destructible = 4,
  Indestructible = 5,
  StationaryAnchor = 6,
  StationaryMerge = 7
};

struct ColorPair {
  Color FirstColor{0, 0, 0, 0}, SecondColor{0, 0, 0, 0};
};

class InteractionColorControls : public Asset {
  DESCRIBED;

 public:
  ColorPair GetColor(InteractionColor kind) const;  // nothing to be seen for a kind that there is not

 private:
  static constexpr ColorPair Green{{0, 1, 0, 1}, {0, 1, 0, 1}}, Red{{1, 0, 0, 1}, {1, 0, 0, 1}};
  ColorPair _valid = Green, _invalid = Red, _anchorable = Green, _mergeable = Green, _destructible = Green,
            _indestructible = Red, _stationaryAnchor = Green, _stationaryMerge = Green;
};

// Stands in the room, and is a service while it is switched on.
class InteractionVisualsService : public Component {
  DESCRIBED;

 public:
  bool IsDebugging = false;
  const Handle<InteractionColorControls>& Controls() const {
    return IsDebugging ? _debugInteractionColorControls : _interactionColorControls;
  }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Handle<InteractionColorControls> _interactionColorControls, _debugInteractionColorControls;
};
