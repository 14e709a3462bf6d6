#pragma once
// CookingStation: a grid in the oven, a pan on the stove. What comes to its input anchor cooks for a while; then the
// recipe of the station's own tag and that of the food makes a dish, which goes to the output anchor. The next food
// pushes the dish out. What no recipe knows comes out as it was, only warm.
//
//   "Heat": { "components": {
//     "SceneObjectTags": { "Tags": ["Oven"] }, "CombinableBehaviour": { "IsDestructable": false },
//     "OvenGrid": { "InputAnchor": "../Input", "OutputAnchor": "../Output", "Duration": 6, "CombinationOutro": "..." }
//   } }
//
// Its object has no collider, or food would be cooked that is let go over it. Food goes on cooking while the room is
// closed; of that run only the time away counts.
#include <memory>

#include "game/alchemy/recipes/combination_operation.h"
#include "game/core/services/generic_data.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/visuals/particles/async_particle_effect.h"
#include "scene/component.h"

class Authoring;

class CookingStation : public Component, public IGenericDataReceiver {
  DESCRIBED;

 public:
  Event<Ref<CookingStation>> CookingStarted, CookingStopped;               // also when the food was taken out
  Event<Ref<IAnchor>, Ref<IAttachment>, Ref<IAttachment>> OutputReplaced;  // as an anchor's: the dish is in mid-air now

  bool IsCooking() const { return _step == Step::Cooking; }
  bool IsEmpty() const;  // neither food nor a dish is in it
  bool CanTake(IAttachment& food) const;
  void SetResting(bool isResting) { _isResting = isResting; }  // nothing cooks behind an open door

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override;
  void DataOutOfScope() override;

 protected:
  explicit CookingStation(std::string saveKey) : _saveKey(std::move(saveKey)) {}
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void OnDestroyed() override { _steam.Stop(); }

 private:
  enum class Step { Idle, Cooking, Making };
  void OnFoodAdded(Ref<IAnchor> anchor, Ref<IAttachment> food);
  void OnFoodRemoved(Ref<IAnchor> anchor, Ref<IAttachment> food);
  void PushOut();
  void StartCooking();
  void StopCooking(Step next);
  void MakeDish();
  void OnDishMade(Ref<CombinationOperation> recipe);
  void WarmFood();
  void ShowSteam(SceneObject& dish);

  Event<> _foodWarmed;  // that no recipe knows
  std::string SaveKey() const;
  void Author(Authoring& authoring);

  Ref<CombinableBehaviour> _combinable;
  Ref<IAnchor> _inputAnchor, _outputAnchor;
  Handle<CombinationSequenceAsset> _combinationOutro;
  float _duration = 1;
  AddressedAsyncParticleEffect _steam;  // over a dish as long as that is fresh

  const std::string _saveKey;
  std::shared_ptr<IGenericData> _data;
  Step _step = Step::Idle;
  bool _isResting = false;
  float _timeElapsed = 0;
  std::unique_ptr<CombinationOperation> _recipe;  // loads the dish meanwhile
};
