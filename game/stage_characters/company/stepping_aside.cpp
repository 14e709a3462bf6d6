// SteppingAside, on each doll: whoever is put onto a seat or the dance floor stays there, so a friend who hides her
// face, or is hidden by her, makes way. Only one who stands and does nothing hops aside, or dances on at another place
// of the floor, and stays in the room and in the picture.
#include <algorithm>

#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/placing_rules.h"
#include "game/interaction/placing/sight.h"
#include "game/interaction/placing/steps_aside.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/rig_handler.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"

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
    if (event.Status != DragAndDropStatus::DropEnd || event.SimulatedStartTouch || !event.SceneObjectDragged) return;
    const auto newcomer = event.SceneObjectDragged->GetComponent<CharacterHandler>();
    const auto hopping = event.SceneObjectDragged->GetComponent<SteppingAside>();
    if (hopping && Time::Now() < hopping->_hopsUntil) return;  // nobody makes way for that
    if (newcomer && newcomer->IsSeated() && &newcomer->OwnObject() != &OwnObject()) StartRoutine(MakeWay(newcomer));
  }

  // First they greet each other.
  Routine MakeWay(Ref<CharacterHandler> newcomer) {
    constexpr float Settling = 0.5f, Patience = 30;  // seconds
    co_await Seconds(Settling);
    const float givesUpAt = Time::Now() + Patience;
    while (!IsFree() && Time::Now() < givesUpAt) co_await NextFrame();
    if (!newcomer || !newcomer->IsSeated() || !IsFree()) co_return;
    SceneObject& other = newcomer->OwnObject();
    if (Hides(OwnObject(), other) || Hides(other, OwnObject())) co_await HopAside();
  }

  bool IsDancing() const { return GetComponent<CharacterHandler>()->StateName() == "CharacterLoopingHandsFreeState"; }

  // More than a fifth of the face.
  static bool Hides(const SceneObject& doll, SceneObject& other) {
    const std::vector<Ref<Collider>> hiding = BeforeFace(other);
    return std::ranges::count_if(hiding, [&](const auto& part) { return part->OwnObject().IsBelow(doll); }) > 2;
  }

  // To the nearest place on the same ground where all are seen, or to another one to dance. One look a frame: each
  // takes a while.
  Routine HopAside() {
    constexpr float Nearest = 0.25f, Step = 0.15f, Farthest = 1.8f, Level = 0.02f, Longest = 2;  // metres, seconds
    constexpr float Tolerable = 0.4f;                                                            // of a face
    constexpr double Patience = 0.004;
    static constexpr Occasion Occasions[] = {Occasion::LetGo, Occasion::AmongToys};
    static constexpr Vec3 Held(0, 0.3f, 0),
        Ways[] = {{-1, 0, 0}, {1, 0, 0}, {-0.7f, 0, -0.7f}, {0.7f, 0, -0.7f}, {-0.7f, 0, 0.7f}, {0.7f, 0, 0.7f}};
    const Vec3 here = OwnObject().Position();
    const PlacingRules rules(OwnObject());
    const Sight picture;
    for (const Occasion occasion : Occasions)
      for (float far = Nearest; far < Farthest; far += Step)
        for (const Vec3& way : Ways) {
          const auto place =
              GetComponent<InteractionHandler>()->FindRestBelow(here + Held + far * way, occasion, Patience);
          const bool fits = place && bool(place->Holder) == IsDancing() &&
                            std::abs(place->Position.y - here.y) < Level &&
                            rules.WhyNotFrom(here, place->Position, &picture) == Fault::None;
          if (fits && (!place->Holder || HiddenOfFaces(*GetComponent<Collider>(), place->Position) < Tolerable)) {
            _hopsUntil = Time::Now() + Longest;
            ::HopAside({{OwnObject(), *place}});
            co_return;
          }
          co_await NextFrame();
          if (!IsFree()) co_return;
        }
  }

  float _hopsUntil = -Unlimited;
};

bool SteppingAside::IsFree() const {
  const auto handler = GetComponent<CharacterHandler>();
  const Ref<RigHandler> rig = handler->GetRigHandler();
  const auto held = GetComponent<DollhouseDragAndDroppable>();
  if (held->IsDragging() || held->IsDropping() || (rig && rig->IsHoldingAnything())) return false;
  return IsDancing() || (handler->StateName() == "CharacterIdleState" && !handler->IsSeated());
}

TYPE(SteppingAside, "Vantor.VIX.Characters.SteppingAside") { type.Base<Component>(); }
