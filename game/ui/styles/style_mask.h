#pragma once
// Which parts of a widget a style may change, by platform if need be:
//
//   "PlatformSpecificStyleMasks": { "AppleTv": ["Text", "SoundEffects"] }
#include <map>

enum class VUIStyleMask { None = 0, Background = 1, SoundEffects = 2, Text = 4, Default = 0x7FFFFFFF };
constexpr bool Has(VUIStyleMask mask, VUIStyleMask part) { return (int(mask) & int(part)) != 0; }

enum class TargetPlatform { Android, Ios, AppleTv };
constexpr TargetPlatform GetTargetPlatform() { return TargetPlatform::Android; }  // desktops count as one

using PlatformStyleMaskDictionary = std::map<TargetPlatform, VUIStyleMask>;
inline VUIStyleMask MaskForTarget(const PlatformStyleMaskDictionary& masks, VUIStyleMask otherwise) {
  const auto found = masks.find(GetTargetPlatform());
  return found == masks.end() ? otherwise : found->second;
}
