// One game in the hub's window: its icon and name, and beside them its picture, or a film that goes on until the window
// closes. When it has been seen, it is the next game's turn; also if there was nothing to see.
//
//   "MoreVantorImagePopupView": { "Icon": "Icon", "DownloadButton": "Download",
//                                 "TapableButton": "Shown", "StaticImage": "Shown" }
#include "canvas/graphic.h"
#include "game/audio_video/video/vantor_video_player.h"
#include "game/core/services/core_services.h"
#include "game/promotion/apps/creative.h"
#include "game/promotion/apps/cross_promotion_service.h"
#include "game/promotion/hub/hub_widgets.h"
#include "game/promotion/hub/shelf_widgets.h"
#include "game/promotion/hub/user_activity.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/widgets/vui_image.h"
#include "object/type.h"

// What pictures and films have in common. Cache downloads the creative, loads the game's icon if
// that is on the device, and calls Prepare; the derived class answers through OnPrepared, which
// raises Cached. CreateLayout later fills the widgets and ends in Present. Derived classes choose
// the creative, name the medium and do the showing.
class MoreVantorPopupView : public MoreVantorView {
  DESCRIBED;

 public:
  void Cache(std::shared_ptr<CachedAd> hub) override;
  void CreateLayout() override;

 protected:
  virtual std::optional<ConfigURIs>& CreativesOf(AppMetadata& app) const = 0;
  virtual const char* Medium() const = 0;
  virtual void Prepare() = 0;  // it is on the device; ends in OnPrepared
  virtual void Present() = 0;
  void OnPrepared(bool isReady);
  // Valid from the start of Cache on; before that there is no hub to refer to.
  const CachedAd& Hub() const { return *_hub; }
  const Creative& Shown() const { return _creative; }
  void OnDestroyed() override;

 private:
  void OnDownloadCompleted(const CachedDownloadRequest& request);
  void OnDownloadFailed(const CachedDownloadRequest& request);
  void OnIconLoaded(const Request<>& loaded);
  void StopListening();
  void Tap();
  void OnIconTapped() { Tap(); }

  std::shared_ptr<CachedAd> _hub;
  Creative _creative;
  // Empty until the download has completed, which is why Tap checks its App.
  TappedApp _app;
  Ref<UIIcon> _icon;
  Ref<UILogo> _appLogo;  // a template may have one; whoever fills it says which game's
  Ref<SceneObject> _downloadButton;
  Ref<VUIButton> _tapableButton;  // the picture or the film itself
};

TYPE(MoreVantorPopupView, "Vantor.VantorNetwork.MoreVantorPopupView") {
  type.Base<MoreVantorView>();
  type.Field("Icon", &MoreVantorPopupView::_icon);
  type.Field("AppLogo", &MoreVantorPopupView::_appLogo);
  type.Field("DownloadButton", &MoreVantorPopupView::_downloadButton);
  type.Field("TapableButton", &MoreVantorPopupView::_tapableButton);
}

void MoreVantorPopupView::Cache(std::shared_ptr<CachedAd> hub) {
  // Comes first, because OnPrepared needs the campaign even when the answer is no.
  _hub = std::move(hub);
  const auto promotion = CoreServices::Get<ICrossPromotionService>();
  if (_hub->App) _creative = Creative::Choose(CreativesOf(*_hub->App));
  // An empty address also covers a hub without a game, since the creative then keeps its default.
  // The answer is given inside this call.
  if (!promotion || _creative.Address.empty()) return OnPrepared(false);
  // Both listeners are in place before the download is asked for, so an answer inside that call is
  // not missed.
  promotion->MediaProvider().DownloadCompleted.Add(this, &MoreVantorPopupView::OnDownloadCompleted);
  promotion->MediaProvider().DownloadFailed.Add(this, &MoreVantorPopupView::OnDownloadFailed);
  promotion->MediaProvider().Download(_creative.Address);
}

void MoreVantorPopupView::OnDownloadCompleted(const CachedDownloadRequest& request) {
  // The provider is shared and reports other downloads too; only the one with this view's address
  // counts.
  if (request.RemoteUri() != _creative.Address) return;
  // Before anything else, so that a second download of the same address cannot prepare the view
  // twice.
  StopListening();
  UserActivity::NoteDownload(request);
  const Creative icon = Creative::Choose(_hub->App->IconURIInfo);
  // The icon is still empty here and follows in OnIconLoaded. The position is 1, as there is a
  // single game.
  _app = {_hub->App, _creative.Name, Medium(), {}, 1};
  // An icon that is not on the device is not waited for; the view goes on without it.
  if (!icon.IsFetched()) return Prepare();
  const Request<Handle<Texture>> load = icon.LoadTexture();
  load.Completed().Add(this, &MoreVantorPopupView::OnIconLoaded);
}

// Goes on whether or not the icon turned out to be a picture. UIIcon hides its image if there is
// no texture.
void MoreVantorPopupView::OnIconLoaded(const Request<>& loaded) {
  _app.Icon = loaded.As<Handle<Texture>>().Result();
  Prepare();
}

void MoreVantorPopupView::OnDownloadFailed(const CachedDownloadRequest& request) {
  if (request.RemoteUri() != _creative.Address) return;
  StopListening();
  OnPrepared(false);
}

// A game that cannot be shown gives up its turn here, or the campaign would offer it again next
// time. One that is ready keeps its turn until CreateLayout, so a view prepared but never opened
// does not use it up.
void MoreVantorPopupView::OnPrepared(bool isReady) {
  if (!isReady) _hub->Campaign->SaveAppCyclePosition();
  Cached(isReady);
}

void MoreVantorPopupView::StopListening() {
  const auto promotion = CoreServices::Get<ICrossPromotionService>();
  if (!promotion) return;
  promotion->MediaProvider().DownloadCompleted.RemoveAll(this);
  promotion->MediaProvider().DownloadFailed.RemoveAll(this);
}

// A download may outlast the view, and its events must not reach a destroyed object.
void MoreVantorPopupView::OnDestroyed() { StopListening(); }

// Runs when the window opens and needs a Cache that ended well, for it reads the game in _app.
// Icon, logo, button and picture are each optional in the template; those present lead to Tap.
void MoreVantorPopupView::CreateLayout() {
  _hub->Campaign->SaveAppCyclePosition();
  if (_icon) {
    _icon->SetupIcon(_app);
    _icon->ButtonTapped.Add(this, &MoreVantorPopupView::OnIconTapped);
  }
  if (_appLogo) _appLogo->ButtonTapped.Add(this, &MoreVantorPopupView::OnIconTapped);
  if (_downloadButton) {
    // Without a store key there is nothing to download, so the button is hidden. The other widgets
    // may still lead to a page.
    _downloadButton->SetActive(!_app.App->StoreKey.empty());
    _downloadButton->GetComponent<VUIButton>()->Released.Add(this, &MoreVantorPopupView::Tap);
  }
  if (_tapableButton) _tapableButton->Released.Add(this, &MoreVantorPopupView::Tap);
  UserActivity::CreativesDisplayed(_app.App->Name, _creative.Name);
  Present();
}

// The one way out for taps on any of the widgets. A game without a page raises no event.
void MoreVantorPopupView::Tap() {
  if (_app.App && _app.App->HasPage()) ButtonTapped(_app);
}

// ---- A picture ----

class MoreVantorImagePopupView : public MoreVantorPopupView {
  DESCRIBED;

 protected:
  std::optional<ConfigURIs>& CreativesOf(AppMetadata& app) const override { return app.ImageURIInfo; }
  const char* Medium() const override { return "Img"; }
  void Prepare() override;
  void Present() override { _staticImage->SetTexture(_texture); }

 private:
  void OnLoaded(const Request<>& loaded);
  Ref<VUIImage> _staticImage;
  Handle<Texture> _texture;
};

// The upright form: the glass loses the height of one shelf, 308, and the rest is laid out as in
// the base class.
class MoreVantorPortraitImagePopupView : public MoreVantorImagePopupView {
  DESCRIBED;

 public:
  void CreateLayout() override {
    UIContentContainer::Adjust(*this, -UIContentContainer::OneShelf);
    MoreVantorImagePopupView::CreateLayout();
  }
};

TYPE(MoreVantorImagePopupView, "Vantor.VantorNetwork.MoreVantorImagePopupView") {
  type.Base<MoreVantorPopupView>();
  type.Field("StaticImage", &MoreVantorImagePopupView::_staticImage);
}
TYPE(MoreVantorPortraitImagePopupView, "Vantor.VantorNetwork.MoreVantorPortraitImagePopupView") {
  type.Base<MoreVantorImagePopupView>();
}

// Called when the picture's file is on the device; loading it as a texture is a second step that
// ends in OnLoaded.
void MoreVantorImagePopupView::Prepare() {
  const Request<Handle<Texture>> load = Shown().LoadTexture();
  load.Completed().Add(this, &MoreVantorImagePopupView::OnLoaded);
}

void MoreVantorImagePopupView::OnLoaded(const Request<>& loaded) {
  _texture = loaded.As<Handle<Texture>>().Result();
  // A file that is no picture gives no texture. That counts as not ready, and the turn passes to
  // the next game.
  OnPrepared(bool(_texture));
}

// ---- A film ----

class MoreVantorVideoPopupView : public MoreVantorPopupView {
  DESCRIBED;

 public:
  // The wait comes from the hub's entry, so Cache must have been called before.
  int CloseButtonTimer() const override { return Hub().Entry.CloseButtonTimer; }
  bool ShouldTurnOffInGameCameras() const override { return true; }
  void SetPaused(bool isPaused) override { isPaused ? _player->Pause() : _player->Resume(); }

 protected:
  std::optional<ConfigURIs>& CreativesOf(AppMetadata& app) const override { return app.VideoURIInfo; }
  const char* Medium() const override { return "Vid"; }
  void Prepare() override { OnPrepared(true); }  // it is opened when it begins
  void Present() override;

 private:
  // The texture is fetched when the player reports that it is prepared, not at the call to Play.
  void OnBegun() { _screen->SetPicture(_player->GetComponent<VideoPlayer>()->GetTexture()); }
  // Cached has already said yes by the time the film is opened, so a film that cannot play is
  // reported through Failed.
  void OnError() { Failed(); }

  Ref<VantorVideoPlayer> _player;
  Ref<TextureImage> _screen;
};

// The upright form of the film. It takes 268 off the glass, 40 less than the picture's view does.
class MoreVantorPortraitVideoView : public MoreVantorVideoPopupView {
  DESCRIBED;

 public:
  void CreateLayout() override {
    UIContentContainer::Adjust(*this, -268);
    MoreVantorVideoPopupView::CreateLayout();
  }
};

TYPE(MoreVantorVideoPopupView, "Vantor.VantorNetwork.MoreVantorVideoPopupView") {
  type.Base<MoreVantorPopupView>();
  type.Field("VideoPlayer", &MoreVantorVideoPopupView::_player);
  type.Field("Screen", &MoreVantorVideoPopupView::_screen);
}
TYPE(MoreVantorPortraitVideoView, "Vantor.VantorNetwork.MoreVantorPortraitVideoView") {
  type.Base<MoreVantorVideoPopupView>();
}

// Opens the film only now, from the creative's address. Both handlers are added before Play, so
// that neither a quick start nor a quick error is missed.
void MoreVantorVideoPopupView::Present() {
  const Handle<VideoResource> film = MakeAsset<VideoResource>();
  film->Source = VideoSource::Url;
  film->Url = Shown().Address;
  film->IsLooping = true;
  _player->PrepareCompleted.Add(this, &MoreVantorVideoPopupView::OnBegun);
  _player->ErrorReceived.Add(this, &MoreVantorVideoPopupView::OnError);
  _player->Play(film);
}
