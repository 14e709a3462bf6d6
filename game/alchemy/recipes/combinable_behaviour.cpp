#include "game/alchemy/recipes/combinable_behaviour.h"

#include "authored/authoring.h"
#include "game/scene/tags/scene_object_tags.h"
#include "object/type.h"

TYPE(CombinableBehaviour, "Vantor.VIX.Alchemy.CombinableBehaviour") {
  type.Base<Component>();
  type.Field("IsDestructable", &CombinableBehaviour::_isDestructable);
  type.Field("Tags", &CombinableBehaviour::_tags);
  type.Event("Combined", &CombinableBehaviour::Combined);
  type.Authoring(&CombinableBehaviour::Author);
}

void CombinableBehaviour::Author(Authoring& authoring) { authoring.Default(_tags, GetComponent<SceneObjectTags>()); }

const std::vector<Tag>& CombinableBehaviour::Tags() const {
  static const std::vector<Tag> s_noTags;
  return _tags ? _tags->Tags() : s_noTags;
}
