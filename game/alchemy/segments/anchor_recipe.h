#pragma once
// What comes to an anchor becomes what the place itself makes of it: bread in a toaster. The result is attached there.
#include "assets/asset.h"

class CombinableBehaviour;
class CombinationSequenceAsset;
class IAnchor;
class IAttachment;

// `place`: the anchor's part in the recipe. False: there is none.
bool CombineAt(IAnchor& anchor, Ref<CombinableBehaviour> place, IAttachment& attachment,
               const Handle<CombinationSequenceAsset>& outro = {});
