#pragma once
// CharacterTags: what is a doll, and what its clothes ask of its poses.
#include "game/scene/tags/tag.h"

TAG_SET(CharacterTags, Character, Human, AnimatedEating, HairTwig, Heels, Tiaracade, SittingWiderArms, WideArms,
        HoldsEars, HighTail, LowersTail);
