#include "animation/clip_player.h"
#include "game/persistence/saves/save_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

// A partner's logo. It goes when its clip has ended; after the first start of the game, a tap sends it away.
class PartnerScreenBehaviour : public Component {
  DESCRIBED;

 public:
  void OnButtonClicked() {
    if (!_firstLaunch) Close();
  }
  void OnLogoAnimationEnd() { Close(); }

 protected:
  void OnWake() override { _firstLaunch = SaveManager::Instance().IsFirstLaunch(); }
  void OnUpdate() override;

 private:
  // In front: else it would close what covers it.
  void Close() const {
    const Ref<View> front = FlowManager::IsInstanceNull() ? Ref<View>() : FlowManager::Instance().CurrentView();
    if (front && front == GetAbove<View>()) FlowManager::Instance().TriggerAction("CLOSE");
  }
  bool _firstLaunch = false;
  Ref<ClipPlayer> _logo;
};

TYPE(PartnerScreenBehaviour, "Vantor.VIX.PartnerScreen.PartnerScreenBehaviour") {
  type.Base<Component>();
  type.Field("Logo", &PartnerScreenBehaviour::_logo);
  type.Method("OnButtonClicked", &PartnerScreenBehaviour::OnButtonClicked);
  type.Method("OnLogoAnimationEnd", &PartnerScreenBehaviour::OnLogoAnimationEnd);
}

// One without a clip has ended.
void PartnerScreenBehaviour::OnUpdate() {
  if (!_logo || !_logo->IsPlaying()) OnLogoAnimationEnd();
}
