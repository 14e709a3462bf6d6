#include "canvas/canvas_rect.h"
#include "canvas/graphic.h"
#include "data/files.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/promotion/apps/bicubic_texture_2d_processor.h"
#include "game/promotion/apps/cross_promotion_service.h"
#include "game/promotion/button/hub_button_effects.h"
#include "game/promotion/button/vantor_network_hub_button.h"
#include "game/promotion/button/vantor_network_hub_button_manager.h"
#include "game/promotion/hub/shelf_widgets.h"
#include "game/promotion/network/app_distributor.h"
#include "game/ui/text/vui_text.h"
#include "game/ui/widgets/vui_image.h"
#include "object/type.h"

// For trying out the pieces that show the maker's games: it fills them, and says what was tapped.
class ShopSample : public Component {
  DESCRIBED;

 public:
  void MoveOn();  // the round button, to its next place

 protected:
  void OnStart() override;

 private:
  using AnchorScale = VantorNetworkHubButtonUIAnchorScale;

  Routine Fill();
  Routine FlashOn();
  void OnTapped(const TappedApp& app);

  std::vector<Ref<UIIcon>> _icons;
  Ref<UIBanner> _banner;
  Ref<UILogo> _logo;
  Ref<VUIImage> _fetched, _resampled, _face;
  Ref<VantorNetworkHubButtonUISparkle> _effect;  // of the face
  Ref<AnchorScale> _anchor;
  Ref<CanvasRect> _corner;
  Ref<VUIText> _tapped;
  std::vector<TappedApp> _apps;
};

TYPE(ShopSample, "Vantor.Workbench.ShopSample") {
  type.Base<Component>();
  type.Field("Icons", &ShopSample::_icons);
  type.Field("Banner", &ShopSample::_banner);
  type.Field("Logo", &ShopSample::_logo);
  type.Field("Fetched", &ShopSample::_fetched);
  type.Field("Resampled", &ShopSample::_resampled);
  type.Field("Face", &ShopSample::_face);
  type.Field("Effect", &ShopSample::_effect);
  type.Field("Anchor", &ShopSample::_anchor);
  type.Field("Corner", &ShopSample::_corner);
  type.Field("Tapped", &ShopSample::_tapped);
  type.Method("MoveOn", &ShopSample::MoveOn);
}

void ShopSample::OnStart() {
  for (const Ref<UIIcon>& icon : _icons) ChangeLayersRecursively(icon->OwnObject(), _banner->OwnObject().Layer());
  std::vector<Ref<UIIcon>> all = _icons;
  all.emplace_back(_banner);
  all.emplace_back(_logo);
  for (const Ref<UIIcon>& icon : all) icon->ButtonTapped.Add(this, &ShopSample::OnTapped);
  StartRoutine(Fill());
}

Routine ShopSample::Fill() {
  while (!CoreServices::Get<ICrossPromotionService>() || VantorNetworkCreativesConfiguration::AppNames().empty() ||
         VantorNetworkHubButtonManager::IsInstanceNull())
    co_await NextFrame();
  const Ref<ICrossPromotionService> promotion = CoreServices::Get<ICrossPromotionService>();
  const std::vector<std::shared_ptr<AppMetadata>> apps = VantorNetworkCreativesConfiguration::AppNames();
  for (size_t i = 0; i < apps.size() && i < _icons.size(); ++i) {
    const Creative icon = Creative::Choose(apps[i]->IconURIInfo);
    promotion->MediaProvider().Download(icon.Address);
    while (!icon.IsFetched()) co_await NextFrame();
    const auto load = icon.LoadTexture();
    const Handle<Texture> texture = co_await load;
    _apps.push_back({apps[i], icon.Name, "Ico", texture, int(i) + 1});
    _icons[i]->SetupIcon(_apps.back());
  }
  const Creative picture = Creative::Choose(_apps[0].App->ImageURIInfo);
  const std::string sign = "Localization/MoreVantorBanner/MoreVantor_EN.png";
  const Creative logo{sign, VantorNetworkCreativesConfiguration::HubUIAssetPath() + sign};
  for (const Creative& creative : {picture, logo}) promotion->MediaProvider().Download(creative.Address);
  while (!picture.IsFetched() || !logo.IsFetched()) co_await NextFrame();
  const auto pictureLoad = picture.LoadTexture();
  const auto logoLoad = logo.LoadTexture();
  const Handle<Texture> pictureTexture = co_await pictureLoad;
  const Handle<Texture> logoTexture = co_await logoLoad;
  _banner->SetupBanner(_apps[0], pictureTexture);
  _logo->SetupLogo(_apps[1], logoTexture);

  _fetched->SetTexture(_apps[0].Icon);
  const std::string address = UriExtensions::BuildAssetUri(_apps[0].Creative);
  const Handle<Texture> readable = MakeAsset<Texture>();  // what is fetched keeps no pixels
  readable->SetPicture(DecodePicture(Files::Read(promotion->MediaProvider().LocalPath(address)).value()).value());
  const auto side = float(VantorNetworkHubButton::GetButtonResolution());
  _resampled->SetTexture(BicubicTexture2DProcessor{.Size = Vec2(side)}.Process(readable));
  StartRoutine(FlashOn());
}

Routine ShopSample::FlashOn() {
  constexpr float Stay = 2;  // seconds
  for (size_t i = 0;; i = (i + 1) % _apps.size()) {
    _face->SetTexture(_apps[i].Icon);
    co_await Seconds(Stay);
    _effect->StartEffect();
    while (!_effect->CanSwitchIcon()) co_await NextFrame();
  }
}

void ShopSample::MoveOn() {
  _anchor->ScreenPosition =
      AnchorScale::eScreenPosition((int(_anchor->ScreenPosition) + 1) % AnchorScale::PositionCount);
  const Vec2 anchor = AnchorScale::AnchorOf(_anchor->ScreenPosition);
  _corner->SetAnchorMin(anchor);
  _corner->SetAnchorMax(anchor);
  _anchor->SetAnchorPoint();
}

void ShopSample::OnTapped(const TappedApp& app) { _tapped->SetValue(app.App->EndCardText + ": " + app.Medium); }
