// PastryAlchemyToolSolver, PastryCutter: a knife over any layer of a cake cuts the whole tower. It stays as it is until
// all pieces are there; then they stand upon one another as the layers did. What decorates the top is on each piece of
// it then; all else lies where it lay.
//
//   "PastryCutter": { "TagComparison": { "Tags": ["CakeLarge", "CakeSmall"], "Mode": "Or" }, "Outro": "Recipes/Puff" }
//   "InteractionHandler": { "Uses": [{ "type": "PastryAlchemyToolSolver" }, { "type": "AlchemyToolSolver" }] }
#include <algorithm>

#include "authored/authoring.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/alchemy_tool.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/placing/placement_blocker.h"
#include "game/interaction/solvers/hover_solver.h"
#include "game/props/cake_tower.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/proxy_asset_sync.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"

class PastryCutter : public Component {
  DESCRIBED;

 public:
  bool CanCut(const SceneObject& thing) const;
  void Cut(SceneObject& pastry);

 private:
  Ref<CombinableBehaviour> PastryOf(const SceneObject& thing) const;
  void Climb(SceneObject& thing, int below, CakeTower& tower) const;
  Routine CutAll(std::shared_ptr<CakeTower> tower);
  Routine CopyTopper(std::shared_ptr<CakeTower> tower);
  std::unique_ptr<CombinationOperation> RecipeFor(const std::shared_ptr<CakeTower>& tower, int layer) const;
  void Author(Authoring& authoring);

  Ref<CombinableBehaviour> _combinable;
  TagComparison _tagComparison;
  Handle<CombinationSequenceAsset> _outro;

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

void PastryCutter::Climb(SceneObject& thing, int below, CakeTower& tower) const {
  const int own = int(tower.Layers.size());
  tower.Layers.push_back({.Cake = PastryOf(thing), .Below = below});
  for (const Ref<IAttachment>& attachment :
       AttachmentsExtensions::GetChildren(*thing.GetComponent<IAttachment>(), false)) {
    const Ref<SceneObject> above = attachment->Root();
    if (PastryOf(*above)) {
      Climb(*above, own, tower);
      continue;
    }
    tower.Hold(above);
    if (!tower.Topper && HasTag(*above, PropTags::CakeTopper)) {
      tower.Topper = above;
      tower.TopLayer = own;
    } else {
      tower.Layers[own].Load.push_back(above);
    }
  }
}

// A cake may stand at the very edge of the floor; a piece before its middle would lie outside the house.
static Vec3 FindShift(const SceneObject& cake) {
  constexpr float Step = 0.02f;
  const float radius = cake.GetComponent<Collider>()->WorldBounds().Extents.z;
  const Vec3 front = cake.Position() + Vec3(0, 0.1f, -0.62f * radius);
  Vec3 shift;
  while (shift.z < radius) {
    const RayHit met = Physics::Raycast({front + shift, {0, -1, 0}}, {.Layers = HouseLayers::PlacementBlockers});
    const auto blocker = met ? met.Hit->GetComponent<PlacementBlocker>() : nullptr;
    if (!blocker || !blocker->IsPlacementBlocked(cake)) break;
    shift.z += Step;
  }
  return shift;
}

void PastryCutter::Cut(SceneObject& pastry) {
  const auto tower = std::make_shared<CakeTower>();
  Ref<SceneObject> lowest = pastry;
  for (Ref<SceneObject> below = lowest; below && PastryOf(*below); below = SupportOf(*below)) lowest = below;
  tower->Place = HolderOf(*lowest);
  if (!tower->Place) tower->Shift = FindShift(*lowest);
  Climb(*lowest, -1, *tower);
  StartRoutine(CutAll(tower));
}

Routine PastryCutter::CutAll(std::shared_ptr<CakeTower> tower) {
  Routine copying = CopyTopper(tower);
  co_await copying;
  const auto kitchen = CoreServices::Get<AlchemyCombinationService>();
  if (!kitchen) co_return;
  std::vector<std::unique_ptr<CombinationOperation>> recipes;
  for (int layer = 0; layer < int(tower->Layers.size()); ++layer)
    if (auto recipe = RecipeFor(tower, layer)) recipes.push_back(std::move(recipe));
  tower->Coming = int(recipes.size());
  kitchen->HandleOperations(std::move(recipes), {.KeepsStack = true});
}

// The pieces come all at once, and each wants one.
Routine PastryCutter::CopyTopper(std::shared_ptr<CakeTower> tower) {
  constexpr int Count = 3;
  const Ref<ObjectProxy> original = tower->Topper ? PlaceholderOf(*tower->Topper) : nullptr;
  if (!original) co_return;
  const Pose place = tower->Topper->WorldPose();
  for (int i = 0; i < Count; ++i)
    tower->Copies.emplace_back(original->PrefabReference(), SpawnSettings{{}, place.Position, place.Rotation});
  for (const ComingThing& copy : tower->Copies) co_await copy.Ready();
  co_await NextFrame();  // they have started
  for (const ComingThing& copy : tower->Copies)
    if (copy.Thing()) tower->Hold(copy.Thing());
}

std::unique_ptr<CombinationOperation> PastryCutter::RecipeFor(const std::shared_ptr<CakeTower>& tower,
                                                              int layer) const {
  const auto alchemy = CoreServices::Get<IAlchemyService>();
  const Ref<CombinableBehaviour> cake = tower->Layers[layer].Cake;
  if (!cake || !cake->IsOffered() || !alchemy) return nullptr;
  std::unique_ptr<CombinationOperation> recipe = alchemy->TryCombination({_combinable, cake});
  if (!recipe) return nullptr;
  recipe->Outro = _outro;
  recipe->Position = cake->OwnObject().Position() + tower->Shift;
  const auto kitchen = CoreServices::Get<AlchemyCombinationService>();  // the knife may be thrown away meanwhile
  recipe->ObjectInstantiated.Add(kitchen.Get(), [=](Ref<CombinationOperation>, Ref<SceneObject> result) {
    tower->Layers[layer].Slices = result->GetAllBelow<ObjectProxy>(Inactive::Include);
  });
  recipe->Completed.Add(kitchen.Get(), [=](Ref<CombinationOperation> ended) {
    if (!ended->Dish) tower->Layers[layer].Slices.clear();
    if (--tower->Coming == 0) tower->Stand();
  });
  return recipe;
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
