#pragma once
// CombinableBehaviour: by this a thing takes part in recipes, under the tags that it bears. It stands beside the
// collider that fingers meet; that of a station stands where no finger finds it.
//
//   "CombinableBehaviour": {},                                // food: used up
//   "CombinableBehaviour": { "IsDestructable": false }        // a knife, an oven
#include "game/scene/tags/tag.h"
#include "object/event.h"
#include "scene/component.h"

class Authoring;
class SceneObjectTags;

class CombinableBehaviour : public Component {
  DESCRIBED;

 public:
  Event<Ref<CombinableBehaviour>> Combined;  // a recipe has taken it, and its intro is over

  bool IsDestructable() const { return _isDestructable; }
  const std::vector<Tag>& Tags() const;

  // Switched on, and not in another recipe already. Whoever looks for something to combine asks this.
  bool IsOffered() const { return IsActiveAndEnabled() && _takers == 0; }
  void SetIsTaken(bool isTaken) { _takers += isTaken ? 1 : -1; }  // for AlchemyCombinationService: once each way

 private:
  void Author(Authoring& authoring);
  bool _isDestructable = true;
  int _takers = 0;
  Ref<SceneObjectTags> _tags;  // left out: those beside it
};
