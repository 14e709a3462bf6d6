// PastryAlchemyToolSolver, PastryCutter: a knife over any layer of a cake cuts the whole tower, from below, each layer
// standing on the pieces of the last. What stands on top as decoration is on every piece then; all else on it is put
// down again.
//
//   "PastryCutter": { "TagComparison": { "Tags": ["CakeLarge", "CakeSmall"], "Mode": "Or" }, "Outro": "Recipes/Puff" }
//   "Solvers": [..., { "type": "PastryAlchemyToolSolver" }, { "type": "AlchemyToolSolver" }, ...]
#include <algorithm>

#include "authored/authoring.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/alchemy_tool.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/core/services/free_later.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/solvers/anchoring_container.h"
#include "game/interaction/solvers/hover_solver.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/proxies/proxy_asset_sync.h"
#include "game/scene/spawning/proxy_spawn_operation.h"
#include "game/scene/spawning/thing_spawner.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/type.h"
#include "physics/collider.h"

class PastryCutter : public ThingSpawner {
  DESCRIBED;

 public:
  bool CanCut(const SceneObject& thing) const;
  void Cut(SceneObject& pastry);

 private:
  // A tower, from below.
  struct Stack {
    std::vector<Ref<CombinableBehaviour>> Layers;
    Ref<SceneObject> Topper;
    std::vector<Ref<SceneObject>> Load;  // whatever else lies on it
    std::vector<Ref<Collider>> Shapes;   // off: what waits in the air is in no piece's way, and no finger takes it
  };
  struct Copying {  // another topper, for one of the pieces
    std::unique_ptr<ProxySpawnOperation> Operation;
    Ref<SceneObject> Piece;
  };
  Ref<CombinableBehaviour> PastryOf(const SceneObject& thing) const;
  void Climb(SceneObject& thing, Stack& stack) const;
  static void CutNext(Ref<PastryCutter> cutter, const std::shared_ptr<Stack>& stack);
  static void Release(Ref<PastryCutter> cutter, Stack& stack);
  bool BeginCut(Ref<CombinableBehaviour> layer, const std::shared_ptr<Stack>& stack);
  void OnSliced(Ref<CombinationOperation> recipe, Ref<SceneObject> result);
  void Decorate(SceneObject& topper);
  void OnCopied(Ref<IProxySpawnOperation> operation, Ref<ObjectProxy> topper);
  Routine Crown(Ref<ObjectProxy> topper, Ref<SceneObject> piece);
  void Author(Authoring& authoring);

  Ref<CombinableBehaviour> _combinable;
  TagComparison _tagComparison;
  Handle<CombinationSequenceAsset> _outro;

  bool _isBusy = false;                   // with a tower
  std::vector<Ref<ObjectProxy>> _slices;  // of the last layer
  std::vector<Copying> _copying;
  mutable std::vector<Tag> _tags;  // kept for its memory
};

TYPE(PastryCutter, "Vantor.VIX.Content.Pastries.PastryCutter") {
  type.Base<Component>();
  type.Field("Combinable", &PastryCutter::_combinable);
  type.Field("TagComparison", &PastryCutter::_tagComparison);
  type.Field("Outro", &PastryCutter::_outro);
  type.Authoring(&PastryCutter::Author);
}

void PastryCutter::Author(Authoring& authoring) { authoring.Default(_combinable, GetComponent<CombinableBehaviour>()); }

Ref<CombinableBehaviour> PastryCutter::PastryOf(const SceneObject& thing) const {
  const auto combinable = thing.GetComponent<CombinableBehaviour>();
  return combinable && _tagComparison.AreTagsMatching(combinable->Tags()) ? combinable : Ref<CombinableBehaviour>();
}

bool PastryCutter::CanCut(const SceneObject& thing) const {
  const auto pastry = PastryOf(thing);
  const auto alchemy = CoreServices::Get<IAlchemyService>();
  if (!pastry || !pastry->IsOffered() || !alchemy || !_combinable) return false;
  _tags = _combinable->Tags();
  _tags.insert(_tags.end(), pastry->Tags().begin(), pastry->Tags().end());
  return alchemy->TryGetCombination(_tags) != nullptr;
}

// ---- What stands there ----

void PastryCutter::Climb(SceneObject& thing, Stack& stack) const {
  stack.Layers.push_back(PastryOf(thing));
  const auto composite = thing.GetComponent<CompositeObject>();
  if (!composite) return;
  for (const Ref<IAnchor>& anchor : composite->GetCachedComponents<IAnchor>())
    for (const Ref<IAttachment>& attachment : anchor->Attachments()) {
      const Ref<SceneObject> above = attachment->Root();
      const auto tags = above->GetComponent<SceneObjectTags>();
      if (PastryOf(*above)) {
        Climb(*above, stack);
      } else if (!stack.Topper && tags &&
                 std::ranges::find(tags->Tags(), Tag(PropTags::CakeTopper)) != tags->Tags().end()) {
        stack.Topper = above;
      } else {
        stack.Load.push_back(above);
      }
    }
}

void PastryCutter::Cut(SceneObject& pastry) {
  if (std::exchange(_isBusy, true)) return;
  Ref<SceneObject> lowest = pastry;
  for (Ref<SceneObject> below = lowest; below && PastryOf(*below);) {
    lowest = below;
    const auto attachment = below->GetComponent<IAttachment>();
    const Ref<IAnchor> anchor = attachment ? attachment->CurrentAnchor() : nullptr;
    const Ref<CompositeObject> support =
        anchor ? AttachmentsExtensions::GetCompositeObject(*anchor) : Ref<CompositeObject>();
    below = support ? Ref<SceneObject>(support->OwnObject()) : Ref<SceneObject>();
  }
  const auto stack = std::make_shared<Stack>();
  Climb(*lowest, *stack);
  for (const Ref<Collider>& shape : lowest->GetAllBelow<Collider>()) {
    if (!shape->IsEnabled()) continue;
    shape->SetEnabled(false);
    stack->Shapes.push_back(shape);
  }
  CutNext(this, stack);
}

// ---- From below ----

static void PutDownLoose(const Ref<SceneObject>& thing) {
  const auto attachment = thing ? thing->GetComponent<IAttachment>() : nullptr;
  if (thing && !(attachment && attachment->CurrentAnchor())) SimulateEventSystemDragAndDrop(thing);
}

// The knife may have been thrown away meanwhile. Then the rest of the tower stays whole.
void PastryCutter::CutNext(Ref<PastryCutter> cutter, const std::shared_ptr<Stack>& stack) {
  while (cutter && !stack->Layers.empty()) {
    const Ref<CombinableBehaviour> layer = stack->Layers.front();
    stack->Layers.erase(stack->Layers.begin());
    if (cutter->BeginCut(layer, stack)) return;
    if (layer) stack->Load.push_back(layer->OwnObject());
  }
  Release(cutter, *stack);
}

void PastryCutter::Release(Ref<PastryCutter> cutter, Stack& stack) {
  for (const Ref<Collider>& shape : stack.Shapes)
    if (shape) shape->SetEnabled(true);
  if (cutter && stack.Topper) cutter->Decorate(*stack.Topper);
  std::vector<Ref<SceneObject>> left;
  for (const Ref<CombinableBehaviour>& layer : stack.Layers)
    if (layer) left.emplace_back(layer->OwnObject());
  left.insert(left.end(), stack.Load.begin(), stack.Load.end());
  left.push_back(stack.Topper);
  for (const Ref<SceneObject>& lying : left) PutDownLoose(lying);
  for (const Ref<SceneObject>& lying : left)  // the tower was outlined as a whole
    if (const auto visuals = lying ? lying->GetComponent<VisualHandler>() : nullptr)
      visuals->EnableOutline(false, true);
  if (cutter) cutter->_isBusy = false;
}

bool PastryCutter::BeginCut(Ref<CombinableBehaviour> layer, const std::shared_ptr<Stack>& stack) {
  const auto alchemy = CoreServices::Get<IAlchemyService>();
  const auto kitchen = CoreServices::Get<AlchemyCombinationService>();
  if (!layer || !layer->IsOffered() || !alchemy || !kitchen) return false;
  std::unique_ptr<CombinationOperation> recipe = alchemy->TryCombination({_combinable, layer});
  if (!recipe) return false;
  recipe->Outro = _outro;
  recipe->Position = layer->OwnObject().Position();
  recipe->ObjectInstantiated.Add(this, &PastryCutter::OnSliced);
  recipe->Completed.Add(kitchen.Get(), [cutter = Ref<PastryCutter>(this), stack](Ref<CombinationOperation> ended) {
    PutDownLoose(ended->Dish);  // the first piece; the others have found their places
    if (!ended->Dish)           // it could not be cut
      for (const Ref<CombinableBehaviour>& thing : ended->Input())
        if (thing && thing->IsDestructable()) stack->Load.push_back(thing->OwnObject());
    CutNext(cutter, stack);
  });
  kitchen->HandleOperation(std::move(recipe), {.KeepsStack = true});
  return true;
}

void PastryCutter::OnSliced(Ref<CombinationOperation>, Ref<SceneObject> result) {
  _slices = result->GetAllBelow<ObjectProxy>(Inactive::Include);
}

// ---- On top ----

static void PutOnto(SceneObject& piece, SceneObject& topper) {
  const auto places = piece.GetComponent<IAnchoringContainer>();
  const auto attachment = topper.GetComponent<IAttachment>();
  const auto place = places && attachment ? places->GetNearestAttachableAnchor(piece.Position(), *attachment)
                                          : std::optional<IAnchoringContainer::Found>();
  if (!place) return SimulateEventSystemDragAndDrop(topper);
  if (const Ref<IAnchor> before = attachment->CurrentAnchor()) before->RemoveAttachment(*attachment);
  place->Anchor->AddAttachment(*attachment);
}

void PastryCutter::Decorate(SceneObject& topper) {
  const auto sync = topper.GetComponent<ProxyAssetSync>();
  bool isFirst = true;
  for (const Ref<ObjectProxy>& slice : _slices) {
    const Ref<SceneObject> piece = slice ? slice->AssetInstance() : nullptr;
    if (!piece) continue;
    if (std::exchange(isFirst, false)) {
      PutOnto(*piece, topper);
    } else if (sync && sync->Proxy()) {
      Copying& copy = _copying.emplace_back(
          std::make_unique<ProxySpawnOperation>(ProxyDescriptor{{}, sync->Proxy()->PrefabReference()},
                                                AlchemyCombinationService::StageLayerID),
          piece);
      copy.Operation->Settings = {{}, piece->Position() + Vec3(0, 0.2f, 0), topper.Rotation()};
      copy.Operation->Completed.Add(this, &PastryCutter::OnCopied);
      copy.Operation->Execute();
    }
  }
}

void PastryCutter::OnCopied(Ref<IProxySpawnOperation> operation, Ref<ObjectProxy> topper) {
  const auto own =
      std::ranges::find_if(_copying, [&](const Copying& one) { return one.Operation.get() == operation.Get(); });
  if (own == _copying.end()) return;
  if (topper) StartRoutine(Crown(topper, own->Piece));
  FreeLater(std::move(own->Operation));
  _copying.erase(own);
}

Routine PastryCutter::Crown(Ref<ObjectProxy> topper, Ref<SceneObject> piece) {
  Routine delivery = Deliver(topper, std::make_shared<PointerEvent>());
  co_await delivery;
  const Ref<SceneObject> thing = topper ? topper->AssetInstance() : nullptr;
  if (thing && piece) PutOnto(*piece, *thing);
}

class PastryAlchemyToolSolver : public HoverSolver {
  DESCRIBED;

 public:
  PastryAlchemyToolSolver() { ShowsShadow = false; }
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override {
    HoverSolver::Initialize(root, visuals);
    _cutter = root.GetComponent<PastryCutter>();
    _tool = root.GetComponent<IAlchemyTool>();
  }

 protected:
  bool CanActOn(SceneObject& target) override { return _cutter && _cutter->CanCut(target); }
  bool Act(SceneObject& target) override {
    if (_tool) _tool->Play();
    _cutter->Cut(target);
    return false;
  }

 private:
  Ref<PastryCutter> _cutter;
  Ref<IAlchemyTool> _tool;
};

TYPE(PastryAlchemyToolSolver, "Vantor.VIX.Content.Pastries.PastryAlchemyToolSolver") { type.Base<HoverSolver>(); }
