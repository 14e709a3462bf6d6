#pragma once
// Words for things: what one is, what holds it, and how it comes to lie elsewhere.
//
//   if (HasTag(*thing, PropTags::Food) && !HolderOf(*thing)) ...  // food that nobody has
//   if (!PutThingOnto(*cherry, *cake)) PutDownThing(*cherry);     // this one stands in interaction/dragdrop
//
// A thing is called by its root object. One without tags is of no kind; one without an attachment hangs on nothing and
// can be put onto nothing. What is stacked on it: interaction/attachments.
#include <vector>

#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/tags/tag.h"

bool HasTag(const SceneObject& thing, const Tag& tag);

Ref<IAnchor> HolderOf(const SceneObject& thing);       // a hook, a hand, the top of a table; none: it stands free
Ref<SceneObject> ThingOf(const IAnchor& place);        // that the place belongs to
Ref<SceneObject> SupportOf(const SceneObject& thing);  // on which it lies, or the doll that has it
bool IsHeldByDoll(const SceneObject& thing);
bool IsCarriedByDoll(const SceneObject& thing);  // or it lies on what she holds
bool CarriesDoll(const SceneObject& thing);      // somebody sits on it; or it is a doll

// What is taken off hangs in the air until somebody puts it somewhere.
void TakeOffThing(IAttachment& thing);
void TakeOffThing(const SceneObject& thing);
std::vector<Ref<SceneObject>> UnloadThing(const SceneObject& thing);  // all that lay on it, the newest first

// Into the place there that is free for it and nearest to where it is, or to `wanted`: one that a finger would find,
// else wherever it can lie. False: there is none, and nothing holds it any more.
bool PutThingOnto(const SceneObject& thing, const SceneObject& support, std::optional<Vec3> wanted = {});
void PutFreeThingInto(const Ref<IAttachment>& thing, IAnchor& place);  // unless something holds it, or it does not fit
// Each finds a place as if a finger had let it go there; `isSeen`: it falls as out of a hand, else it is there at once.
void DropThings(const std::vector<Ref<SceneObject>>& things, bool isSeen = false);

void UseUpThing(SceneObject& thing);  // it is gone for good, with its record
