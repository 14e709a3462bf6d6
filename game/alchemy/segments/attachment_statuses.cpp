// AttachmentCombinableStatus, AttachmentIngredientReceiverStatus: what an anchor holds takes part in no recipe, or
// takes no ingredient, as long as it is held. Beside the anchor.
#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/scene/attachments/attachment_graph.h"
#include "object/type.h"

class AttachmentCombinableStatus : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (!_anchor) return;
    SwitchAll(false);
    _anchor->AttachmentAdded.Add(this, [this](Ref<IAnchor>, Ref<IAttachment> added) { Switch(*added->Root(), false); });
    _anchor->AttachmentRemoved.Add(this, [this](Ref<IAnchor>, Ref<IAttachment> left) { Switch(*left->Root(), true); });
  }
  void OnDisabled() override {
    if (!_anchor) return;
    _anchor->AttachmentAdded.RemoveAll(Ref<const Object>(this));
    _anchor->AttachmentRemoved.RemoveAll(Ref<const Object>(this));
    SwitchAll(true);
  }
  virtual void Switch(SceneObject& thing, bool isOn) {
    if (const auto combinable = thing.GetComponent<CombinableBehaviour>()) combinable->SetIsTaken(!isOn);
  }

 private:
  void SwitchAll(bool isOn) {
    for (const Ref<IAttachment>& held : _anchor->Attachments()) Switch(*held->Root(), isOn);
  }
  void Author(Authoring& authoring) { authoring.Default(_anchor, GetComponent<IAnchor>()); }
  Ref<IAnchor> _anchor;
};

class AttachmentIngredientReceiverStatus : public AttachmentCombinableStatus {
 protected:
  void Switch(SceneObject& thing, bool isOn) override {
    const auto receiver = thing.GetComponent<IIngredientReceiver>().As<Component>();
    if (!receiver || receiver->IsEnabled() == isOn) return;
    if (!isOn) _switchedOff.push_back(receiver);
    if (!isOn || std::erase(_switchedOff, receiver)) receiver->SetEnabled(isOn);
  }

 private:
  std::vector<Ref<Component>> _switchedOff;
};

TYPE(AttachmentCombinableStatus, "Vantor.VIX.Alchemy.AttachmentCombinableStatus") {
  type.Base<Component>();
  type.Field("Anchor", &AttachmentCombinableStatus::_anchor);
  type.Authoring(&AttachmentCombinableStatus::Author);
}
TYPE(AttachmentIngredientReceiverStatus, "Vantor.VIX.Ingredients.AttachmentIngredientReceiverStatus") {
  type.Base<AttachmentCombinableStatus>();
}
