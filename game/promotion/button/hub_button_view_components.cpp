/*
 * Decides frame by frame whether a view may have the button, and has the manager show or remove
 * it. Whatever comes in front of the view removes the button and sets the waiting time back to
 * zero. The sandbox variant puts a delay and a stage context before the same steps. The monitor is
 * separate: it watches the hub itself, switches listed objects off and pushes a context while the
 * hub shows, and undoes both afterwards.
 */
#include "game/promotion/button/hub_button_view_components.h"

#include "game/ads/play_time/play_time_tracker_events.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/services/core_services.h"
#include "game/persistence/configurations/configuration_manager.h"
#include "game/promotion/button/vantor_network_hub_button_manager.h"
#include "game/promotion/hub/vantor_network_hub_ad_service.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/ui/flow/flow_manager.h"
#include "loop/time.h"
#include "object/type.h"

namespace {
constexpr float Rest = 3;  // seconds until it comes back
const StageContext s_dollhouseContext{"Dollhouse"}, s_moreAppsContext{"VantorNetwork_MoreApps"};

// In its first sessions a family meets the house alone.
bool IsNewPlayer() {
  // Without tracking data nobody counts as new. With the default of 1, the first session has no
  // button and the second one may.
  const auto& played = PlayTimeTrackerEvents::Tracking();
  return played && played->SessionsCurrentInstall <=
                       ConfigurationManager::Instance().GetIntValue("ShowMoreAppsButtonAfterSessionCount", 1);
}
}  // namespace

bool VantorNetworkHubButtonViewComponent::IsFree() const {
  return CurrentView && FlowManager::IsSettled() && FlowManager::Instance().CurrentView() == CurrentView &&
         !AdvertisementHelper::IsAttemptingToShowAd();
}

void VantorNetworkHubButtonViewComponent::OnUpdate() {
  if (VantorNetworkHubButtonManager::IsInstanceNull()) return;
  if (!IsFree()) {
    _rested = 0;
    return Remove();
  }
  _rested += Time::Delta();
  // The first free frame skips the wait, because the exchange still yields false there; from then
  // on _rested has to reach 3 seconds.
  if (_isShown || (std::exchange(_hasBeenFree, true) && _rested < Rest) || IsNewPlayer()) return;
  _isShown = true;
  VantorNetworkHubButtonManager::Instance().ShowHubButton(_hubButtonLocation, CurrentView->OwnObject());
}

void VantorNetworkHubButtonViewComponent::Remove() {
  // Runs in each frame that is not free, and on closing and disabling. The exchange lets only the
  // first call after a showing reach the manager.
  if (std::exchange(_isShown, false) && !VantorNetworkHubButtonManager::IsInstanceNull())
    VantorNetworkHubButtonManager::Instance().RemoveVantorNetworkHubButton();
}

// While the child plays with the room: neither dresses a doll nor paints.
class VNHBSandboxViewComponent : public VantorNetworkHubButtonViewComponent {
  DESCRIBED;

 protected:
  void OnStart() override {
    _delay = float(ConfigurationManager::Instance().GetIntValue("MoreAppsButtonSandboxDelay", 60));
  }
  void OnUpdate() override {
    // Counts all updates of this component, free or not, up to the delay. The frame that reaches
    // it goes straight on to the base, and a delay of 0 holds nothing back.
    if (_played < _delay && (_played += Time::Delta()) < _delay) return;
    VantorNetworkHubButtonViewComponent::OnUpdate();
  }
  bool IsFree() const override {
    const auto contexts = CoreServices::Get<IStageContextService>();
    return contexts && contexts->IsActive(s_dollhouseContext) && VantorNetworkHubButtonViewComponent::IsFree();
  }

 private:
  float _delay = 60, _played = 0;  // seconds
};

// While the hub is in front, the room knows it, and what lies over the room is switched off.
class VantorNetworkHubMonitor : public Component {
  DESCRIBED;

 protected:
  void OnUpdate() override {
    const auto hubs = CoreServices::Get<VantorNetworkHubAdService>();
    if (hubs && hubs->MoreVantorHubIsShowing()) return Suspend();
    if (_isSuspended) Resume();
  }

 private:
  void Suspend();
  void Resume();

  std::vector<Ref<SceneObject>> _objectsToDisable;
  std::vector<Ref<SceneObject>> _disabled;  // those that were on
  bool _isSuspended = false, _hasContext = false;
};

void VantorNetworkHubMonitor::Suspend() {
  // OnUpdate comes here in each frame that the hub shows, but the context must be pushed only
  // once.
  if (std::exchange(_isSuspended, true)) return;
  for (const Ref<SceneObject>& object : _objectsToDisable) {
    // What was already off is not noted down, so Resume will not switch it on.
    if (!object || !object->IsActiveItself()) continue;
    object->SetActive(false);
    _disabled.push_back(object);
  }
  // What shows by itself has a context of its own.
  const auto contexts = CoreServices::Get<IStageContextService>();
  _hasContext = contexts && contexts->IsActive(s_dollhouseContext);
  if (_hasContext) contexts->PushContext(s_moreAppsContext);
}

void VantorNetworkHubMonitor::Resume() {
  // The exchange empties the list, so a repeated attempt finds nothing left to switch on.
  for (const Ref<SceneObject>& object : std::exchange(_disabled, {}))
    if (object) object->SetActive(true);
  const auto contexts = CoreServices::Get<IStageContextService>();
  if (_hasContext && contexts) {
    // _isSuspended stays true on this way out, which makes OnUpdate try again.
    if (!contexts->IsActive(s_moreAppsContext)) return;  // until what came over it has gone
    contexts->PopContext();
  }
  _isSuspended = false;
}

TYPE(VantorNetworkHubButtonViewComponent, "Vantor.VIX.Ads.VantorNetworkHubButtonViewComponent") {
  type.Base<ViewComponent>();
  type.Field("HubButtonLocation", &VantorNetworkHubButtonViewComponent::_hubButtonLocation);
}
TYPE(VNHBSandboxViewComponent, "Vantor.VIX.Ads.VNHBSandboxViewComponent") {
  // HubButtonLocation is described by the base, so no field is added here.
  type.Base<VantorNetworkHubButtonViewComponent>();
}
TYPE(VantorNetworkHubMonitor, "Vantor.VIX.Ads.VantorNetworkHubMonitor") {
  type.Base<Component>();
  type.Field("ObjectsToDisable", &VantorNetworkHubMonitor::_objectsToDisable);
}
