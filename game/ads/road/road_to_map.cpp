/*
 * Leads trips to the map aside by listening to the flow's RedirectAction and naming another view
 * in place of the map. Open creates the one listener, which remembers for the session whether the
 * warning and the intro have had their turn. The warning is tried first, the intro on a trip that
 * has no warning. The screens so reached call LeadOn to trigger the map's action again, and by
 * then the flags let it through.
 */
#include "game/ads/road/road_to_map.h"

#include <memory>

#include "game/ads/interstitials/interstitials.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/save_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "loop/session.h"

namespace RoadToMap {
Event<> OnDidPassAdWarningView;

namespace {
constexpr const char* Map = "MAIN_MENU";

struct Guide : Object {
  bool HasWarned = false, HasShownIntro = false;  // or has decided not to

  // Others may lead off the same road. Whoever comes first is not disturbed.
  void OnRedirectAction(const ActionNode& action, std::string& viewKey) {
    // A view key that is already filled belongs to another listener. A map on the stack is being
    // returned to, not entered, so nothing comes in between.
    if (!viewKey.empty() || action.View != Map || FlowManager::Instance().IsViewOnTheStack(Map)) return;
    if (ShouldWarn()) {
      viewKey = "ADVERTISEMENT_WARNING";
    } else if (ShouldShowIntro()) {
      viewKey = "ADVERTISEMENT_INTRO";
    }
  }

  bool ShouldWarn() {
    if (HasWarned || !AdvertisementHelper::AreAdvertisementsEnabled() || FirstWord() == Word::None) return false;
    // Set before the question, so a no is final for this session too. The early return above
    // leaves it unset: settings that arrive later still get their chance.
    HasWarned = true;
    return AdvertisementHelper::ShouldShowAdvertisementWarning();
  }
  // Whoever knows the house wants to play: behind a garden, too.
  bool ShouldShowIntro() {
    if (HasShownIntro || EntryInterstitialComponent::HasEnteredView() || !SaveManager::Instance().IsFirstLaunch())
      return false;
    // Only a yes is kept. If no film can be shown now, the next trip asks again.
    return HasShownIntro = AdvertisementHelper::CanShowAdvertisement(IntroLocation);
  }
};
std::unique_ptr<Guide> s_guide;
// Dropping the guide forgets both flags and lets Open create a new one in the next session.
const SessionReset s_guideReset([] {
  OnDidPassAdWarningView.Clear();
  s_guide.reset();
});
}  // namespace

void Open() {
  // A second call changes nothing. Without a flow manager nothing is created either, so Open can
  // be called again later.
  if (s_guide || FlowManager::IsInstanceNull()) return;
  s_guide = std::make_unique<Guide>();
  FlowManager::Instance().RedirectAction.Add(s_guide.get(), &Guide::OnRedirectAction);
}

bool IsWarningDue() {
  // Unlike ShouldWarn this leaves HasWarned alone, so it may be asked any number of times.
  return s_guide && !s_guide->HasWarned && FirstWord() != Word::None &&
         AdvertisementHelper::IsAdvertisementWarningDue();
}

Word FirstWord() {
  switch (AdvertisementHelper::Configuration().WarningViewAction) {
    case WarningViewAction::AGE_GATE:
    case WarningViewAction::AGE_GATE_MESSAGE_BOX:
      // A known year, or a country without the gate, makes the question needless; the age then
      // decides between the message and nothing.
      if (!KnowsYearOfBirth() && AdvertisementHelper::IsAdvertisementMixedAudienceGateEnabledByCountry())
        return Word::Question;
      return AdvertisementHelper::IsUnderage() ? Word::Message : Word::None;
    case WarningViewAction::MESSAGE_BOX:
    case WarningViewAction::MESSAGE_BOX_AGE_GATE: return Word::Message;
    default: return Word::None;
  }
}

bool KnowsYearOfBirth() { return SaveManager::Instance().ContainsKey("BIRTHYEAR"); }

bool LeadOn(const std::string& action) {
  // False tells the calling screen to try again in a later frame.
  if (FlowManager::IsInstanceNull() || FlowManager::Instance().IsBusy()) return false;
  return FlowManager::Instance().TriggerAction(action);
}

void HideCurtain() {
  if (IsLoadingScreenActive()) CoreServices::Get<ILoadingScreensService>()->HideScreen();
}
}  // namespace RoadToMap
