// BackWear: wings, capes, tails and whatever else hangs on a doll's back are not drawn while it lies. They would come
// out below the mattress, and through the front of the bed.
#include <algorithm>

#include "game/characters/character_customization.h"
#include "game/characters/character_instance.h"
#include "game/stage_characters/character_handler.h"
#include "object/type.h"
#include "render/renderer.h"

class BackWear : public Component {
  DESCRIBED;

 protected:
  // After all that moves the doll: what it wears goes in the same picture in which it lies down.
  void OnLateUpdate() override {
    const auto doll = GetComponent<CharacterHandler>();
    if (!doll || !doll->CharacterInstance() || doll->IsLying() == _isHidden) return;
    _isHidden = !_isHidden;
    // Not by the renderers' own switch: that is used to hide the whole doll for a while.
    for (const Ref<Renderer>& renderer : doll->CharacterInstance()->Renderers())
      if (renderer && HangsOnBack(*renderer)) renderer->OwnObject().SetActive(!_isHidden);
  }

 private:
  static bool HangsOnBack(const Renderer& renderer) {
    const auto piece = renderer.GetAbove<CharacterCustomizationComponent>();
    return renderer.OwnObject().Name() == "Tail" || (piece && std::ranges::count(piece->Region, "Back") > 0);
  }

  bool _isHidden = false;
};

TYPE(BackWear, "Vantor.VIX.Characters.Controller.BackWear") { type.Base<Component>(); }
