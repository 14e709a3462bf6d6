#pragma once
// Switches all hints of a thing off, and on again: nothing points at it meanwhile.
class IAnchor;
class IAttachment;

namespace HintUtilities {
void SetHintsEnabled(const IAttachment& attachment, bool hintsEnabled);
void SetHintsEnabled(const IAnchor& anchor, bool hintsEnabled);  // of the thing that the anchor belongs to
}  // namespace HintUtilities
