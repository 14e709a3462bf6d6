#pragma once
// CharacterTags: who somebody is, and what clothes and hair ask of the way it moves.
#include "game/scene/tags/tag.h"

TAG_SET(CharacterTags, Character, Human, AnimatedEating, HairTwig, Heels, Tiaracade, SittingWiderArms, WideArms);
