// Whoever is set down beside somebody is greeted, and greets. Out of the tray, with nobody near, a doll greets the
// child.
#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/tagged_locator.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/company_events.h"
#include "game/stage_characters/company/company_state.h"
#include "object/type.h"

namespace {
constexpr float EventRadius = 2;  // metres
}  // namespace

class GreetingsEventProcessor : public ICharacterEventProcessor {
 public:
  std::string CharacterState() const override { return "CharacterGreetingsState"; }
  bool ProcessEvent(IEventData& event, CharacterReactionHandler& doll) override {
    auto* greeting = dynamic_cast<GreetingsEvent*>(&event);
    if (!greeting) return false;
    if (!greeting->IsSettled) greeting->AvailableParticipants.push_back(doll);
    doll.IsSoloGreetings = greeting->AvailableParticipants.empty();
    return greeting->IsSettled;
  }
};

class GreetingsEventBehaviour : public Component {
  DESCRIBED;

 public:
  void OnCharacterDragStart(Ref<DragAndDroppable>) {
    if (Drag().IsCreatedFromTray) return;  // it has not been here yet
    _nearbyCharactersOnDragStart =
        s_locator.GetAllInRange(CharacterTags::Character, OwnObject().Position(), EventRadius);
  }

  // The last to hear of it: the doll is idle by then.
  void OnCharacterDropEnded(Ref<DragAndDroppable>) {
    const std::vector<Ref<SceneObject>> known = std::exchange(_nearbyCharactersOnDragStart, {});
    const auto destruction = CoreServices::Get<IDestructionService>();
    const bool isPutByHand = Drag().IsCreatedFromTray || !Drag().IsSimulatingStartTouch();
    if (!isPutByHand || (destruction && destruction->IsSceneObjectMarkedToBeDestroyed(OwnObject()))) return;

    GreetingsEvent event(OwnObject().Position());
    ReactableEvents::SendEvent(event, EventRadius, {OwnObject()});
    std::vector<Ref<CharacterReactionHandler>> others = std::exchange(event.AvailableParticipants, {});
    std::erase_if(
        others, [&](const auto& other) { return std::ranges::count(known, Ref<SceneObject>(other->OwnObject())) > 0; });
    std::ranges::sort(others, {}, [&](const auto& other) {
      return glm::distance(other->OwnObject().Position(), OwnObject().Position());
    });
    event.IsSettled = true;
    const auto own = GetComponent<CharacterReactionHandler>();
    const auto chosen = std::ranges::find_if(
        others, [&](const auto& other) { return own->IsValidEventPosition(other->EyesLookAtPosition(), false); });
    if (chosen != others.end()) {
      event.AvailableParticipants = {*chosen};
      event.EventPosition = own->EyesLookAtPosition();
      (*chosen)->ProcessEvent(event);
      event.EventPosition = (*chosen)->EyesLookAtPosition();
      own->ProcessEvent(event);
    } else if (Drag().IsCreatedFromTray) {
      event.EventPosition = own->EyesLookAtPosition();
      own->ProcessEvent(event);
    }
  }

 private:
  DollhouseDragAndDroppable& Drag() const { return *GetComponent<DollhouseDragAndDroppable>(); }
  static inline const TaggedSceneObjectLocator s_locator;
  std::vector<Ref<SceneObject>> _nearbyCharactersOnDragStart;
};

// Who stands there begins at once, the newcomer when it has landed.
class CharacterGreetingsState : public CompanyState {
 public:
  void Enter() override {
    CompanyState::Enter();
    _hasGreeted = false;
  }

 private:
  bool IsTurning() const override { return !Company().IsSoloGreetings; }
  std::string Next() override {
    if (_hasGreeted) return CompanyState::Next();
    if (Landed() < 0.4f) return Name();
    _hasGreeted = true;
    Play("Greet", &CharacterAnimatorEvents::GreetingComplete);
    return Name();
  }

  bool _hasGreeted = false;
};

TYPE(GreetingsEventProcessor, "Vantor.VIX.Characters.ReactableEvents.GreetingsEventProcessor") {
  type.Base<ICharacterEventProcessor>();
}
TYPE(GreetingsEventBehaviour, "Vantor.VIX.Characters.ReactableEvents.GreetingsEventBehaviour") {
  type.Base<Component>();
  type.Method("OnCharacterDragStart", &GreetingsEventBehaviour::OnCharacterDragStart);
  type.Method("OnCharacterDropEnded", &GreetingsEventBehaviour::OnCharacterDropEnded);
}
TYPE(CharacterGreetingsState, "Vantor.VIX.Characters.Controller.States.CharacterGreetingsState") {}
