#include "game/stage_characters/rig_handler.h"

#include "animation/animator.h"
#include "game/stage_characters/held/bone_followers.h"
#include "object/type.h"

TYPE(RigContents, "Vantor.VIX.Characters.Rig.RigContents") {
  type.Base<Component>();
  type.Field("Animator", &RigContents::Animator);
  type.Field("LeftHandControl", &RigContents::LeftHandControl);
  type.Field("RightHandControl", &RigContents::RightHandControl);
  type.Field("LeftTwoHandControl", &RigContents::LeftTwoHandControl);
  type.Field("RightTwoHandControl", &RigContents::RightTwoHandControl);
  type.Field("HipBoneSyncs", &RigContents::HipBoneSyncs);
}
