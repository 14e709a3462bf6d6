#include "game/props/cooking_station.h"

#include <algorithm>

#include "authored/authoring.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/services/core_services.h"
#include "game/platform/clock/timestamp.h"
#include "game/scene/composites/composite_object.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(CookingStation, "Vantor.VIX.Content.CookingStation") {
  type.Base<Component>();
  type.Field("Combinable", &CookingStation::_combinable);
  type.Field("InputAnchor", &CookingStation::_inputAnchor);
  type.Field("OutputAnchor", &CookingStation::_outputAnchor);
  type.Field("CombinationOutro", &CookingStation::_combinationOutro);
  type.Field("Duration", &CookingStation::_duration).NonNegative();
  type.Field("Steam", &CookingStation::_steam);
  type.Event("CookingStarted", &CookingStation::CookingStarted);
  type.Event("CookingStopped", &CookingStation::CookingStopped);
  type.Event("OutputReplaced", &CookingStation::OutputReplaced);
  type.Event("FoodWarmed", &CookingStation::_foodWarmed);
  type.Authoring(&CookingStation::Author);
}

void CookingStation::OnEnabled() {
  if (!_inputAnchor) return;
  _inputAnchor->AttachmentAdded.Add(this, &CookingStation::OnFoodAdded);
  _inputAnchor->AttachmentRemoved.Add(this, &CookingStation::OnFoodRemoved);
}

void CookingStation::OnDisabled() {
  if (!_inputAnchor) return;
  _inputAnchor->AttachmentAdded.Remove(this, &CookingStation::OnFoodAdded);
  _inputAnchor->AttachmentRemoved.Remove(this, &CookingStation::OnFoodRemoved);
}

bool CookingStation::IsEmpty() const {
  const auto isFree = [](const Ref<IAnchor>& anchor) { return !anchor || anchor->Attachments().empty(); };
  return _step == Step::Idle && isFree(_inputAnchor) && isFree(_outputAnchor);
}

bool CookingStation::CanTake(IAttachment& food) const {
  return _step == Step::Idle && _inputAnchor && _inputAnchor->IsAttachable(food);
}

// What was in there when the room was closed may have come before this woke.
void CookingStation::OnStart() { StartCooking(); }

void CookingStation::OnFoodAdded(Ref<IAnchor>, Ref<IAttachment>) {
  PushOut();
  StartCooking();
}

void CookingStation::OnFoodRemoved(Ref<IAnchor>, Ref<IAttachment>) {
  if (_step == Step::Cooking) StopCooking(Step::Idle);
}

void CookingStation::PushOut() {
  if (!_outputAnchor) return;
  for (const Ref<IAttachment>& dish : _outputAnchor->Attachments()) {
    _outputAnchor->RemoveAttachment(*dish);
    OutputReplaced(_outputAnchor, dish, {});
  }
}

void CookingStation::StartCooking() {
  if (_step != Step::Idle || !_inputAnchor || !_inputAnchor->Root()) return;
  std::vector<Ref<CombinableBehaviour>> things{_combinable};
  for (const auto& food : _inputAnchor->Root()->GetAllBelow<CombinableBehaviour>(Inactive::Include))
    things.push_back(food);
  if (things.size() == 1) return;
  const auto alchemy = CoreServices::Get<IAlchemyService>();
  _recipe = alchemy ? alchemy->TryCombination(std::move(things)) : nullptr;
  _step = Step::Cooking;
  CookingStarted(this);
}

void CookingStation::StopCooking(Step next) {
  _step = next;
  _timeElapsed = 0;
  if (next == Step::Idle) _recipe.reset();
  CookingStopped(this);
}

// Food that has just been found in there is not awake yet.
void CookingStation::OnUpdate() {
  if (_step != Step::Cooking || _isResting || (_timeElapsed += Time::Delta()) < _duration) return;
  if (!_recipe || _recipe->IsInputOffered()) MakeDish();
}

void CookingStation::MakeDish() {
  const auto kitchen = CoreServices::Get<AlchemyCombinationService>();
  StopCooking(_recipe && kitchen ? Step::Making : Step::Idle);
  if (_step != Step::Making) return WarmFood();
  _recipe->Outro = _combinationOutro;
  if (_outputAnchor && _outputAnchor->Root()) _recipe->Position = _outputAnchor->Root()->Position();
  _recipe->Completed.Add(this, &CookingStation::OnDishMade);
  kitchen->HandleOperation(std::move(_recipe));
}

void CookingStation::OnDishMade(Ref<CombinationOperation> recipe) {
  _step = Step::Idle;
  const auto dish = recipe->Dish ? recipe->Dish->GetComponent<IAttachment>() : nullptr;
  if (dish && _outputAnchor && _outputAnchor->IsAttachable(*dish)) _outputAnchor->AddAttachment(*dish);
  if (recipe->Dish) ShowSteam(*recipe->Dish);
}

// To where dishes are, so that the next food finds room.
void CookingStation::WarmFood() {
  for (const Ref<IAttachment>& food : _inputAnchor->Attachments()) {
    ShowSteam(*food->Root());
    if (!_outputAnchor || !_outputAnchor->IsAttachable(*food)) continue;
    _inputAnchor->RemoveAttachment(*food);
    _outputAnchor->AddAttachment(*food);
  }
  _foodWarmed();
}

void CookingStation::ShowSteam(SceneObject& dish) {
  const auto shape = dish.GetComponent<Collider>();
  if (!shape) return;
  const Bounds bounds = shape->WorldBounds();
  _steam.Play(bounds.Center + Vec3(0, bounds.Extents.y, 0), {}, dish);
}

// ---- While the room is closed ----

std::string CookingStation::SaveKey() const {
  const Ref<CompositeObject> appliance = GetAbove<CompositeObject>();
  const Ref<CookingStation> first = appliance ? appliance->GetCachedComponent<CookingStation>() : nullptr;
  return !first || first.Get() == this ? _saveKey : _saveKey + "_" + OwnObject().Name();
}

void CookingStation::SetData(std::shared_ptr<IGenericData> data) {
  if (!data) throw NullArgumentError("data");
  _data = std::move(data);
  const DateTime closed = _data->Get<DateTime>(SaveKey());
  if (closed != DateTime()) _timeElapsed = std::max(0.0f, float(Timestamp::GetUTCDateTime() - closed));
}

void CookingStation::DataOutOfScope() {
  if (_data) _data->Set(SaveKey(), IsCooking() ? Timestamp::GetUTCDateTime() : DateTime());
}

void CookingStation::Author(Authoring& authoring) {
  authoring.Default(_combinable, GetComponent<CombinableBehaviour>());
  if (!_combinable) authoring.Mistake("Combinable", "it takes part in no recipe");
  if (!_inputAnchor) authoring.Mistake("InputAnchor", "nothing can be put into it");
}
