// PastryHint: over the top of a tower of cakes, as long as a finger holds what makes something with it, as a knife
// does.
//
//   "InnerHint": { "type": "PastryHint", "HintPosition": ".", "CombinableBehaviour": "..",
//                  "StackTagComparison": { ... } }
#include <algorithm>

#include "game/alchemy/recipes/alchemy_hint.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/type.h"

class PastryHint : public AlchemyHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override { return AlchemyHint::IsCompatible(held) && IsTopOfStack(); }

 private:
  bool IsTopOfStack() const {
    const auto attachment = _combinableBehaviour->GetComponent<IAttachment>();
    return !attachment ||
           std::ranges::none_of(AttachmentsExtensions::GetChildren(*attachment, false), [&](auto& above) {
             const auto pastry = above->Root() ? above->Root()->template GetComponent<CombinableBehaviour>() : nullptr;
             return pastry && _stackTagComparison.AreTagsMatching(pastry->Tags());
           });
  }

  TagComparison _stackTagComparison;  // what makes a tower with it
};

TYPE(PastryHint, "Vantor.VIX.Content.Pastries.PastryHint") {
  type.Base<AlchemyHint>();
  type.Field("StackTagComparison", &PastryHint::_stackTagComparison);
}
