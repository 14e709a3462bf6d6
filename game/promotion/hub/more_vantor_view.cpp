/*
 * Describes the hub's view types to the templates and fills a game's icon. SetupIcon stores the
 * game together with what a report needs, and Tap later sends the same record on.
 */
#include "game/promotion/hub/more_vantor_view.h"

#include "game/ui/text/vui_text.h"
#include "game/ui/widgets/vui_image.h"
#include "object/type.h"

TYPE(MoreVantorView, "Vantor.VantorNetwork.MoreVantorView") { type.Base<Component>(); }
TYPE(TappableHubAsset, "Vantor.VantorNetwork.TappableHubAsset.eType") {
  using enum TappableHubAsset;
  // These names are more than labels for templates: SetupIcon writes them into reports as the
  // medium.
  type.Member("None", None);
  type.Member("Img", Img);
  type.Member("Ico", Ico);
  type.Member("Vid", Vid);
  type.Member("Scr", Scr);
  type.Member("Ban", Ban);
  type.Member("Log", Log);
}
TYPE(UIIcon, "Vantor.VantorNetwork.UIIcon") {
  type.Base<Component>();
  type.Field("IconImage", &UIIcon::_iconImage);
  type.Field("AppName", &UIIcon::_appName);
  type.Field("AssetType", &UIIcon::_assetType);
  type.Method("Tap", &UIIcon::Tap);
}

void UIIcon::SetupIcon(TappedApp app) {
  _app = std::move(app);
  // A type set in the template overrides the medium given by the caller.
  if (_assetType != TappableHubAsset::None) _app.Medium = Types::NameOf(_assetType).data();
  if (_iconImage) {
    _iconImage->SetTexture(_app.Icon);
    // Without a texture the image is switched off instead of showing blank.
    _iconImage->SetEnabled(bool(_app.Icon));
  }
  const std::string& second = _app.App->AppNameLine2;
  if (_appName) _appName->SetValue(_app.App->AppNameLine1 + (second.empty() ? "" : " " + second));
}

void UIIcon::Tap() {
  if (_app.App && _app.App->HasPage()) ButtonTapped(_app);
}
