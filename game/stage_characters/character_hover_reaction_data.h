#pragma once
// CharacterHoverReactionData: how dolls answer to a thing that is held over them, and what they do afterwards.
//
//   { "type": "CharacterHoverReactionData", "ReactionTypePool": ["Makeup"], "PostReactionPool": ["SoCute"],
//     "VfxReference": "dolls/Admired" }
#include <vector>

#include "assets/asset_ref.h"

class Template;

class CharacterHoverReactionData : public Asset {
  DESCRIBED;

 public:
  enum class ReactionType { Makeup = 0 };
  enum class PostReactionType { SoCute = 0 };
  static constexpr int None = -1;

  int GetReaction() const;                                                  // one of them, or None
  int GetPostReaction() const;                                              // likewise
  const AssetRef<Template>& VfxReference() const { return _vfxReference; }  // seen afterwards

 private:
  std::vector<ReactionType> _reactionTypePool;
  std::vector<PostReactionType> _postReactionPool;
  AssetRef<Template> _vfxReference;
};
