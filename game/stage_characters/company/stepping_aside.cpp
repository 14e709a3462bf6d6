// SteppingAside, on each doll: whoever has been put somewhere stays there, and a friend who hides her face, or is
// hidden by her, makes way. Only one who does nothing else hops aside, at most with a toy, or dances on at another
// place of the floor. While she finds none she looks again now and then.
#include "game/core/house_layers.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/faces.h"
#include "game/interaction/placing/steps_aside.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/company_state.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/physics.h"

class SteppingAside : public Component, public IStepsAside {
  DESCRIBED;

 public:
  bool IsFree() const override;

 protected:
  void OnEnabled() override {
    GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &SteppingAside::OnDrop);
  }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this, &SteppingAside::OnDrop);
  }

 private:
  void OnDrop(const DragAndDropGameEvent& event) {
    if (event.Status != DragAndDropStatus::DropStart || !event.SceneObjectDragged) return;
    const SceneObject& newcomer = *event.SceneObjectDragged;
    if (newcomer.GetComponent<DollhouseDragAndDroppable>()->IsSimulatingStartTouch()) return;  // her room opens
    if (&newcomer != &OwnObject() && !newcomer.GetComponent<SteppingAside>()) return;
    if (&newcomer != &OwnObject() && IsNextDoor(newcomer.Position().x)) return;
    _looking.Stop();
    if (&newcomer != &OwnObject()) _looking = StartRoutine(Look());
  }

  bool IsNextDoor(float across) const {
    constexpr float Middle = 0.5f;  // metres: of a doll
    const Vec3 here = OwnObject().Position() + Vec3(0, Middle, 0);
    return bool(Physics::Linecast(here, {across, here.y, here.z}, {HouseLayers::Walls, Triggers::Skip}));
  }

  // Who greets or eats does so first. One friend looks in each frame, for that takes long; the next one then sees where
  // she has gone.
  Routine Look() {
    static float s_lookedAt = 0;
    for (float pause = 0.5f;; pause *= 2) {  // seconds
      do co_await NextFrame();
      while (std::exchange(s_lookedAt, Time::Now()) == Time::Now());
      if (HiddenFaces(OwnObject()) <= Faces::Tolerable) co_return;
      int patience = 400;  // looks
      const auto handler = GetComponent<InteractionHandler>();
      const std::optional<RestingPlace> place = IsFree() ? handler->FindHop(&patience) : std::nullopt;
      if (place) co_return HopAside({{OwnObject(), *place}});
      co_await Seconds(pause);
    }
  }

  RunningRoutine _looking;
};

bool SteppingAside::IsFree() const {
  const auto handler = GetComponent<CharacterHandler>();
  const auto held = GetComponent<DollhouseDragAndDroppable>();
  if (held->IsDragging() || held->IsDropping()) return false;
  const std::string state = handler->StateName();
  const bool stands = state == "CharacterIdleState" || state == "CharacterHoldingAnimationState" ||
                      handler->CurrentState().As<CompanyState>();
  return state == "CharacterLoopingHandsFreeState" || (stands && !handler->IsSeated());
}

TYPE(SteppingAside, "Vantor.VIX.Characters.SteppingAside") { type.Base<Component>(); }
