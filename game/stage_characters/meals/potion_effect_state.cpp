// CharacterPotionEffectState: what a potion does to the doll that has drunk it. It acts, something is seen around it,
// and others may notice. All of that stands in the potion's data (PotionEffect).
#include <algorithm>

#include "assets/template.h"
#include "game/alchemy/potions/potion_data.h"
#include "game/characters/character_instance.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/scene/triggers/reactable_events.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/stage_characters/meals/food_answer_state.h"
#include "game/stage_characters/rig_handler.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/displays/template_display.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "render/particles/particles.h"

class CharacterPotionEffectState : public FoodAnswerState {
 public:
  CharacterPotionEffectState() { _visual.Arrived.Add(this, &CharacterPotionEffectState::OnVisualArrived); }
  ~CharacterPotionEffectState() override { _visual.Clear(); }

  void Enter() override {
    FoodAnswerState::Enter();
    _endsAt = 0;
    const std::shared_ptr<IConsumable> meal = Meals() ? Meals()->TakeLast() : nullptr;
    _potion = meal ? meal->Potion() : nullptr;
    if (!_potion) return Log::Error("Entered CharacterPotionEffectState without a PotionEffect being set.", Handler());
    _enterTime = Time::Now();
    _endsAt = _enterTime + Effect().MinDuration();
    Meals()->DropOthers();
    if (Animators()) Animators()->SetInt("OneShotType", int(Effect().OneShot()));
    Act("OneShot", &CharacterAnimatorEvents::OneShotComplete, {.While = "IsEnchanted"});
    const auto company = Handler().GetComponent<CharacterReactionHandler>();
    if (Effect().Reaction() && company) Effect().Reaction()->SendEvent(company->EyesLookAtPosition(), {});
    _visual.Clear();
    _visual.Show(Effect().VfxReference(), VfxParent());
    meal->ChosenConsumableReaction = -1;
    GameEventDispatcher::DispatchEvent(ConsumableGameEvent{*meal});
    if (Effect().CustomEffect()) Copy(Effect().CustomEffect()->Root(), {.Parent = Handler().OwnObject()});
  }
  void Exit() override {
    if (_potion && Effect().IsVfxStateBound()) _visual.Clear();
    _potion = {};
    if (Rig()) Rig()->SetLookAtEnabled(false);
    FoodAnswerState::Exit();
  }

 private:
  const PotionEffect& Effect() const { return _potion->Effect(); }

  // It has acted: until the effect is over, it looks at the child.
  std::string Next() override {
    if (Time::Now() >= _endsAt) return FoodAnswerState::Next();
    if (Rig()) Rig()->SetLookAtEnabled(true);
    return Name();
  }

  Ref<SceneObject> VfxParent() const {
    const std::string& name = Effect().BoneName();
    const Ref<ICharacterInstance> doll = Handler().CharacterInstance();
    if (name.empty() || !doll) return Handler().OwnObject();
    if (const Ref<SceneObject> bone = doll->Bone(name)) return bone;
    Log::Error("Bone [" + name + "] not found in bones map. Defaulting to character root.", Handler());
    return Handler().OwnObject();
  }

  // One that is still to come holds nothing up.
  void OnVisualArrived(Ref<SceneObject> visual) {
    if (!visual)
      return Log::Error("There is nothing to see of what it has drunk: the visual does not load.", Handler());
    const auto particles = visual->GetBelow<ParticleSystem>();
    if (_potion && particles && Effect().IsVfxStateBound())
      _endsAt = std::max(_endsAt, _enterTime + particles->Duration);
  }

  Handle<PotionIngredientData> _potion;  // none: it shows nothing
  TemplateDisplay _visual;
  float _enterTime = 0, _endsAt = 0;  // seconds
};

TYPE(CharacterPotionEffectState, "Vantor.VIX.Characters.Controller.States.CharacterPotionEffectState") {}
