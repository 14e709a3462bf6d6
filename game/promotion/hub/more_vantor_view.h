#pragma once
// MoreVantorView: what stands in the hub's window. It fetches what it needs while nobody sees it, and says once whether
// it has all of it.
//
//   view.Cached.Add(this, &Hub::OnCached);
//   view.Cache(hub);                          // may answer inside the call
//   ...
//   view.CreateLayout();                      // the window opens
#include "game/promotion/hub/cached_ad.h"
#include "object/event.h"
#include "scene/component.h"

class VUIImage;
class VUIText;

class MoreVantorView : public Component {
  DESCRIBED;

 public:
  Event<const TappedApp&> ButtonTapped;
  Event<bool> Cached;
  Event<> Failed;  // it has nothing to show any more

  virtual void Cache(std::shared_ptr<CachedAd> hub) = 0;
  virtual void CreateLayout() = 0;
  virtual int CloseButtonTimer() const { return 0; }                 // seconds until it may be closed
  virtual bool ShouldTurnOffInGameCameras() const { return false; }  // nothing else is to be seen
  virtual void SetPaused(bool isPaused) {}                           // a gate is in front
};

// What is tapped in the hub, as reports name it. None: whoever fills it says so.
enum class TappableHubAsset { None, Img, Ico, Vid, Scr, Ban, Log };

// The icon of a game with its name, and what a tap on it tells. Its button's wire calls Tap.
class UIIcon : public Component {
  DESCRIBED;

 public:
  Event<const TappedApp&> ButtonTapped;

  void SetupIcon(TappedApp app);
  void Tap();  // nothing for a game that leads nowhere

 protected:
  Ref<VUIImage> _iconImage;

 private:
  TappedApp _app;
  TappableHubAsset _assetType = TappableHubAsset::None;
  Ref<VUIText> _appName;
};
