// AlchemyAttachingHandler, AlchemyResultReattacher: recipes at anchors.
//
//   "children": { "Heat": { "components": { "SceneObjectTags": { "Tags": ["Toaster"] },
//                                           "CombinableBehaviour": { "IsDestructable": false } } } }
//   "AlchemyAttachingHandler": { "Place": "Heat" }         // beside an anchor: what is put in there is toasted
//
//   "AlchemyResultReattacher": {}                          // what becomes of the apple in this bowl stays in the bowl
#include "game/alchemy/segments/anchor_recipe.h"

#include <algorithm>

#include "authored/authoring.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/things.h"
#include "object/log.h"
#include "object/type.h"

namespace {
void AttachDish(const Ref<IAnchor>& anchor, const CombinationOperation& operation) {
  const auto dish = operation.Dish ? operation.Dish->GetComponent<IAttachment>() : nullptr;
  if (!anchor || !operation.Dish) return;
  if (dish && anchor->IsAttachable(*dish)) return anchor->AddAttachment(*dish);
  Log::Error("Alchemy output is not attachable, revisit alchemy or segmented anchor setup", operation.Dish);
}
}  // namespace

bool CombineAt(IAnchor& anchor, Ref<CombinableBehaviour> place, IAttachment& attachment,
               const Handle<CombinationSequenceAsset>& outro) {
  const auto food = attachment.Root() ? attachment.Root()->GetComponent<CombinableBehaviour>() : nullptr;
  const auto alchemy = CoreServices::Get<IAlchemyService>();
  const auto kitchen = CoreServices::Get<AlchemyCombinationService>();
  if (!place || !food || !food->IsOffered() || !alchemy || !kitchen) return false;
  auto operation = alchemy->TryCombination({place, food});
  if (!operation) return false;
  operation->Outro = outro;
  operation->Position = anchor.Root()->Position();
  operation->Completed.Add(
      place.Get(), [kept = Ref<IAnchor>(anchor)](Ref<CombinationOperation> ended) { AttachDish(kept, *ended); });
  kitchen->HandleOperation(std::move(operation));
  return true;
}

class AlchemyAttachingHandler : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (_anchor) _anchor->AttachmentAdded.Add(this, &AlchemyAttachingHandler::OnAttachmentAdded);
  }
  void OnDisabled() override {
    if (_anchor) _anchor->AttachmentAdded.Remove(this, &AlchemyAttachingHandler::OnAttachmentAdded);
  }

 private:
  void OnAttachmentAdded(Ref<IAnchor> anchor, Ref<IAttachment> attachment) {
    CombineAt(*anchor, _place, *attachment, _outro);
  }
  void Author(Authoring& authoring) { authoring.Default(_anchor, GetComponent<IAnchor>()); }

  Ref<IAnchor> _anchor;
  Ref<CombinableBehaviour> _place;
  Handle<CombinationSequenceAsset> _outro;
};

class AlchemyResultReattacher : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    GameEventDispatcher::AddEventHandler<AlchemyGameEvent>(this, &AlchemyResultReattacher::OnRecipe);
  }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<AlchemyGameEvent>(this, &AlchemyResultReattacher::OnRecipe);
  }

 private:
  void OnRecipe(const AlchemyGameEvent& event) {
    for (const Ref<CombinableBehaviour>& thing : event.Operation->Input()) {
      const Ref<IAnchor> anchor = HolderOf(thing->OwnObject());
      if (!anchor || std::ranges::find(_anchors, anchor) == _anchors.end()) continue;
      const auto dishes = std::make_shared<std::vector<Ref<ObjectProxy>>>();
      event.Operation->ObjectInstantiated.Add(this, [dishes](Ref<CombinationOperation>, Ref<SceneObject> made) {
        if (dishes->empty()) *dishes = made->GetAllBelow<ObjectProxy>(Inactive::Include);
      });
      event.Operation->Completed.Add(this, [this, dishes, anchor](Ref<CombinationOperation> ended) {
        for (const Ref<ObjectProxy>& dish : *dishes)
          if (ended->Dish && dish && dish->AssetInstance()) Reattach(*dish->AssetInstance(), anchor);
      });
      return;
    }
  }

  // There, or else at another one that is free.
  void Reattach(const SceneObject& dish, Ref<IAnchor> anchor) const {
    const auto attachment = dish.GetComponent<IAttachment>();
    if (!attachment) return;
    const auto takes = [&](const Ref<IAnchor>& one) { return one && one->IsAttachable(*attachment); };
    if (!takes(anchor)) {
      const auto other = std::ranges::find_if(_anchors, takes);
      if (other == _anchors.end()) return;
      anchor = *other;
    }
    TakeOffThing(*attachment);
    anchor->AddAttachment(*attachment);
  }

  void Author(Authoring& authoring) { authoring.Default(_anchors, GetAllBelow<IAnchor>(Inactive::Include)); }

  std::vector<Ref<IAnchor>> _anchors;
};

TYPE(AlchemyAttachingHandler, "Vantor.VIX.Attachments.AlchemyAttachingHandler") {
  type.Base<Component>();
  type.Field("Anchor", &AlchemyAttachingHandler::_anchor);
  type.Field("Place", &AlchemyAttachingHandler::_place);
  type.Field("Outro", &AlchemyAttachingHandler::_outro);
  type.Authoring(&AlchemyAttachingHandler::Author);
}
TYPE(AlchemyResultReattacher, "Vantor.VIX.Alchemy.AlchemyResultReattacher") {
  type.Base<Component>();
  type.Field("Anchors", &AlchemyResultReattacher::_anchors);
  type.Authoring(&AlchemyResultReattacher::Author);
}
