#pragma once
// AnchorTags: kinds of anchors, and what fits them. What hangs on hooks is Hangable, what stands in slots Slottable.
#include "game/scene/tags/tag.h"

TAG_SET(AnchorTags, Hook, Hangable, Slot, Slottable);
