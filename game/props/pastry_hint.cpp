// PastryHint: over the top of a tower of cakes, as long as a finger holds what makes something with it, as a knife
// does.
//
//   "InnerHint": { "type": "PastryHint", "HintPosition": ".", "CombinableBehaviour": "..", "StackTagComparison": { ...
//   } }
#include <algorithm>

#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/services/core_services.h"
#include "game/dollhouse/hints/hint.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/type.h"

class PastryHint : public UIHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override {
    const auto other = held.GetComponent<CombinableBehaviour>();
    const auto alchemy = CoreServices::Get<IAlchemyService>();
    if (!other || !alchemy || !_combinableBehaviour || !_combinableBehaviour->IsOffered() || !IsTopOfStack())
      return false;
    _combinedTags = _combinableBehaviour->Tags();
    _combinedTags.insert(_combinedTags.end(), other->Tags().begin(), other->Tags().end());
    return alchemy->TryGetCombination(_combinedTags);
  }

 private:
  bool IsTopOfStack() const {
    const auto attachment = _combinableBehaviour->GetComponent<IAttachment>();
    return !attachment ||
           std::ranges::none_of(AttachmentsExtensions::GetChildren(*attachment, false), [&](auto& above) {
             const auto pastry = above->Root() ? above->Root()->template GetComponent<CombinableBehaviour>() : nullptr;
             return pastry && _stackTagComparison.AreTagsMatching(pastry->Tags());
           });
  }

  Ref<CombinableBehaviour> _combinableBehaviour;  // of the cake
  TagComparison _stackTagComparison;              // what makes a tower with it
  std::vector<Tag> _combinedTags;                 // kept for its memory
};

TYPE(PastryHint, "Vantor.VIX.Content.Pastries.PastryHint") {
  type.Base<UIHint>();
  type.Field("CombinableBehaviour", &PastryHint::_combinableBehaviour);
  type.Field("StackTagComparison", &PastryHint::_stackTagComparison);
}
