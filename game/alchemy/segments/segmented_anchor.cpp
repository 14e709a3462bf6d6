// SegmentedAnchor: a pot, a salad bar. Each ingredient that comes shows as a piece in the next free segment, and hangs
// at the anchor itself, unseen. When all are full, the oldest one gives way.
//
//   "SegmentedAnchor": {
//     "SegmentLayout": "Pieces",
//     "AttachingHandler": { "type": "IngredientAttachingHandler", "SegmentLayout": "Pieces" },
//     "CanDetachItems": true                                       // a pull brings the newest one out again
//   }
//
// What does not fit is asked for a recipe with CombinableBehaviour, the place's own part in it.
#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/alchemy/segments/anchor_recipe.h"
#include "game/alchemy/segments/segment_layout.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/things.h"
#include "input/roles.h"
#include "object/type.h"

class SegmentedAnchor : public Anchor, public IBeginDrag {
  DESCRIBED;

 public:
  SegmentedAnchor() : Anchor(true) {}
  int MaxAttachmentCount() const override { return _segmentLayout ? _segmentLayout->SegmentCount() : 0; }

  void AddAttachment(IAttachment& attachment) override {
    const bool fits = AttachingHandler() && AttachingHandler()->CanAttach(*this, attachment);
    if (IsAttached(attachment) || !fits) return void(CombineAt(*this, _combinableBehaviour, attachment));
    Anchor::AddAttachment(attachment);
  }

  // The finger holds the newest piece from here on.
  void OnBeginDrag(const PointerPtr& event) override {
    const std::vector<Ref<IAttachment>> held = Attachments();
    if (!_canDetachItems || !IsEnabled() || held.empty()) return;  // off: it is at work
    const Ref<SceneObject> newest = held.back()->Root();
    if (newest) newest->SetPosition(Root()->Position());  // a new house has put it down elsewhere, unseen
    RemoveAttachment(*held.back());
    event->Dragged = event->Pressed = newest;
    Send<IPointerDown>(newest, event);
    if (newest) Send<IBeginDrag>(newest, event);
    if (newest) Send<IDrag>(newest, event);
  }

 private:
  Ref<SegmentLayout> _segmentLayout;
  Ref<CombinableBehaviour> _combinableBehaviour;
  bool _canDetachItems = false;
};

class IngredientAttachingHandler : public IAttachingHandler {
  DESCRIBED;

 public:
  std::optional<AttachmentPlace> CanAttach(IAnchor& anchor, IAttachment& attachment) const override {
    const Ref<IIngredient> ingredient = IngredientOf(attachment);
    const bool fits = ingredient && PieceOf(attachment) && _ingredients.AreTagsMatching(ingredient->IngredientTags()) &&
                      _things.AreTagsMatching(AttachmentsExtensions::GetTags(attachment));
    if (!fits) return {};
    return AttachmentPlace{anchor.Root()->Position(), anchor.Root()->Rotation()};
  }
  void Attach(IAnchor& anchor, IAttachment& attachment) override {
    DropThings(UnloadThing(*attachment.Root()));
    _segmentLayout->AssignAsset(PieceOf(attachment));
    attachment.Root()->SetParent(anchor.Root(), Keep::World);
    attachment.Root()->SetLocalPosition({});
  }
  void Detach(IAnchor&, IAttachment& attachment) override {
    _segmentLayout->RemoveAsset(PieceOf(attachment));
    if (attachment.Root()) attachment.Root()->SetParent({}, Keep::World);
  }

 private:
  AssetRef<Template> PieceOf(const IAttachment& attachment) const {
    const Ref<IIngredient> ingredient = IngredientOf(attachment);
    const auto data = ingredient ? ingredient->GetData<ChunkIngredientData>() : nullptr;
    return data ? data->GetChunkAsset(_segmentIngredientTag) : AssetRef<Template>();
  }

  Ref<SegmentLayout> _segmentLayout;
  Tag _segmentIngredientTag;            // of the place, for ingredients that have another piece for it
  TagComparison _ingredients, _things;  // what fits, by what it is of, and by what it is
};

TYPE(SegmentedAnchor, "Vantor.VIX.SegmentedAnchors.SegmentedAnchor") {
  type.Base<Anchor>();
  type.Field("SegmentLayout", &SegmentedAnchor::_segmentLayout);
  type.Field("CombinableBehaviour", &SegmentedAnchor::_combinableBehaviour);
  type.Field("CanDetachItems", &SegmentedAnchor::_canDetachItems);
}
TYPE(IngredientAttachingHandler, "Vantor.VIX.SegmentedAnchors.IngredientAttachingHandler") {
  type.Field("SegmentLayout", &IngredientAttachingHandler::_segmentLayout);
  type.Field("SegmentIngredientTag", &IngredientAttachingHandler::_segmentIngredientTag);
  type.Field("Ingredients", &IngredientAttachingHandler::_ingredients);
  type.Field("Things", &IngredientAttachingHandler::_things);
}
