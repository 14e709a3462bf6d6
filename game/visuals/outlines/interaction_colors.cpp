/*
 * Maps each kind of interaction to a pair of colours and makes the service that holds such tables
 * available. The pairs are authored in an InteractionColorControls asset, and GetColor picks one
 * by kind. InteractionVisualsService refers to two of these assets, an ordinary and a debug one,
 * and is registered with CoreServices from being enabled until it is disabled.
 */
#include "game/visuals/outlines/interaction_colors.h"

#include "game/core/services/core_services.h"
#include "object/type.h"

// A new kind needs a name here, a field in InteractionColorControls and a case in GetColor.
TYPE(InteractionColor, "Vantor.VIX.Visuals.InteractionColor") {
  type.Member("Valid", InteractionColor::Valid);
  type.Member("Invalid", InteractionColor::Invalid);
  type.Member("Anchorable", InteractionColor::Anchorable);
  type.Member("Mergeable", InteractionColor::Mergeable);
  type.Member("Destructible", InteractionColor::Destructible);
  type.Member("Indestructible", InteractionColor::Indestructible);
  type.Member("StationaryAnchor", InteractionColor::StationaryAnchor);
  type.Member("StationaryMerge", InteractionColor::StationaryMerge);
}
TYPE(ColorPair, "Vantor.VIX.Visuals.ColorPair") {
  type.Field("FirstColor", &ColorPair::FirstColor);
  type.Field("SecondColor", &ColorPair::SecondColor);
}
TYPE(InteractionColorControls, "Vantor.VIX.Visuals.InteractionColorControls") {
  type.Base<Asset>();
  type.Field("Valid", &InteractionColorControls::_valid);
  type.Field("Invalid", &InteractionColorControls::_invalid);
  type.Field("Anchorable", &InteractionColorControls::_anchorable);
  type.Field("Mergeable", &InteractionColorControls::_mergeable);
  type.Field("Destructible", &InteractionColorControls::_destructible);
  type.Field("Indestructible", &InteractionColorControls::_indestructible);
  type.Field("StationaryAnchor", &InteractionColorControls::_stationaryAnchor);
  type.Field("StationaryMerge", &InteractionColorControls::_stationaryMerge);
}
// Both tables are only stored here; nothing in these functions chooses between them.
TYPE(InteractionVisualsService, "Vantor.VIX.Visuals.InteractionVisualsService") {
  type.Base<Component>();
  type.Field("InteractionColorControls", &InteractionVisualsService::_interactionColorControls);
  type.Field("DebugInteractionColorControls", &InteractionVisualsService::_debugInteractionColorControls);
}

ColorPair InteractionColorControls::GetColor(InteractionColor kind) const {
  // Without a default case compilers can warn about a kind that was forgotten.
  switch (kind) {
    case InteractionColor::Valid: return _valid;
    case InteractionColor::Invalid: return _invalid;
    case InteractionColor::Anchorable: return _anchorable;
    case InteractionColor::Mergeable: return _mergeable;
    case InteractionColor::Destructible: return _destructible;
    case InteractionColor::Indestructible: return _indestructible;
    case InteractionColor::StationaryAnchor: return _stationaryAnchor;
    case InteractionColor::StationaryMerge: return _stationaryMerge;
  }
  // Reached only by a number that is none of the kinds, such as one cast from an int; it gets a
  // default pair.
  return {};
}

// Anyone who asks CoreServices for this service depends on the component having been enabled
// first.
void InteractionVisualsService::OnEnabled() { CoreServices::Set<InteractionVisualsService>(this); }
void InteractionVisualsService::OnDisabled() { CoreServices::Remove<InteractionVisualsService>(this, false); }
