#pragma once
// ServingBowl: what dolls eat from. A helping from a pot or a bar shows in it as a stew or a salad, with its pieces,
// and is found again after a restart.
//
//   const auto bowl = prop->GetCachedComponent<ServingBowl>();
//   if (bowl->IsFilled()) bowl->OnConsumptionStarted();          // what is in it dwindles; then OnConsumptionEnded
#include "game/alchemy/recipes/transfer.h"
#include "game/alchemy/segments/segment_layout.h"
#include "game/core/services/generic_data.h"
#include "game/scene/tags/tag.h"
#include "game/stage_characters/meals/consumable.h"

class BowlContent;
class IIngredient;
struct ServingData;

class ServingBowl : public Component, public IGenericDataReceiver, public ITransferOutput, public IServing {
  DESCRIBED;

 public:
  bool IsFilled() const override { return !_ingredients.empty(); }
  const std::vector<Ref<IIngredient>>& Ingredients() const override { return _ingredients; }
  std::string ContentID() const override;  // "StewPot", "SaladBar"; empty: it shows none

  // Not what it holds already, and no salad on a stew.
  bool CanFill(const ServingData& serving) const;
  void ProcessData(const std::shared_ptr<const TransferData>& data) override;

  void Serve(const std::string& contentID, std::span<const Ref<IIngredient>> ingredients) override;
  void SetContentType(const std::string& contentID);
  void AddIngredient(Ref<IIngredient> ingredient);
  void Clear();

  void OnConsumptionStarted() override;
  void OnConsumptionEnded() override;

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override;

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void Author(Authoring& authoring);
  std::vector<Ref<SceneObject>> Shown() const;  // all that dwindles

  Ref<SegmentLayout> _segmentLayout;
  Tag _segmentIngredientTag;
  float _shrinkTweenDuration = 3;
  std::vector<Ref<BowlContent>> _bowlContents;  // left out: all below

  Ref<BowlContent> _bowlContent;
  std::vector<Ref<IIngredient>> _ingredients;
  std::shared_ptr<IGenericData> _data;
};
