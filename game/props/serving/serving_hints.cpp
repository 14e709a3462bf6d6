// BowlHint: a bowl can be filled from the ladle that a finger holds. ServingHint: the bowl that a finger holds can be
// filled from a pot or a salad bar.
#include "game/dollhouse/hints/hint.h"
#include "game/props/serving/serving_bowl.h"
#include "game/props/serving/serving_data.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "object/type.h"

static bool CanBeServed(const Ref<ITransferInput>& source, const Ref<ServingBowl>& bowl) {
  const auto serving =
      source && bowl ? std::dynamic_pointer_cast<const ServingData>(source->GetTransferData()) : nullptr;
  return serving && bowl->CanFill(*serving);
}

class BowlHint : public UIHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override {
    const auto thing = held.GetComponent<CompositeObject>();
    if (!thing || HasTag(held, PropTags::BarSalad)) return false;
    if (_attachment && IsHeldByDoll(*_attachment->Root())) return false;
    return CanBeServed(thing->GetCachedComponent<ITransferInput>(), _servingBowl);
  }

 private:
  Ref<ServingBowl> _servingBowl;
  Ref<IAttachment> _attachment;  // of the bowl: what a doll holds is not pointed at
};

class ServingHint : public UIHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override {
    const auto thing = held.GetComponent<CompositeObject>();
    return thing && CanBeServed(_ingredientSource, thing->GetCachedComponent<ServingBowl>());
  }

 private:
  Ref<ITransferInput> _ingredientSource;
};

TYPE(BowlHint, "Vantor.VIX.Content.Bowl.BowlHint") {
  type.Base<UIHint>();
  type.Field("ServingBowl", &BowlHint::_servingBowl);
  type.Field("Attachment", &BowlHint::_attachment);
}
TYPE(ServingHint, "Vantor.VIX.Content.Bowl.ServingHint") {
  type.Base<UIHint>();
  type.Field("IngredientSource", &ServingHint::_ingredientSource);
}
