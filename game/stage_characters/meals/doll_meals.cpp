#include "game/stage_characters/meals/doll_meals.h"

#include "animation/curve.h"
#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/held/held_things.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/stage_characters/refusing/vegan_diet.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/visuals/animators/animator_handler.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(DollMeals, "Vantor.VIX.Characters.Consumables.DollMeals") { type.Base<Component>(); }

namespace {
int EatingTypeOf(ConsumableAnimationType meal) {
  return meal == ConsumableAnimationType::TwoHandedEating ? int(ConsumableAnimationType::Eating) : int(meal);
}
}  // namespace

HeldThings& DollMeals::Things() const { return *GetComponent<HeldThings>(); }

void DollMeals::OnWake() {
  Things().Gone.Add(this, [this](const Ref<IAttachment>& thing) {
    if (_current && _current->Root() == thing->Root()) End();
  });
  // Who leaves the room finds no half-eaten cake there.
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenShown.Add(this, [this] { End(); });
}

// ---- What it would eat ----

bool DollMeals::CanEat(const IAttachment& thing) const {
  const bool mustStand = HasTag(*thing.Root(), PropTags::NonAnchoredConsumable);
  return Consumables::IsReady(thing) && !(mustStand && GetComponent<CharacterHandler>()->IsSeated());
}

bool DollMeals::Refuses(const IAttachment& thing) const {
  const auto diet = GetComponent<VeganDiet>();
  return diet && diet->Refuses(thing);
}

std::optional<HandSide> DollMeals::HoldsRefused() const {
  for (const HandSide side : {HandSide::Left, HandSide::Right})
    if (const Ref<IAttachment> thing = Things().Held(side); thing && Refuses(*thing)) return side;
  return {};
}

// ---- One after the other ----

void DollMeals::Start(IAttachment& held) {
  _next = {};
  _current = Consumables::Make(held);
  _time = 0;
  if (const auto animators = GetComponent<AnimatorHandler>()) {
    const bool isLeft = Things().Held(HandSide::Left).Get() == &held;
    animators->SetInt("EatingType", EatingTypeOf(_current->AnimationType()));
    animators->SetInt("EatingSide", Things().IsTwoHanded(held) ? 0 : isLeft ? -1 : 1);
  }
  held.Root()->SetLayer(HouseLayers::Default);  // no finger takes it from the mouth
  _current->OnConsumptionStarted();
  Changed();
  GetComponent<CharacterHandler>()->ChangeState("CharacterEatingState");
}

void DollMeals::SetNext(IAttachment& held) { _next = held; }

bool DollMeals::StartNext() {
  const Ref<IAttachment> next = std::exchange(_next, {});
  const bool isHeld = next && (Things().Held(HandSide::Left) == next || Things().Held(HandSide::Right) == next);
  if (!isHeld || !CanEat(*next)) return false;
  Start(*next);
  return true;
}

void DollMeals::DropOthers() {
  for (const HandSide side : {HandSide::Left, HandSide::Right})
    if (const Ref<IAttachment> thing = Things().Held(side); thing && thing != _next) Things().Drop(side);
}

void DollMeals::End() {
  const std::shared_ptr<IConsumable> meal = std::exchange(_current, nullptr);
  if (!meal) return;
  if (const Ref<SceneObject> root = meal->Root()) {
    root->SetLayer(HouseLayers::Touchable);
    if (!meal->PersistsAfterConsumption()) TakeOffThing(*root);
  }
  meal->OnConsumptionEnded();
  _last = meal;
  Changed();
}

// ---- Drinking ----

bool DollMeals::IsDrinking() const {
  return _current && _current->AnimationType() == ConsumableAnimationType::Drinking;
}

// For as long as the clip drinks.
void DollMeals::TipBottle() {
  static const Curve Drinks{{{0.4f, 0}, {0.9f, 1}, {2.2f, 1}, {2.6f, 0}}};
  if (!_current) return;
  _time += Time::Delta();
  const Ref<SceneObject> root = _current->Root();
  const auto bottle = root && IsDrinking() && !_current->PersistsAfterConsumption() ? root->GetComponent<IAttachment>()
                                                                                    : Ref<IAttachment>();
  if (bottle) Things().TipToLips(*bottle, Drinks.At(_time));
}
