/*
 * Runs the main menu: on loading it makes its own scene the active one and settles whether the
 * name ribbon is seen, and on opening it hides the loading screen. The ribbon is looked at again
 * whenever the language changes.
 */
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/flow/view.h"
#include "game/ui/text/vui_text.h"
#include "object/type.h"
#include "scene/scenes.h"

class MainMenuView : public View {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;  // and takes the loading screen away

 private:
  // The picture says the game's name in one language; a ribbon below it does in the others.
  void ShowName();
  Ref<SceneObject> _nameRibbon;
  std::string _nameOnPicture;
};

TYPE(MainMenuView, "Vantor.VIX.UI.MainMenuView") {
  type.Base<View>();
  type.Field("NameRibbon", &MainMenuView::_nameRibbon);
  type.Field("NameOnPicture", &MainMenuView::_nameOnPicture);
}

void MainMenuView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  Scenes::SetActive(OwnObject().GetScene());
  // Called once by hand, since the event tells only of later changes.
  ShowName();
  if (const auto localization = CoreServices::Get<ILocalizationService>())
    localization->LocaleUpdated.Add(this, &MainMenuView::ShowName);
}

void MainMenuView::ShowName() {
  // With "Doll House" in the picture, a title that reads "Doll House" hides the ribbon, and any
  // other title shows it.
  if (_nameRibbon) _nameRibbon->SetActive(VUIText::GetLocalizedText("APP_TITLE", _nameOnPicture) != _nameOnPicture);
}

void MainMenuView::OnViewOpened() {
  View::OnViewOpened();
  const Ref<ILoadingScreensService> screens = CoreServices::Get<ILoadingScreensService>();
  // Both a missing service and a screen that is already gone are fine here.
  if (screens && screens->IsLoadingScreenActive()) screens->HideScreen();
}
