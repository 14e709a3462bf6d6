#pragma once
// CombinationOperation: one recipe that is about to be carried out. IAlchemyService makes it; whoever asked for it says
// where and with which show, and hands it to AlchemyCombinationService.
//
//   auto operation = alchemy->TryCombination({_grid, food});
//   if (!operation) return;
//   operation->Outro = _puff;
//   operation->Completed.Add(this, &OvenGrid::OnBaked);
//   kitchen->HandleOperation(std::move(operation));
//
// While it exists, what it makes is being loaded: make it as soon as the recipe shows.
#include <memory>
#include <vector>

#include "animation/tween.h"
#include "assets/asset_ref.h"
#include "assets/template.h"
#include "game/alchemy/recipes/combination.h"
#include "object/described.h"

class CombinableBehaviour;
class CombinationOperation;

// What is seen and heard while a recipe runs: food flies together, a puff of flour.
class CombinationSequenceAsset : public Asset {
  DESCRIBED;

 public:
  // Begins it. The recipe waits for what is returned; for none it goes on at once.
  virtual Tween Activate(CombinationOperation& operation) = 0;
};

class CombinationOperation : public Object {
 public:
  CombinationOperation(::Combination combination, std::vector<Ref<CombinableBehaviour>> input,
                       std::vector<AssetRef<Template>> results);
  ~CombinationOperation() override;

  using OperationEvent = Event<Ref<CombinationOperation>>;
  Event<Ref<CombinationOperation>, Ref<SceneObject>> ObjectInstantiated;  // for each result, before it can be seen
  // The result stands there and the input is gone; or there is none, and what went in is free again.
  OperationEvent Completed;

  const ::Combination& Combination() const { return _combination; }
  const std::vector<Ref<CombinableBehaviour>>& Input() const { return _input; }
  bool HasInput(const CombinableBehaviour& thing) const;
  bool IsInputOffered() const;  // all of it still: nobody else has taken any
  const std::vector<AssetRef<Template>>& Results() const { return _results; }

  // Made so far. The first one stands for all, and gets what the input carried.
  std::vector<Ref<SceneObject>> Output;
  Ref<SceneObject> Dish;  // what is seen of that, once it stands there; empty if nothing came of it

  Handle<CombinationSequenceAsset> Intro, Outro;
  Vec3 Position;  // of the result; at first the middle of all that goes in
  Quat Rotation;  // at first that of the last thing that is used up

 private:
  void LoadContents(const Template& placeholder);

  ::Combination _combination;
  std::vector<Ref<CombinableBehaviour>> _input;
  std::vector<AssetRef<Template>> _results;  // placeholders
  std::vector<AssetRef<Template>> _contents;
};
