/*
 * Holds the two views that a start passes through. PreloadingView picks a flow action from what
 * the saves say and hands it to the flow manager, which leads on to another view. MainMenuView
 * keeps its name ribbon in step with the language and takes the loading screen away once it is
 * open. Both make their own scene the active one on loading.
 */
#include "game/ui/title/title_views.h"

#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/save_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/text/vui_text.h"
#include "object/type.h"

TYPE(PreloadingView, "Vantor.VIX.Initialization.PreloadingView") {
  type.Base<View>();
  type.Field("StandardLaunchFlowAction", &PreloadingView::_standardLaunchFlowAction);
  type.Field("FirstLaunchFlowAction", &PreloadingView::_firstLaunchFlowAction);
}
TYPE(MainMenuView, "Vantor.VIX.UI.MainMenuView") {
  type.Base<View>();
  type.Field("NameRibbon", &MainMenuView::_nameRibbon);
  type.Field("NameOnPicture", &MainMenuView::_nameOnPicture);
}

void PreloadingView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  Scenes::SetActive(OwnObject().GetScene());
}

void PreloadingView::OnViewOpened() {
  View::OnViewOpened();
  // Without this return, a failed way on would be tried again each time the flow came back here.
  if (FromViewKey == Key) return;  // back again, because there was nothing to lead on to
  // A first launch leads to the introduction even if that is marked as completed; so does a later
  // launch without the mark.
  const bool isKnown = SaveManager::IsInstanceNull() || (!SaveManager::Instance().IsFirstLaunch() &&
                                                         SaveManager::Instance().Load("IsIntroVideoCompleted", false));
  const std::string& action = isKnown ? _standardLaunchFlowAction : _firstLaunchFlowAction;
  if (!FlowManager::IsInstanceNull() && !action.empty()) FlowManager::Instance().TriggerAction(action);
}

void MainMenuView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  Scenes::SetActive(OwnObject().GetScene());
  // Sets the ribbon for the language already in use; the subscription below serves the changes
  // after that.
  ShowName();
  if (const auto localization = CoreServices::Get<ILocalizationService>())
    localization->LocaleUpdated.Add(this, &MainMenuView::ShowName);
}

void MainMenuView::ShowName() {
  // The ribbon is optional. It is active only while the translated title differs from the name in
  // the picture.
  if (_nameRibbon) _nameRibbon->SetActive(VUIText::GetLocalizedText("APP_TITLE", _nameOnPicture) != _nameOnPicture);
}

void MainMenuView::OnViewOpened() {
  View::OnViewOpened();
  const Ref<ILoadingScreensService> screens = CoreServices::Get<ILoadingScreensService>();
  if (screens && screens->IsLoadingScreenActive()) screens->HideScreen();
}
