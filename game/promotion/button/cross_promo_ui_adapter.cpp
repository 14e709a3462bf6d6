// CrossPromoUIAdapter: lets whoever hides the whole screen, as while a picture of the room is taken, take the more-apps
// button along. It stands beside the button's panel.
#include "game/promotion/button/vantor_network_hub_button.h"
#include "game/touch/widgets/ui_panel.h"
#include "game/ui/elements/ui_element.h"
#include "object/type.h"

class CrossPromoUIAdapter : public Component, public IUIElement {
  DESCRIBED;

 public:
  const std::string& ID() const override {
    static const std::string id = "CrossPromoUI";
    return id;
  }
  void Show() override;
  void Hide() override;

 private:
  void SetEffects(bool areShown);
  std::vector<Ref<SceneObject>> _effects;
};

TYPE(CrossPromoUIAdapter, "Vantor.VIX.CrossPromoUIAdapter") {
  type.Base<Component>();
  type.Field("Effects", &CrossPromoUIAdapter::_effects);
}

// Not if its manager has taken it away meanwhile.
void CrossPromoUIAdapter::Show() {
  const Ref<VantorNetworkHubButton> button = OwnObject().GetAbove<VantorNetworkHubButton>();
  if (!button || !button->IsShown()) return;
  GetComponent<UIPanel>()->Show();
  SetEffects(true);
}

void CrossPromoUIAdapter::Hide() {
  GetComponent<UIPanel>()->Hide();
  SetEffects(false);
}

void CrossPromoUIAdapter::SetEffects(bool areShown) {
  for (const Ref<SceneObject>& effect : _effects)
    if (effect) effect->SetActive(areShown);
}
