// AdvertisementAgeGate: a gate that lets everybody through at once. No action leads here.
#include "game/ads/road/road_to_map.h"
#include "game/grownups/gate/number_age_gate_view.h"
#include "game/persistence/saves/save_manager.h"
#include "object/type.h"

class AdvertisementAgeGate : public BirthYearAgeGateView {
  DESCRIBED;

 protected:
  // The base class wakes first, so the panels are hidden after whatever it does to them. Either
  // reference may be empty.
  void OnWake() override {
    BirthYearAgeGateView::OnWake();
    for (const Ref<SceneObject>& panel : {_messageBox, _gate})
      if (panel) panel->SetActive(false);
  }
  void OnLateUpdate() override {
    // LeadOn returns false while the flow is busy, so the next late update asks again. The pass is
    // saved only after the flow has taken the action.
    if (State() != ViewStateId::Opened || !RoadToMap::LeadOn()) return;
    SaveManager::Instance().Save("PASSED_ADVERTISEMENT_AGEGATE", true);
  }

 private:
  Ref<SceneObject> _messageBox, _gate;
};

TYPE(AdvertisementAgeGate, "Vantor.Network.AdvertisementAgeGate") {
  type.Base<BirthYearAgeGateView>();
  type.Field("MessageBox", &AdvertisementAgeGate::_messageBox);
  type.Field("Gate", &AdvertisementAgeGate::_gate);
}
