// NewDressEventBehaviour: a doll comes back from the table where clothes are made. It shows itself, and those around it
// cheer.
#include "game/characters/character_instance.h"
#include "game/core/services/core_services.h"
#include "game/scene/theatre/narrow_picture.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/flow/view.h"
#include "object/type.h"

class NewDressEventBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnStart() override {
    if (!IsLoadingScreenActive() || !HasNewDress()) return;
    BringIntoPicture(OwnObject().Position());
    CoreServices::Get<ILoadingScreensService>()->LoadingScreenHidden.Add(
        this, &NewDressEventBehaviour::OnLoadingScreenHidden);
  }

 private:
  bool HasNewDress() const {
    const Ref<View> view = FlowManager::IsInstanceNull() ? Ref<View>() : FlowManager::Instance().CurrentView();
    const bool* hasMade = view ? view->Parameters().Find<bool>("CLOTHING_DESIGNER_SUCCESS") : nullptr;
    const std::string* wearer = view ? view->Parameters().Find<std::string>("CHARACTER_ID") : nullptr;
    const Ref<ICharacterInstance> doll = GetComponent<CharacterHandler>()->CharacterInstance();
    return hasMade && *hasMade && wearer && doll && *wearer == doll->ID();
  }
  void OnLoadingScreenHidden() {
    if (const auto screens = CoreServices::Get<ILoadingScreensService>())
      screens->LoadingScreenHidden.Remove(this, &NewDressEventBehaviour::OnLoadingScreenHidden);
    if (_reactableEvent)
      _reactableEvent->SendEvent(GetComponent<CharacterReactionHandler>()->EyesLookAtPosition(), {OwnObject()});
    GetComponent<CharacterHandler>()->ChangeState("CharacterPostClothingDesignerState");
  }

  Handle<ScriptableReactableEvent> _reactableEvent;
};

TYPE(NewDressEventBehaviour, "Vantor.VIX.Characters.ReactableEvents.NewDressEventBehaviour") {
  type.Base<Component>();
  type.Field("ReactableEvent", &NewDressEventBehaviour::_reactableEvent);
}
