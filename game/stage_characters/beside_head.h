#pragma once
// BesideHead: where something belongs that a doll shows to the child: a button, a thought. Above its head and whatever
// it wears there, whole also if the picture's side cuts the head; where the picture ends above, beside its cheek,
// towards the middle unless a wall is there. Nearer to the child than the doll, so that its own ears don't hide it.
//
//   bubble->SetPosition(BesideHead(*doll, 0.4f));
#include "object/maths.h"

class ICharacterInstance;

Vec3 BesideHead(const ICharacterInstance& doll, float width);  // the middle of what is that wide and high
