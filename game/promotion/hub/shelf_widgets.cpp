/*
 * Adds a logo, a banner and a resizing rectangle to what a page can hold. Logo and banner reuse
 * the icon's setup and its tap.
 */
#include "game/promotion/hub/shelf_widgets.h"

#include "canvas/canvas_rect.h"
#include "game/ui/widgets/vui_image.h"
#include "object/type.h"

TYPE(UILogo, "Vantor.VantorNetwork.UILogo") { type.Base<UIIcon>(); }
TYPE(UIBanner, "Vantor.VantorNetwork.UIBanner") {
  type.Base<UIIcon>();
  type.Field("BannerImage", &UIBanner::_bannerImage);
}
TYPE(UIResizeScrollRect, "Vantor.VantorNetwork.UIResizeScrollRect") {
  type.Base<Component>();
  type.Field("ScrollRect", &UIResizeScrollRect::_scrollRect);
}

void UILogo::SetupLogo(TappedApp app, const Handle<Texture>& logo) {
  SetupIcon(std::move(app));
  // Has to follow SetupIcon, which puts the game's icon into this same image.
  _iconImage->SetTexture(logo);
}

void UIBanner::SetupBanner(TappedApp app, const Handle<Texture>& banner) {
  SetupIcon(std::move(app));
  _bannerImage->SetTexture(banner);
}

void UIResizeScrollRect::OnStart() {
  constexpr float Bottom = -275;
  const Ref<SceneObject> page = OwnObject().Parent();
  // More than one child means that something stands beside this object on the page.
  if (page && page->ChildCount() > 1) _scrollRect->SetOffsetMin({_scrollRect->OffsetMin().x, Bottom});
}
